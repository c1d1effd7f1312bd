#include "systems/audio/Audio.h"

REGISTER(AudioService, c) {}
