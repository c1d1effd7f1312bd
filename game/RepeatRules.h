// Rules for upgrades that can be bought several times.
#pragma once
#include "systems/data/Upgrade.h"

// Call it after each purchase: lowers the remaining repeats, and changes price and effects.
void applyRepeatRules(Upgrade& record);
bool isSoldOut(const Upgrade& record);
