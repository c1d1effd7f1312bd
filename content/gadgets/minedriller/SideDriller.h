// A pair of arms on the shaft of the drilling rig, which drill to both sides. A player who holds the handle
// draws the arms in and moves the side driller up and down. Once it is let go, it stops at the nearest cell
// and drills again.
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
    double goalPos = 60; // where it moves: pixels down the rig's shaft
    Weak<Tarrow> grabber;
    void placeAt(double y);
    bool areSidesRetracted() const;
    bool isMoving() const { return std::abs(goalPos - position().y) >= 2; }
    static double getClampedTilePosition(double y); // the middle of the cell at height `y`

    int uses() const override { return 2; }
    bool canUse(Tarrow* tarrow, int what) const override {
        return grabber == (what == GRAB ? nullptr : tarrow);
    }
    bool canFocusUse(Tarrow* tarrow) override;
    void used(Tarrow* tarrow, int what) override;
    bool useHit(Tarrow*) override { return false; }
    bool useHold(Tarrow* tarrow) override; // called repeatedly while the player holds the key
    bool isHeldAtOnce() const override { return true; }

    // ---- a player who hangs on the handle ----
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

    TileToucher* heads[2] = {}; // on the left and on the right
    bool isHeld = false;
    // Seconds since the holder let go of the key, and seconds until the arms drill again.
    double timeSinceTouch = 0, untilWork = 0;
};
