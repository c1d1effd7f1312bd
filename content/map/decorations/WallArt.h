// The piece of rock on which a plant is painted. It has the same corners as the plant's pattern, so that the
// roots follow the wall around them.
//   Wall wall{{{11, 9}, {3, 0}}};                       // a ceiling that turns into a wall
//   moss(d, wall, LEAF, 5, 2, 0.4, seed);
//   for (Wall::Root root : wall.roots(3, seed)) blade(d, root, ...);
#pragma once
#include "art/Album.h"

struct Wall {
    static constexpr int TILE = 24, HALF = TILE / 2;
    using Columns = std::vector<std::vector<int>>;
    struct Root {
        // A point on the surface, and the direction into the open: 0 is right, a quarter turn is down.
        double x, y, angle;
        double chance; // a random number of this root, 0 to 1
    };

    explicit Wall(Columns columns) : columns(std::move(columns)) {}
    int width() const { return int(columns.size()) * TILE; }
    int height() const { return int(columns[0].size()) * TILE; }
    bool isSolid(int x, int y) const;      // outside the picture: the same as at its edge
    double out(double x, double y) const;  // pixels from the surface into the open; negative inside the rock
    double fade(double x, double y) const; // 0 at the sides where the wall continues, 1 inside
    // Places for plants, at random; on average one for `every` pixels of the surface.
    std::vector<Root> roots(double every, int seed) const;

    Columns columns;
};

// Moss on the surface, which hides the ragged edge of the rock. It reaches `deep` pixels into the rock and
// `high` pixels out of it, but gets thinner toward the sides, as the next piece of wall may be bare.
void moss(Drawing& d, const Wall& wall, Material material, double deep, double high, double bright, int seed);
// A stalk or a leaf that is bent and gets thinner toward its tip. Returns the position of the tip.
Vec3 blade(Drawing& d, Wall::Root root, double length, double bend, double width, Material material,
           int tone);

// Paints variants of a plant side by side, each with plant(d, wall, seed).
using Plant = void (*)(Drawing& d, const Wall& wall, int seed);
void decoration(Album& album, const char* name, Wall::Columns columns, int variants, Plant plant);
