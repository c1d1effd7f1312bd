// Makes the global services of a program. All must exist before the first enters the tree, as they use each
// other. Their order here is the order of their steps.
#pragma once
#include "engine/scene/Program.h"

void makeServices(Program& program);
