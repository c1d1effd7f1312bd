// What badges buy: it shows its price, and from then on whether runs have it.
#pragma once
#include "stages/loadout/LoadoutChoice.h"

class RewardChoice : public LoadoutChoice {
    NODE(RewardChoice, LoadoutChoice)
public:
    void playUnlockAnimation(); // somebody has just bought it
};
