// A minigame: stack lumps of iron as high as possible. They fall from a spout one by one, and a board shows
// the height of the highest resting lump.
#pragma once
#include "content/tarrow/TarrowTrial.h"

class Area;
class Label;

class StackingGame : public TarrowTrial {
    NODE(StackingGame, TarrowTrial)
public:
    void onReady() override;
    void frame(double dt) override;

private:
    void spawn(double dt);
    int height() const; // of the highest resting lump, in pixels above the ground

    Area *spout = nullptr, *goal = nullptr;
    Label* board = nullptr;
    double cooldown = 0; // seconds until the next lump
};
