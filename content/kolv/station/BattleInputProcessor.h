// The keys that steer a station's weapons. Weapons bought during the battle obey them, too.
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
    bool stickMove(const InputEvent& event) override;
    bool mouseMove(const InputEvent& event) override;
    void physicsStep(double dt) override;

private:
    struct Held {
        bool left = false, right = false, up = false, down = false;
        Vec2 stick, mouse; // mouse: the pointer's position in the world
        double fire = 0, special = 0;
    };
    Held held;
    bool fights = false;

    Kolv* kolv() const;
    // Name of the action for this kind of Kolv, as each has keys of its own.
    std::string action(std::string_view name) const;
    bool pullsSecondTrigger(const InputEvent& event) const;
    void leaveSeat();
};
