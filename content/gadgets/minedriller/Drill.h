// A rig below the Kolv: it bores a shaft straight down by itself, and carries side drillers that players
// move.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class DrillShaft;
class SideDriller;

class Drill : public Node2D, public Owned, public Saveable {
    NODE(Drill, Node2D)
public:
    std::vector<DrillShaft*> shafts; // the middle one first
    std::vector<SideDriller*> sideDrillers;
    double sideMaxDepth() const; // pixels: how far down a side driller can go

    void keep(SaveRecord& save) override;
    void onReady() override;

private:
    void setSides(int count);
    void setWide(bool isWide);
    void setMagnetic(bool on);
    void addShaft(DrillShaft* shaft);
};
