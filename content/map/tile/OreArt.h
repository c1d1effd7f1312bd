// How each resource looks in the rock, for tiles, their borders and what falls out of them.
#pragma once
#include "art/Drawing.h"

enum class Ore { Iron, Water, Sand };

// One piece: iron breaks in plates, water stands in crystals, sand lies in grains.
void orePiece(Drawing& d, Ore ore, Vec3 at, double size, int seed);
Material oreMaterial(Ore ore);
