// The keys that steer a robot: directions, a short press of "use" to jump, a long one to drill down.
#pragma once
#include "systems/input/InputProcessor.h"
#include <optional>

class Drillbot;

class DrillbotInputProcessor : public InputProcessor {
    NODE(DrillbotInputProcessor, InputProcessor)
public:
    Weak<Drillbot> drillbot;

    DrillbotInputProcessor() { stopWithPredecessor = false; }
    void becameLeaf() override;
    void notLeaf() override { clearInput(); }
    void handleStop() override { clearInput(); }
    void clearInput() override;
    void readHeldInput() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent& event) override;
    void frame(double dt) override;

private:
    void steer() const;

    bool left = false, right = false, up = false, down = false;
    Vec2 stick;
    std::optional<double> held; // seconds since the use key was pressed
};
