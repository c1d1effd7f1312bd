// How each resource looks in the rock, for tiles, their borders and what falls out of them.
#pragma once
#include "art/Drawing.h"

enum class Ore { Iron, Water, Sand };

// One piece: iron breaks in plates, water stands in crystals, sand lies in grains.
void orePiece(Drawing& d, Ore ore, Vec3 at, double size, int seed);
Material oreMaterial(Ore ore);

// Finds, 24 pixels wide: the same thing in its tile and once it lies free. Light from 0 to 1.
void gadgetFind(Drawing& d, double light = 1);
void relicFind(Drawing& d, double light = 0.5, double turn = 0); // its ring turns about the stone
