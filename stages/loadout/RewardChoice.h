// The panel of a reward: shows its price in badges, and once bought whether it is on.
#pragma once
#include "stages/loadout/LoadoutChoice.h"

class RewardChoice : public LoadoutChoice {
    NODE(RewardChoice, LoadoutChoice)
public:
    void playUnlockAnimation(); // called when a player has bought the reward
};
