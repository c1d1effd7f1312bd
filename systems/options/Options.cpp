#include "systems/options/Options.h"

REGISTER(OptionsService, c) {}
