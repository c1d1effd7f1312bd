// What lies where in a mine: the upper left cells, by what it is ("3" for a gadget chamber, "seed" for that
// cave).
#pragma once
#include "engine/math/Vec2.h"
#include <map>
#include <string>
#include <vector>

using Placements = std::map<std::string, std::vector<Vec2i>, std::less<>>;
