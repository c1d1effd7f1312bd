// Steers the weapons of a station, those too that it gets while the battle runs.
#pragma once
#include "systems/input/InputProcessor.h"

class Kolv;
class KolvStation;
struct BattleHints;

class BattleInputProcessor : public InputProcessor {
    NODE(BattleInputProcessor, InputProcessor)
public:
    BattleInputProcessor() { stopSuccessors = false; }
    Weak<BattleHints> popup;
    Weak<KolvStation> station;

    void handleStart() override;
    void handleStop() override;
    void becameLeaf() override;
    void notLeaf() override;
    void clearInput() override { held = {}; }
    void readHeldInput() override;
    void onUserTabbedOut() override { clearInput(); }
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent& event) override;
    bool mouse_move(const InputEvent& event) override;
    void physicsStep(double dt) override;

private:
    struct Held {
        bool left = false, right = false, up = false, down = false;
        Vec2 stick, mouse; // the pointer in the world
        double fire = 0, special = 0;
    };
    Held held;
    bool fights = false;

    Kolv* kolv() const;
    std::string action(std::string_view name) const; // each kind of Kolv has its own keys
    bool pullsSecondTrigger(const InputEvent& event) const;
    void leaveSeat();
};
