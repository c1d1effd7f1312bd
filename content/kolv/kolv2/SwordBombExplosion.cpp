#include "content/kolv/kolv2/SwordBombExplosion.h"

REGISTER(SwordBombExplosion, c) {}
