#include "content/gadgets/mushroomfarm/MushroomEffectOverlay.h"

REGISTER(MushroomEffectOverlay, c) {}
