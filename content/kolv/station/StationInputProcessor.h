// The keys of a player who has sat down: fight, open the upgrades, get up.
#pragma once
#include "content/kolv/station/SeatInputProcessor.h"

class KolvStation;
class Tarrow;
struct StationMenu;

class StationInputProcessor : public SeatInputProcessor {
    NODE(StationInputProcessor, SeatInputProcessor)
public:
    Weak<StationMenu> popup;
    Weak<KolvStation> station;
    Weak<Tarrow> tarrow;

    void handleStart() override;
    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent& event) override;

protected:
    void giveUpSeat() override;

private:
    void getUp();
    // True once the stick was at rest after the player sat down. Before that, "down" doesn't leave the seat.
    bool stickRested = false;
    void playKolvSound(const std::string& name) const;
};
