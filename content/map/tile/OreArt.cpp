// The pictures on the tiles of the mine, and the chunks that fly off when a tile is hit.
#include "content/map/tile/OreArt.h"
#include "art/Album.h"
#include "content/effects/PuffArt.h"
#include <cmath>
#include <numbers>

Material oreMaterial(Ore ore) { return ore == Ore::Iron ? IRON : ore == Ore::Water ? WATER : SAND; }

// Sand is a single ball; iron and water are flat polygons with uneven corners. All variation comes
// from the seed, so the same seed gives the same piece again.
void orePiece(Drawing& d, Ore ore, Vec3 at, double size, int seed) {
    Material material = oreMaterial(ore);
    // Spreads a value from 0 to 1 over -1 to 1. The draw number picks the value, so a new use
    // needs a number of its own, or it will vary in step with an old one.
    auto chance = [&](int draw) { return grain(seed, draw, 77) * 2 - 1; };
    if (ore == Ore::Sand) {
        d.ball(at, {size, size * 0.78, size}, {material, 0.06 + chance(1) * 0.08, 0.35}, chance(2) * 0.5);
        return;
    }
    std::vector<Vec3> corners;
    int count = ore == Ore::Iron ? 5 : 6;
    // Iron may lie at almost any angle, while water crystals stay within 0.35 radians of one
    // direction, up and to the right.
    double lean = ore == Ore::Iron ? chance(3) * 3 : -0.9 + chance(3) * 0.35;
    for (int i = 0; i < count; ++i) {
        // Six corners are 1.05 radians apart, and two neighbours can move towards each other by
        // 0.6 at most. So the corners keep their order and the outline doesn't cross itself.
        double angle = i * 2 * std::numbers::pi / count + chance(i + 10) * 0.3;
        double x = std::cos(angle) * size * (ore == Ore::Iron ? 1.1 : 1.5), y = std::sin(angle) * size * 0.8;
        corners.push_back(
            at + Vec3{x * std::cos(lean) - y * std::sin(lean), x * std::sin(lean) + y * std::cos(lean)});
    }
    Vec3 facing = ore == Ore::Iron ? Vec3{chance(4) * 0.7 - 0.1, chance(5) * 0.6 - 0.2, 1}
                                   : Vec3{chance(4) * 0.5 - 0.3, -0.2, 1};
    d.slab(corners, at.z + size, size * 0.7, {material, 0.08, 0.7}, facing);
}

void gadgetFind(Drawing& d, double light) { // a metal canister with a light
    Vec3 low{6.5, 16.5, 0}, high{17.5, 7.5, 0}, way = high - low;
    d.capsule(low, high, 4.8, 4.8, {STEEL, 0.02, 0.5});
    for (double along : {0.0, 1.0}) {
        // A quarter turn of the canister's direction, cut to a length of 4.6, so that each band
        // lies across the canister and ends just inside its radius of 4.8.
        Vec3 ring = low + way * along, side = Vec3{-way.y, way.x, 0}.unit() * 4.6;
        d.capsule(ring - side + Vec3{0, 0, 5}, ring + side + Vec3{0, 0, 5}, 1.3, 1.3, {BRASS, 0.08, 0.4});
    }
    d.ball({12, 12, 6}, {3.1, 3.1, 2}, {RUBBER, 0.05});
    d.ball({12, 12, 9}, {2, 2, 1}, {BEACON, 0.4 * light - 0.2, 0, true});
}

// An ancient ring with a piece broken out.
void relicFind(Drawing& d, double light, double turn) {
    // The ring narrows with the cosine of the turn: 7.2 from the front, 3.6 after a turn of 60
    // degrees. It stays at least 0.9 wide, so that it can still be seen edge-on.
    double side = std::cos(turn), wide = std::max(0.9, 7.2 * std::abs(side));
    auto ring = [&](double z, double thick, Ink ink, double from, double to) {
        // Past a quarter turn the ring is seen from behind, so the gap is mirrored. The arc from
        // 1.0 to 6.7 becomes -3.56 to 2.14; the swap keeps the start below the end.
        if (side < 0) std::swap(from, to), from = std::numbers::pi - from, to = std::numbers::pi - to;
        d.ring({12, 12, z}, {wide, 7.2}, thick, ink, from, to);
    };
    ring(0, 2.4, {RELIC, 0.02, 0.4}, 1.0, 6.7);
    ring(2, 0.8, {RELIC, 0.1 + light * 0.2, 0.4}, 1.2, 6.4);
    d.slab({{12, 8}, {15.4, 12}, {12, 16}, {8.6, 12}}, 6, 1.5, {RELIC, light * 0.4, 0.8}, {-0.2, -0.3, 1});
}

namespace {
// A cluster of pieces around the middle, without overlaps, the big ones first.
void cluster(Drawing& d, Ore ore, int seed) {
    struct Piece {
        double x, y, size;
    };
    std::vector<Piece> pieces;
    double biggest = ore == Ore::Sand ? 3.4 : 4.3;
    // Draws that find no place are dropped, so the limit of 160 ends the search even if the
    // cluster never fills up.
    for (int draw = 0; draw < 160 && pieces.size() < (ore == Ore::Sand ? 15u : 9u); ++draw) {
        // The size falls with the pieces already placed, not with the draws. Iron goes from 4.3
        // for the first piece to 4.3 * 0.36 = 1.55 for the ninth.
        double size = biggest * (1 - double(pieces.size()) * (ore == Ore::Sand ? 0.045 : 0.08));
        // The square root spreads the pieces evenly over the disc; without it they would crowd in
        // the middle.
        double angle = grain(seed, draw, 1) * 2 * std::numbers::pi,
               far = std::sqrt(grain(seed, draw, 2)) * 9.5;
        Piece piece{12 + std::cos(angle) * far, 12 + std::sin(angle) * far * 0.92, size};
        // Keeps the cluster off the edges of the 24-pixel frame: a piece of size 4.3 must have its
        // centre within 7.1 of the middle.
        if (std::hypot(piece.x - 12, piece.y - 12) + size > 11.4) continue;
        bool room = true;
        for (const Piece& other : pieces)
            room &= std::hypot(piece.x - other.x, piece.y - other.y) > (size + other.size) * 0.82;
        if (room) pieces.push_back(piece);
    }
    // There are fewer than 31 pieces, so clusters with different seeds never share the seed of a
    // piece.
    for (size_t i = 0; i < pieces.size(); ++i)
        orePiece(d, ore, {pieces[i].x, pieces[i].y, 0}, pieces[i].size, seed * 31 + int(i));
}

// The frames of a tile's resource, by column and row. The other frames are unused.
void resource(Drawing& d, int column, int row) {
    // These cells must agree with the columns and rows that Tile.cpp lists for each type.
    if (row == 11 && column >= 2) cluster(d, Ore::Iron, column);
    // The 5 gives water the seeds 7 and 8, apart from iron's 2 to 6, so that their layouts differ.
    if (row == 7 && (column == 2 || column == 3)) cluster(d, Ore::Water, column + 5);
    if (row == 3 && column == 2) cluster(d, Ore::Sand, 3);
    if (row == 1 && column == 4) gadgetFind(d);
    if (row == 2 && column == 4) relicFind(d);
}

const Recipe RECIPE([](Album& album) {
    album.sheet("resources", 24, 24).grid(7, 12, resource);

    // Crumbs of rock are painted pale, as the game tints them in the biome's colour.
    album.sheet("dirt", 10, 10).animation("default", 6).draw([](Drawing& d, double t) {
        // Rounds the frame's time to a whole seed, so that the frames show different crumbs.
        int seed = int(t * 6 + 0.5);
        std::vector<Vec3> corners;
        for (int i = 0; i < 5; ++i) {
            double angle = i * 1.256 + grain(seed, i, 5) * 0.5, far = 2.4 + grain(seed, i, 6) * 1.6;
            corners.push_back({5 + std::cos(angle) * far, 5 + std::sin(angle) * far * 0.85});
        }
        d.slab(corners, 0, 1.6, {STEEL, 0.2}, {grain(seed, 8, 1) - 0.7, -0.3, 1});
    });
    for (auto [name, ore] :
         {std::pair{"dirt_iron", Ore::Iron}, {"dirt_water", Ore::Water}, {"dirt_sand", Ore::Sand}})
        album.sheet(name, 10, 10).animation("default", 6).draw([ore = ore](Drawing& d, double t) {
            int seed = int(t * 6 + 0.5);
            orePiece(d, ore, {5, 5, 0}, 2 + grain(seed, 1, 9) * 0.9, seed);
        });

    album.sheet("dust", 12, 12).animation("default", 6, 12, Once).draw([](Drawing& d, double t) {
        smokePuff(d, t, 7);
    });
    // A white flash for the picture of cracks, which lights up the rock's seams for a moment.
    album.sheet("crack_impact", 48, 48).animation("default", 4, 40, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        // The ring grows from radius 12 to 23 while its half-width shrinks from 7 to 3. It is
        // strongest on the circle itself, where its alpha falls from 255 to about 76.
        double size = 12 + t * 11;
        d.fill([&](int x, int y) {
            double ring = std::abs(std::hypot(x - 23.5, y - 23.5) - size) / (7 - t * 4);
            return ring < 1 ? pixel(TEXT, 7, int(255 * (1 - ring) * (1 - t * 0.7))) : Pixel{};
        });
    });
});
} // namespace
