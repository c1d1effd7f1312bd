// The chambers, which an older people has built: masonry, a round door, and a light that tells whether a
// chamber has been opened.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double PI = std::numbers::pi;

// The part of a disc to the right or left of a vertical line: one leaf of a round door.
std::vector<Vec3> leaf(Vec3 centre, double radius, double from, int side) {
    double half = std::acos(std::clamp(from / radius, -1.0, 1.0));
    std::vector<Vec3> corners;
    for (int i = 0; i <= 12; ++i) {
        double angle = -half + 2 * half * i / 12;
        corners.push_back({centre.x + side * std::cos(angle) * radius, centre.y + std::sin(angle) * radius});
    }
    return corners;
}
double pulse(double t) { return 0.5 - 0.5 * std::cos(t * 2 * PI); }

// A niche in the wall. Without a glow it is dark.
void niche(Drawing& d, Vec3 centre, double radius, Material light, double glow) {
    d.ball(centre, {radius, radius, 0.8}, {WALL, -0.62});
    for (int ring = 0; ring < 4 && glow > 0; ++ring) {
        double size = radius * (0.84 - ring * 0.19);
        d.ball(centre + Vec3{0, radius * 0.05 * ring, 0.9 + ring * 0.1}, {size, size, 0.1},
               {light, -0.72 + ring * 0.16 + glow * 0.24, 0, true});
    }
}

// A round door with two leaves that slide into its frame.
void roundDoor(Drawing& d, Vec3 centre, double radius, double open, Material metal) {
    double gap = open * radius * 0.9;
    for (int side : {-1, 1}) {
        d.slab(leaf(centre, radius, gap, side), centre.z + 2, 1.6, {metal, -0.06, 0.3},
               {side * 0.25 - 0.1, -0.3, 1});
        if (open < 0.7) // rivets along the seam
            for (double y : {-0.55, 0.0, 0.55})
                d.ball(centre + Vec3{side * (gap + radius * 0.18), y * radius * 0.85, 7}, {1.3, 1.3, 1},
                       {BRASS, 0.1, 0.4});
    }
}

struct Vault {
    Material metal, light;
    bool hasBeacon = true; // the window of the tower shines while the vault is closed
};

// A vault: a tower on the left, and the room below and beside it.
void vault(Drawing& d, const Vault& kind, double open, double glow, double beacon) {
    d.slab({{2, 3}, {5, 1}, {19, 1}, {22, 3}, {22, 70}, {2, 70}}, 0, 2, {WALL, 0.02}, {-0.15, -0.25, 1});
    d.slab({{2, 28}, {5, 25}, {42, 25}, {46, 30}, {46, 66}, {42, 71}, {5, 71}, {2, 67}}, 1, 2.4, {WALL, 0.05},
           {-0.1, -0.3, 1});
    for (double y : {33.0, 65.0})
        for (double x : {6.0, 42.0}) d.ball({x, y, 4}, {1.6, 1.6, 1}, {BRASS, 0.05, 0.4});
    Vec3 room{24, 49, 3.4};
    niche(d, room, 17, kind.light, glow);
    roundDoor(d, room, 16.5, open, kind.metal);
    d.ring({24, 49, 6}, {17.6, 17.6}, 2.1, {kind.metal, 0.12, 0.5});
    // The round window of the tower.
    d.ring({12, 14, 4}, {6.4, 6.4}, 1.5, {BRASS, 0.08, 0.4});
    d.ball({12, 14, 3}, {5, 5, 2},
           {beacon > 0 ? kind.light : RUBBER, beacon > 0 ? beacon * 0.5 - 0.35 : -0.1, 0, beacon > 0});
}
void vaultSheet(Album& album, const std::string& name, Vault kind) {
    album.sheet(name, 48, 72)
        .animation("default", 8, 6)
        .draw([=](Drawing& d, double t) { vault(d, kind, 0, 0, kind.hasBeacon * (0.35 + 0.35 * pulse(t))); })
        .animation("opening", 12, 12, Once)
        .draw([=](Drawing& d, double t) { vault(d, kind, t, 0.3 + 0.7 * t, 1); })
        .animation("empty", 1)
        .draw([=](Drawing& d, double) { vault(d, kind, 1, 0, 0); });
}

// A parcel in a small hole, with paper, ribbon and bow. Once it is opened, the lid leans beside it.
void gift(Drawing& d, double open, bool full, double shine) {
    d.ball({24, 26, -12}, {23, 21, 6}, {WALL, -0.3});
    if (open > 0) {
        d.slab({{11, 22}, {37, 22}, {37, 27}, {11, 27}}, 0, 1, {CLOTH, -0.35});
        if (full) d.ball({24, 23, 3}, {8 + shine * 2, 5 + shine, 2}, {CORE, -0.1 + shine * 0.3, 0, true});
    }
    d.slab({{10, 26}, {38, 26}, {36, 44}, {12, 44}}, 4, 1.6, {CLOTH, 0.05, 0.2}, {-0.2, -0.1, 1});
    d.slab({{21, 26}, {27, 26}, {27, 44}, {21, 44}}, 6, 1, {BRASS, 0.15, 0.5}, {-0.2, -0.2, 1});
    Vec3 lid{24 + open * 13, 22 - std::sin(open * PI) * 12 + open * 15, 8};
    double lean = open * 1.25, c = std::cos(lean), s = std::sin(lean);
    auto at = [&](double x, double y) { return Vec3{lid.x + x * c - y * s, lid.y + x * s + y * c}; };
    d.slab({at(-16, -3), at(16, -3), at(16, 3), at(-16, 3)}, 9, 1.4, {CLOTH, 0.14, 0.2}, {-0.2, -0.4, 1});
    d.slab({at(-3, -3), at(3, -3), at(3, 3), at(-3, 3)}, 11, 1, {BRASS, 0.2, 0.5}, {-0.2, -0.4, 1});
    for (int side : {-1, 1}) {
        Vec3 bow = at(side * 4.5, -6);
        d.ring({bow.x, bow.y, 12}, {3.4, 2.6}, 1.2, {BRASS, 0.2, 0.5});
    }
}

// The relic's hall: a great ring in the rock, with doors and a light behind them.
void hall(Drawing& d, double glow) {
    Vec3 middle{48, 48, -20};
    niche(d, middle, 40, RELIC, glow);
    for (int i = 0; i < 8; ++i) { // steps that lead inward
        double angle = i * PI / 4 + PI / 8;
        Vec3 way{std::cos(angle), std::sin(angle), 0};
        d.capsule(middle + way * 24 + Vec3{0, 0, 10}, middle + way * 38 + Vec3{0, 0, 14}, 1.6, 2.6,
                  {WALL, glow > 0 ? 0.0 : -0.2});
    }
    d.ring({48, 48, 2}, {42, 42}, 4.2, {WALL, 0.08, 0.2});
    for (int i = 0; i < 12; ++i) {
        double angle = i * PI / 6;
        d.ball({48 + std::cos(angle) * 42, 48 + std::sin(angle) * 42, 6}, {1.8, 1.8, 1},
               {glow > 0 ? RELIC : RUBBER, glow > 0 ? -0.1 + glow * 0.2 : -0.1, 0, glow > 0});
    }
}
void gate(Drawing& d, double open) {
    roundDoor(d, {48, 48, 8}, 38.5, open, WALL);
    double turned = std::min(1.0, open * 4); // the seal turns and sinks as the doors begin to open
    if (turned >= 1) return;
    double from = turned * PI;
    d.ring({48, 48, 18}, {13 - turned * 3, 13 - turned * 3}, 2.6, {RELIC, 0.08, 0.5}, 1 + from, 6.7 + from);
    d.slab({{48, 41}, {54, 48}, {48, 55}, {42, 48}}, 20, 1.6, {RELIC, 0.25 - turned * 0.3, 0.7},
           {-0.2, -0.3, 1});
}

// A lever in its socket, small enough for one cell.
void lever(Drawing& d, double open, double throwIt, double glow) {
    d.slab({{1, 4}, {4, 1}, {20, 1}, {23, 4}, {23, 20}, {20, 23}, {4, 23}, {1, 20}}, 0, 1.8, {WALL, 0.04},
           {-0.15, -0.25, 1});
    niche(d, {12, 12, 2.6}, 8.4, RELIC, glow);
    if (open > 0.25) {
        double angle = -2.3 + throwIt * 1.6; // the lever moves from the left to the right
        Vec3 foot{12, 16, 5}, knob{12 + std::cos(angle) * 7.5, 15 + std::sin(angle) * 7.5, 8};
        d.capsule(foot, knob, 1.3, 1, {STEEL, 0.1, 0.5});
        d.ball(knob, {2.4, 2.4, 2}, {glow > 0.2 ? RELIC : BRASS, 0.15, 0.5, glow > 0.2});
    }
    if (open < 1) roundDoor(d, {12, 12, 6}, 8.2, open, STEEL);
    d.ring({12, 12, 8}, {8.8, 8.8}, 1.3, {BRASS, 0.08, 0.4});
}

const Recipe RECIPE([](Album& album) {
    vaultSheet(album, "gadget/gadget_chamber", {STEEL, BEACON});
    vaultSheet(album, "supplement/powercore_chamber", {BRASS, WATER, false});
    // The closed vault of a power core wants water: now and then a piece of it appears in the dark window.
    album.sheet("supplement/water_shine", 16, 16)
        .animation("default", 12, 7, Once)
        .draw([](Drawing& d, double t) {
            double size = std::sin(t * PI) * 5.5;
            if (size < 1.5) return;
            orePiece(d, Ore::Water, {8, 8, 0}, std::min(size, 3.8), 3);
        });
    album.sheet("gift/gift", 48, 48)
        .animation("default", 1)
        .draw([](Drawing& d, double) { gift(d, 0, true, 0); })
        .animation("opening", 12, 14, Once)
        .draw([](Drawing& d, double t) { gift(d, t, true, t); })
        .animation("empty", 1)
        .draw([](Drawing& d, double) { gift(d, 1, false, 0); });

    album.sheet("relic/relic_back", 96, 96)
        .animation("running", 12, 8)
        .draw([](Drawing& d, double t) { hall(d, 0.45 + 0.55 * pulse(t)); })
        .animation("empty", 1)
        .draw([](Drawing& d, double) { hall(d, 0); });
    album.sheet("relic/relic_front", 96, 96)
        .animation("closed", 1)
        .draw([](Drawing& d, double) { gate(d, 0); })
        .animation("opening", 66, 24, Once)
        .draw(gate);

    album.sheet("relicswitch/relic_switch", 24, 24)
        .animation("default", 1)
        .draw([](Drawing& d, double) { lever(d, 0, 0, 0); })
        .animation("opening", 10, 14, Once)
        .draw([](Drawing& d, double t) { lever(d, t, 0, 0); })
        .animation("empty", 8, 16, Once)
        .draw([](Drawing& d, double t) { lever(d, 1, t, t); })
        .animation("running", 8, 8)
        .draw([](Drawing& d, double t) { lever(d, 1, 1, 0.6 + 0.4 * pulse(t)); })
        .animation("deactivated", 1)
        .draw([](Drawing& d, double) { lever(d, 1, 1, 0); });
});
} // namespace
