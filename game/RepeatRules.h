// What happens to an upgrade that can be bought again and again.
#pragma once
#include "systems/data/Upgrade.h"

// After each purchase, the first included: fewer repeats, another price, other effects.
void applyRepeatRules(Upgrade& record);
bool isSoldOut(const Upgrade& record);
