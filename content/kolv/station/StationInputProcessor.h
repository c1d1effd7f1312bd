// What a player can do who has sat down: fight, buy, get up.
#pragma once
#include "systems/input/InputProcessor.h"

class KolvStation;
class Tarrow;
struct StationMenu;

class StationInputProcessor : public InputProcessor {
    NODE(StationInputProcessor, InputProcessor)
public:
    StationInputProcessor() { stopSuccessors = false; }
    Weak<StationMenu> popup;
    Weak<KolvStation> station;
    Weak<Tarrow> tarrow;
    bool stopped = false;

    void handleStart() override;
    void handleStop() override; // once, whichever way out comes first
    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent& event) override;

private:
    void getUp();
    bool stickRested = false; // since it sat down
    void leave();
    void playKolvSound(const std::string& name) const;
};
