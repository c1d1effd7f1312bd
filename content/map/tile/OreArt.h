// The look of each resource, for tiles, their borders and drops.
#pragma once
#include "art/Drawing.h"

enum class Ore { Iron, Water, Sand };

// One piece of ore: a plate of iron, a crystal of water, or a grain of sand.
void orePiece(Drawing& d, Ore ore, Vec3 at, double size, int seed);
Material oreMaterial(Ore ore);

// Finds, 24 pixels wide. They look the same in a tile and as a drop. `light` runs from 0 to 1.
void gadgetFind(Drawing& d, double light = 1);
void relicFind(Drawing& d, double light = 0.5, double turn = 0); // `turn` turns the ring around the stone
