// The piece of rock that a plant is painted on: the same corners as in its pattern, so that its roots follow the
// wall round every corner.
//   Wall wall{{{11, 9}, {3, 0}}};                       // a ceiling that turns into a wall
//   moss(d, wall, LEAF, 5, 2, seed);
//   for (Root root : wall.roots(3, seed)) blade(d, root, ...);
#pragma once
#include "art/Album.h"

struct Wall {
    static constexpr int TILE = 24, HALF = TILE / 2;
    using Columns = std::vector<std::vector<int>>;
    struct Root {
        double x, y, angle; // on the surface; where the open is, 0 is right and a quarter turn down
        double chance;      // a number of its own
    };

    explicit Wall(Columns columns) : columns(std::move(columns)) {}
    int width() const { return int(columns.size()) * TILE; }
    int height() const { return int(columns[0].size()) * TILE; }
    bool isSolid(int x, int y) const;      // beyond the picture as at its edge
    double out(double x, double y) const;  // pixels from the surface into the open, below 0 in the rock
    double fade(double x, double y) const; // 0 at the sides where the wall goes on, 1 inside
    std::vector<Root> roots(double every, int seed) const;

    Columns columns;
};

// A pelt on the surface itself, thinner toward the sides: the neighbour may be bare. It hides the ragged edge.
void moss(Drawing& d, const Wall& wall, Material material, double deep, double high, double bright, int seed);
// A stalk or a leaf: from its root along a bend, thinner to its tip. Returns where it ends.
Vec3 blade(Drawing& d, Wall::Root root, double length, double bend, double width, Material material,
           int tone);

// Side by side, as many as there are variants: plant(d, wall, seed).
using Plant = void (*)(Drawing& d, const Wall& wall, int seed);
void decoration(Album& album, const char* name, Wall::Columns columns, int variants, Plant plant);
