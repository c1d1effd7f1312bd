// The base of gadgets that hang in the shaft below a Kolv. The frame grows down with the open shaft. It
// begins at the floor of the Kolv's cellar, at y = 34 in the world, and ends on the floor of the shaft. The
// fourth Tarrow's tentacles can grip its edges.
#pragma once
#include "content/map/Map.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class FixedBody;

class ShaftFrame : public Node2D, public Owned, public ShaftGadget, public Saveable {
    NODE(ShaftFrame, Node2D)
public:
    double growthSpeed = 24; // pixels a second
    double height = 0;       // present height in pixels; it grows until it reaches goalHeight()
    double goalHeight() const { return length <= 0 ? 0 : length * 24.0 + 38; }
    bool isBuilding() const { return height < goalHeight(); }
    bool isGrowing() const; // also false during a battle, when the growth pauses

    int tileLength() const override { return length; }
    void setLength(int cells) override; // the frame never becomes shorter
    void keep(SaveRecord& save) override;
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    virtual void stretch() {} // called when the height has changed

private:
    void stretchAll();
    int length = 0; // length of the shaft in cells
};
