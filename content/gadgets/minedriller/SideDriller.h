// Two arms on the rig's shaft that drill to both sides. Whoever holds its handle draws the arms in and takes
// it up and down; let go, it comes to rest at the nearest cell and bores on.
#pragma once
#include "content/shared/SharedUse.h"
#include "content/tarrow/Ridden.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class Body;
class Drill;
class TileToucher;

class SideDriller : public Node2D, public Owned, public SharedUse, public Saveable, public Ridden {
    NODE(SideDriller, Node2D)
public:
    enum Use { GRAB, LET_GO };
    double goalPos = 60; // down the shaft, pixels
    Weak<Tarrow> grabber;
    void placeAt(double y);
    bool areSidesRetracted() const;
    bool isMoving() const { return std::abs(goalPos - position().y) >= 2; }
    static double get_clamped_tile_position(double y); // the middle of a cell

    int uses() const override { return 2; }
    bool canUse(Tarrow* tarrow, int what) const override {
        return grabber == (what == GRAB ? nullptr : tarrow);
    }
    bool canFocusUse(Tarrow* tarrow) override;
    void used(Tarrow* tarrow, int what) override;
    bool useHit(Tarrow*) override { return false; }
    bool useHold(Tarrow* tarrow) override; // again and again: it holds for as long as that goes on
    bool isHeldAtOnce() const override { return true; }

    // ---- a climber's ride ----
    bool carries(Tarrow* rider) override { return useHold(rider); }
    void letGo(Tarrow* rider) override { use(rider, LET_GO); }
    double shaftX() const override;
    double deepest() const override;

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void setTimePerTile(double seconds);
    void setPull(bool on);
    void followHolder(double dt);
    void setGrabber(Tarrow* tarrow);
    void letGo();
    void showMove(double way);
    void stretchArms();

    TileToucher* heads[2] = {}; // left, right
    bool isHeld = false;
    double timeSinceTouch = 0, untilWork = 0; // seconds
};
