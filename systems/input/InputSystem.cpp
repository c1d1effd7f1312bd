#include "systems/input/InputSystem.h"

REGISTER(InputSystemService, c) {}

void InputSystemService::grabFocus(Node*) {}
