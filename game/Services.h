// Makes the global services of a program, such as `Data` and `Level`. All must exist before the first enters
// the tree, as they use each other. In each frame they run in the order in which Services.cpp makes them.
#pragma once
#include "engine/scene/Program.h"

void makeServices(Program& program);
