// The effects of a charge that explodes in the mine: a white flash, dust, chips of rock, a bang and a shake.
// It doesn't break any tiles.
//   auto blast = makeScene<MiningBlast>("content/shared/explosions/MiningBlast");
//   blast->bangType = "Upgrade2"; // from small to large: "", "Upgrade1" to "Upgrade3", "Tech"
#pragma once
#include "engine/scene/Node2D.h"

class MiningBlast : public Node2D {
    NODE(MiningBlast, Node2D)
public:
    std::string bangType;
    void onReady() override;

private:
    void finished();
    int partsLeft = 2; // parts that still run: picture and bang
};
