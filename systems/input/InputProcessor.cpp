#include "systems/input/InputProcessor.h"

REGISTER(InputProcessor, c) {}
