// The global services of a program. All are made before the first enters the tree, as they refer to
// each other; the order is that of their steps.
#pragma once
#include "engine/scene/Program.h"

void makeServices(Program& program);
