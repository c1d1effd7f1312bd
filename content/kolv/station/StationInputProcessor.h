// What a player can do who has sat down: fight, buy, get up.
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
    bool stick_move(const InputEvent& event) override;

protected:
    void giveUpSeat() override;

private:
    void getUp();
    bool stickRested = false; // since it sat down
    void playKolvSound(const std::string& name) const;
};
