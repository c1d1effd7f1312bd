#include "content/map/chamber/relicswitch/NewCable/CablePath.h"
#include "content/caves/Cave.h"
#include "content/map/chamber/relicswitch/NewCable/CableSegment.h"
#include "engine/math/Hash.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"

REGISTER(CablePath, c) {
    c.field("smoothness", &CablePath::smoothness)
        .field("curveBias", &CablePath::curveBias)
        .field("skipFactor", &CablePath::skipFactor)
        .field("inbetweenStrength", &CablePath::inbetweenStrength);
}

namespace {
constexpr double SHORTEST_LENGTH_TILES = 3; // shorter cables count as this long
// IRREGULARITY: factor for the waves, the random shifts and the sag
constexpr double WAVE_HEIGHT = 15, IRREGULARITY = 0.45;
// Each point moves by this share of its distance to the nearest point of a grid. The grid is as wide as the
// tiles.
constexpr double GRID_PULL = 0.3;
constexpr double RANDOM_SHIFT = 6, SAG = 12;
// Lengths of gaps and of visible pieces, in points of the cable's curve.
constexpr int FEWEST_HIDDEN_POINTS = 6, MOST_HIDDEN_POINTS = 11, FEWEST_SHOWN_POINTS = 6,
              MOST_SHOWN_POINTS = 8;
constexpr int MOST_POINTS_OF_LAST_DASH = 20, POINTS_KEPT_FOR_LAST_DASH = 17;

Vec2 onGrid(Vec2 point) { return (point / TILE_SIZE).round() * TILE_SIZE; }
} // namespace

void CablePath::onReady() {
    dark =
        Shared<Material>(*Material::load("content/map/chamber/relicswitch/NewCable/cable_segment_inactive"));
    Random dice{uint64_t(Level->levelSeed) + hashOf(Vec2i(startPoint))}; // the same for all players
    layCurve(dice);
    cutIntoDashes(dice);
    // Done later, as a new mine makes the pictures that its shaders read (MapPictures) only after its
    // chambers.
    if (auto map = ancestor<Map>()) later([this, map] { map->showIn(*dark); });
}

// ---- the cable's way ----

std::vector<Vec2> CablePath::controlPoints(Random& dice) const {
    Vec2 way = endPoint - startPoint, across = way.normalized();
    across = {across.y, -across.x};
    double tiles = std::max(way.length() / TILE_SIZE, SHORTEST_LENGTH_TILES);
    double side = dice.chance(0.5) ? 1 : -1, pace = dice.real(0.8, 1.2);
    std::vector<Vec2> points{startPoint};
    for (int i = 0; i <= roundHalfAway(tiles) - 3; ++i) {
        Vec2 point = startPoint + way * ((i + 1) / tiles);
        point += across * (std::sin(i * pace) * WAVE_HEIGHT * side * IRREGULARITY);
        point = point.lerp(onGrid(point), GRID_PULL);
        double x = dice.real(-RANDOM_SHIFT, RANDOM_SHIFT), y = dice.real(-RANDOM_SHIFT, RANDOM_SHIFT);
        points.push_back(point + Vec2(x, SAG + y) * IRREGULARITY);
    }
    points.push_back(endPoint);
    return points;
}

void CablePath::layCurve(Random& dice) {
    std::vector<Vec2> points;
    for (Vec2 point : controlPoints(dice)) {
        if (!points.empty()) {
            Vec2 last = points.back(), aside = Vec2::RIGHT.rotated(dice.real(0, TAU));
            points.push_back((last + point) / 2 + aside * (inbetweenStrength * last.distanceTo(point)));
        }
        points.push_back(point);
    }
    CurveShape& shape = curve.own();
    for (size_t i = 0; i < points.size(); ++i) {
        Vec2 bend;
        if (i > 0 && i + 1 < points.size()) {
            double before = (points[i] - points[i - 1]).angle(), behind = (points[i + 1] - points[i]).angle();
            bend = Vec2::RIGHT.rotated(lerpAngle(before, behind, curveBias)) * smoothness;
        }
        shape.add({points[i], -bend, bend});
    }
}

// ---- its visible pieces ----

void CablePath::cutIntoDashes(Random& dice) {
    std::span<const Vec2> rest = curve->bakedPoints();
    if (rest.empty()) return;
    double step = curve->length() / double(rest.size()), offset = 0;
    auto eased = [&] { return 1 - std::pow(1 - dice.real(0.2, 1), 1 / skipFactor); };
    auto skip = [&](int count) {
        rest = rest.subspan(std::min(size_t(count), rest.size()));
        offset += count * step;
    };
    auto show = [&](int count) {
        if (int(rest.size()) > count) addDash(rest.first(size_t(count)), offset, count * step);
        skip(count);
    };
    show(roundHalfAway(dice.real(6, 9)));
    while (!rest.empty()) {
        int gap =
            clamp(roundHalfAway(eased() * MOST_HIDDEN_POINTS), FEWEST_HIDDEN_POINTS, MOST_HIDDEN_POINTS);
        skip(std::min(gap, std::max(int(rest.size()) - POINTS_KEPT_FOR_LAST_DASH, 2)));
        if (int(rest.size()) < MOST_POINTS_OF_LAST_DASH) {
            if (!rest.empty()) addDash(rest, offset, double(rest.size()) * step);
            return;
        }
        show(roundHalfAway(std::max(eased() * MOST_SHOWN_POINTS, double(FEWEST_SHOWN_POINTS))));
    }
}

bool CablePath::isInCave(Vec2 place) const {
    auto map = ancestor<Map>();
    return map && tree().each<Cave>("cave", [cell = map->getTileCoord(place)](Cave& cave) {
        return std::ranges::count(cave.tileCoords, cell - cave.coord) > 0;
    });
}

void CablePath::addDash(std::span<const Vec2> points, double offset, double length) {
    if (isInCave(points.front()) || isInCave(points.back())) return; // this piece would end in an open cave
    for (bool isShadow : {false, true}) {
        auto dash = makeScene<CableSegment>("content/map/chamber/relicswitch/NewCable/CableSegment");
        if (!dash) return;
        dash->points.assign(points.begin(), points.end());
        dash->cableOffset = offset;
        dash->cableTotalLength = length;
        dash->isShadow = isShadow;
        dash->matInactive = dark;
        isShadow ? insert(0, dash) : add(dash); // all shadows are drawn below all pieces
        dashes.push_back(dash);
    }
}

// ---- its light ----

void CablePath::activate() {
    if (lit) return;
    lit = Shared<Material>(*Material::load("content/map/chamber/relicswitch/NewCable/cable_segment_active"));
    if (auto map = ancestor<Map>()) map->showIn(*lit);
    for (size_t i = 0; i < dashes.size(); ++i)
        if (auto dash = dashes[i].get()) {
            dash->matActive = lit;
            dash->activate(i == 0); // all pieces share one light, so only one of them fades it in
        }
}
void CablePath::deactivate() {
    lit = {};
    for (size_t i = 0; i < dashes.size(); ++i)
        if (auto dash = dashes[i].get()) dash->deactivate(i == 0);
}
