// The upper left cells of chambers and caves in a mine, by their kind: "3" for a gadget chamber, "seed" for
// the seed cave.
#pragma once
#include "engine/math/Vec2.h"
#include <map>
#include <string>
#include <vector>

using Placements = std::map<std::string, std::vector<Vec2i>, std::less<>>;
