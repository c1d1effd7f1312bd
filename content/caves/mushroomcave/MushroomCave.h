// A mushroom that makes the Tarrow who eats it faster. Another one grows in its place.
#pragma once
#include "content/caves/FindCave.h"

class MushroomCave : public FindCave {
    NODE(MushroomCave, FindCave)
public:
    double speedBuffAmount = 45;     // pixels a second
    double timeUntilNewMushroom = 0; // seconds; the host counts
    std::string lastTarrow;          // the player who ate the last mushroom

    void keep(SaveRecord& save) override;
    void frame(double dt) override;

protected:
    void take(Tarrow& tarrow) override;
};
