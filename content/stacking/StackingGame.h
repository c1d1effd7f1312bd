// A game beside the game: how high can iron be stacked? Lumps fall from a spout, one after the other, and a
// board says how high the highest lies that nobody holds.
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
    int height() const; // pixels over the ground

    Area *spout = nullptr, *goal = nullptr;
    Label* board = nullptr;
    double cooldown = 0; // seconds until the next lump
};
