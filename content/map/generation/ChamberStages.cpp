#include "content/map/generation/Draft.h"
#include <algorithm>

// Places a chamber if there is room. All its cells get the depth layer of the first one that lies inside the
// mine.
bool tryPlace(MapData& map, const MapArchetype& a, int cellType, Vec2i anchor,
              std::span<const Vec2i> offsets) {
    int biome = -1;
    for (Vec2i offset : offsets) {
        if (isSpecialTile(map.getResourcev(anchor + offset))) return false;
        if (biome < 0) biome = map.getBiomev(anchor + offset);
    }
    if (biome < 0) return false;
    for (Vec2i offset : offsets) {
        Vec2i cell = anchor + offset;
        map.setResourcev(cell, cellType);
        map.setBiomev(cell, biome);
        map.setHardnessv(cell, std::max(map.getHardnessv(cell), a.hardnessMin));
    }
    return true;
}

namespace {

// The point near which the next chamber should lie. It gets deeper each time, and changes from side to side.
struct Target {
    double x, y;
    int placed = 0;

    Target(Draft& draft, double share, double y) : y(y) {
        int side = sign(draft.rand.real(-1, 1));
        x = side * draft.a.width * share + draft.rand.real(0, draft.a.width * 0.1);
    }
    Vec2 point() const { return {std::round(x), y}; }

    void moveOn(Draft& draft, Vec2 anchor, int depthStep) {
        y += depthStep + ++placed;
        int side = sign(anchor.x);
        if (side == 0) side = draft.rand.real() > 0.5 ? 1 : -1;
        double depth = anchor.y / draft.a.depth;
        x = -side * draft.a.width * (0.1 + depth * 0.2) * draft.rand.real(0.5, 2);
    }
};

// Sorts cells by their distance from a point. Vertical distance counts three times.
void sortByDistance(Draft::Cells& cells, Vec2 point) {
    auto distance = [&](Vec2i cell) { return ((Vec2(cell) - point) * Vec2(1, 3)).lengthSquared(); };
    std::stable_sort(cells.begin(), cells.end(), [&](Vec2i a, Vec2i b) { return distance(a) < distance(b); });
}

bool isDirt(const Draft& draft, Vec2i cell) { return draft.map.getResourcev(cell) == TILE_DIRT_START; }

} // namespace

// Places each gadget chamber between the target point and the four pieces of iron nearest to it; after many
// failures close to the nearest iron.
void generateGadgetChambers(Draft& draft) {
    const MapArchetype& a = draft.a;
    Target target(draft, 0.1, a.gadgetFirstDepth);
    int failsafe = 1000;
    while (target.placed < a.gadgets) {
        if (--failsafe < 0) {
            draft.report.error("Failsafe reached: failed to generate gadgets");
            break;
        }
        if (failsafe % 100 == 0)
            target.y += a.gadgetDepthStep * 0.2;
        else if (failsafe == 50)
            target.y = a.gadgetFirstDepth;

        Draft::Cells iron = draft.map.getResourceCellsById(TILE_IRON);
        if (iron.size() < 4) break;
        sortByDistance(iron, target.point());
        Vec2 anchor;
        if (failsafe > 100) {
            anchor = target.point() * 0.4 + Vec2(iron[0] + iron[1] + iron[2] + iron[3]) / 4 * 0.6;
        } else {
            double x = std::round(draft.rand.real(-4, 4));
            double y = std::round(draft.rand.real(-4, 4));
            anchor = Vec2(iron[0]) + Vec2(x, y);
        }
        if (isDirt(draft, Vec2i(anchor)) &&
            tryPlace(draft.map, a, TILE_GADGET, Vec2i(anchor), gadgetChamberOffset))
            target.moveOn(draft, anchor, a.gadgetDepthStep);
    }
    if (target.placed < a.gadgets)
        draft.report.error(
            formatted("Gadgets generation failed: %s remaining gadgets", a.gadgets - target.placed));
}

// Places chambers with power cores between the target point and a piece of iron.
void generatePowerCores(Draft& draft) {
    const MapArchetype& a = draft.a;
    Target target(draft, 0.25, a.powercoreFirstDepth);
    Draft::Cells iron = draft.map.getResourceCellsById(TILE_IRON);
    int failsafe = 100;
    while (target.placed < a.powercores) {
        if (--failsafe <= 0) {
            draft.report.error("Failsafe reached: failed to generate powercores");
            break;
        }
        if (iron.size() < 2) break;
        sortByDistance(iron, target.point());
        Vec2 nearest(iron.front());
        iron.erase(iron.begin());
        for (double share : {0.5, 0.55, 0.45, 0.6, 0.4, 0.7, 0.3}) {
            Vec2 anchor = nearest * share + target.point() * (1 - share);
            if (!isDirt(draft, Vec2i(anchor)) ||
                !tryPlace(draft.map, a, TILE_SUPPLEMENT, Vec2i(anchor), gadgetChamberOffset))
                continue;
            target.moveOn(draft, anchor, a.powercoreDepthStep);
            break;
        }
    }
    if (target.placed < a.powercores)
        draft.report.error(formatted("Power cores generation failed. Only placed %d of %d power cores",
                                     target.placed, a.powercores));
}

// ---- relics ----
namespace {

// Looks for dirt roughly in this direction, first at the full distance, then nearer and nearer.
std::optional<Vec2i> tryPlaceRelicSwitch(Draft& draft, Vec2i relic, Vec2i direction, double distance,
                                         int minDistance) {
    Random angles(uint64_t(draft.seed + 100)); // a fixed seed: each call tries the same angles
    Vec2 range = draft.a.relicSwitchAngleRangePi;
    for (int tries = roundHalfAway(distance) - minDistance; tries > 0; --tries, --distance)
        for (int i = 0; i < 6; ++i) {
            Vec2 way = (Vec2(direction) * distance).rotated(angles.real(range.x, range.y) * PI);
            Vec2i cell((Vec2(relic) + way).round());
            if (!isDirt(draft, cell)) continue;
            draft.map.setResourcev(cell, TILE_RELIC_SWITCH);
            return cell;
        }
    return {};
}

// Places the switches mainly left and right of the relic. If one round isn't enough, the next one makes up
// for the error in distance so far.
void placeRelicSwitches(Draft& draft, Vec2i relic, int& failsafe) {
    auto [least, most] = draft.a.relicSwitchDistanceRange;
    double middle = (least + most) / 2.0, correction = 0, nearest = least;
    int remaining = draft.a.relicSwitches;
    for (failsafe = 50; remaining > 0; --nearest) {
        if (--failsafe < 0) {
            draft.report.error("Failsafe reached: Failed to generate relic switch chambers");
            return;
        }
        bool upFirst = draft.rand.real() < 0.2;
        bool leftFirst = draft.rand.real() > 0.5;
        Vec2i left = leftFirst ? Vec2i::LEFT : Vec2i::RIGHT, right = -left;
        std::array<Vec2i, 4> directions{left, right, Vec2i::DOWN, Vec2i::UP};
        if (upFirst) directions = {Vec2i::UP, left, right, Vec2i::DOWN};
        double distance = clamp(draft.rand.real(least, most) + correction, least, most);
        for (Vec2i direction : directions) {
            auto cell = tryPlaceRelicSwitch(draft, relic, direction, distance, cut(nearest));
            if (!cell) continue;
            correction += middle - (*cell - relic).length();
            if (--remaining == 0) return;
        }
    }
}
} // namespace

void generateRelics(Draft& draft) {
    const MapArchetype& a = draft.a;
    double centre = Target(draft, 0.1, 0).x;
    int placed = 0, failsafe = 100;
    while (placed < a.relics) {
        double row = a.depth - (a.relicFirstDepth + placed * a.relicDepthStep);
        double left = draft.rand.real(-0.5 * a.width, -0.2 * a.width);
        double right = draft.rand.real(0.2 * a.width, 0.5 * a.width);
        Vec2 goals[] = {{centre + left, row}, {centre + right, row}};
        if (--failsafe <= 0) {
            draft.report.error("Failsafe reached: failed to generate relic chamber");
            break;
        }
        Vec2i anchor;
        // `best` has no decimals, so of several cells at about the same distance the first one is taken.
        int best = 999999;
        for (Vec2i iron : draft.map.getResourceCellsById(TILE_IRON)) {
            double distance = std::min(goals[0].distanceTo(Vec2(iron)), goals[1].distanceTo(Vec2(iron)));
            if (distance < best) anchor = iron, best = cut(distance);
        }
        if (!tryPlace(draft.map, a, TILE_RELIC, anchor, relicChamberOffset)) continue;
        ++placed;
        centre = -sign(anchor.x) * 0.2 * a.width;
        placeRelicSwitches(draft, anchor, failsafe);
    }
    if (placed < a.relics)
        draft.report.error(
            formatted("Relic generation failed. Failed to place %s relics", a.relics - placed));
}
