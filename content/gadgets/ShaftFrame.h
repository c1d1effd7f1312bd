// The root of what hangs in the shaft below a Kolv: it follows the open shaft down, and claws can grip its
// edges.
//   The frame begins at the Kolv's cellar floor, at y = 34 in the world, and ends on the shaft's.
#pragma once
#include "content/map/Map.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class FixedBody;

class ShaftFrame : public Node2D, public Owned, public ShaftGadget, public Saveable {
    NODE(ShaftFrame, Node2D)
public:
    double growthSpeed = 24; // pixels a second
    double height = 0;       // pixels: on its way to the goal
    double goalHeight() const { return length <= 0 ? 0 : length * 24.0 + 38; }
    bool isBuilding() const { return height < goalHeight(); }
    bool isGrowing() const; // right now: it waits for the end of a battle

    int tileLength() const override { return length; }
    void setLength(int cells) override; // it never becomes shorter
    void keep(SaveRecord& save) override;
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    virtual void stretch() {} // to its present height

private:
    void stretchAll();
    int length = 0; // cells
};
