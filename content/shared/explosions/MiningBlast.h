// A charge goes off in the mine: a white heart, dust and chips of the rock around it, a bang and a shake. It
// breaks nothing itself.
//   auto blast = makeScene<MiningBlast>("content/shared/explosions/MiningBlast");
//   blast->bangType = "Upgrade2"; // each is larger than the one before: "", "Upgrade1" to "Upgrade3", "Tech"
#pragma once
#include "engine/scene/Node2D.h"

class MiningBlast : public Node2D {
    NODE(MiningBlast, Node2D)
public:
    std::string bangType;
    void onReady() override;

private:
    void finished();
    int partsLeft = 2; // picture and bang
};
