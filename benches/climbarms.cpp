// What each weapon, upgrade path and gadget does for its price.
#include "benches/Climb.h"

void measureArms() {}
