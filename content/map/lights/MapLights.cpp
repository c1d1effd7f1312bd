/*
 * Keeps a lit shape for each lamp, cut off by rock, and moves the plain lights along with what
 * they follow. On a physics step that isn't skipped, `process` decides whether a lamp needs
 * nothing, a new position or new rays; `lit` turns rays into corners, `update` hands them to the
 * lamp's effect, and `place` positions it. Broken tiles gather in between and are dropped once the
 * lamps have been checked against them. Plain lights take no part in this and move in `frame`.
 */
#include "content/map/lights/MapLights.h"
#include "content/map/Map.h"
#include "content/map/lighteffect/LightEffect.h"
#include "content/shared/LightLineOfSight.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/options/Options.h"

REGISTER(MapLights, c) {}

MapLights* MapLights::ofLevel() {
    Node* map = Level->map;
    return map ? map->child<MapLights>("ViewportLights") : nullptr;
}

namespace {
constexpr Vec2 PICTURE_OFFSET{0, 50}; // the picture of the lights begins this many pixels above the mine
constexpr Vec2 SIMPLE_LIGHT_OFFSET{0, -2};
constexpr uint32_t ROCK_MASK = layerBit(Const::LAYER_TILE_COLLISION);
} // namespace

void MapLights::onReady() {
    readSettings();
    Data->follow(this, "options.changed", &MapLights::readSettings);
    if (auto map = ancestor<Map>()) map->tileDestroyed.connect(this, &MapLights::hearBreak).deferred();
}

void MapLights::readSettings() { framesToSkip = Options->renderHalfRes; }

// Half the width is added so that world x = 0 falls in the middle, apart from the map's own
// offset: at a width of 1000, x = -200 becomes 300.
Vec2 MapLights::placeOf(Vec2 world) const {
    return world + Vec2(size().x / 2, 0) + PICTURE_OFFSET + Map::mapToWorldOffset;
}

// ---- lamps whose light stops at the rock ----

void MapLights::physicsStep(double) {
    if (skipped < framesToSkip) {
        ++skipped;
        return;
    }
    skipped = 0;
    // Shares the pool by the count of the last update, as this one's isn't known yet: 1 lamp gets
    // 96 rays, 4 get 60 each, and 20 get 24 instead of 12. The inner `max` prevents a division by
    // zero.
    int rays = clamp(MAX_RAY_PRECISSION_POOL / std::max(previousFrameActiveLights, 1), MIN_RAY_PRECISSION,
                     BASE_RAY_LIGHT_PRECISSION);
    previousFrameActiveLights = raysCast = 0;
    tree().each<LightLineOfSight>("LightLineOfSight",
                                  [&](auto& source) { previousFrameActiveLights += process(source, rays); });
    broken.clear();
}

// Updates the light of one lamp. True if it cast rays because rock may be near.
bool MapLights::process(LightLineOfSight& source, int rays) {
    if (!source.isOnScreen() || !source.isLightActive()) return false;
    Vec2 at = source.globalPosition();
    // Lamps flicker by up to this share of their size. A larger change is a teleport, which shrinks them.
    constexpr double MOST_FLICKER = 0.06;
    double size = source.globalScale().x;
    bool forced = forcedUpdates > 0 || source.isDue || std::abs(size - source.previousSize) > MOST_FLICKER;
    if (!forced && nearly(at, source.previousPosition)) {
        auto counts = [&](Vec2 tile) { return tile.distanceTo(at) < source.reach() * INFLUENCE_FACTOR; };
        if (!std::ranges::any_of(broken, counts)) return false;
        // This lamp uses up one of the three below, so the next two visible, active lamps are
        // updated as well.
        forcedUpdates = 3;
        forced = true;
    }
    forcedUpdates = std::max(forcedUpdates - 1, 0);
    // Stored only when a lamp gets past the check above, so slow drift adds up against the old
    // position until it counts as a move.
    source.previousPosition = at;
    source.previousSize = size;
    source.isDue = false;

    auto known = lights.find(source.lightName);
    // A lamp whose last rays hit rock casts again even if it has left the rock. Only a cast
    // without hits gives the full circle that the branch below may reuse.
    if (forced || source.collisionPreviousFrame || isRockNear(source)) {
        place(source, update(source, lit(source, rays)));
        return true;
    }
    // Without rock in reach the light is a full circle.
    place(source,
          known != lights.end() ? *known->second : update(source, lit(source, BASE_RAY_LIGHT_PRECISSION)));
    return false;
}

bool MapLights::isRockNear(const LightLineOfSight& source) const {
    Ray ball{.from = source.globalPosition(), .radius = source.reach(), .mask = ROCK_MASK};
    return !physics().overlapping(ball, 1).empty();
}

// The corners of the lit area, relative to the lamp.
std::vector<Vec2> MapLights::lit(LightLineOfSight& source, int rays) {
    Vec2 at = source.globalPosition();
    double scale = std::max<double>(source.globalScale().x, 0.01);
    Ray& ray = source.rayQuery;
    ray.from = at;
    ray.mask = ROCK_MASK;
    source.collisionPreviousFrame = false;
    std::vector<Vec2> polygon;
    polygon.reserve(size_t(rays));
    for (int i = 0; i < rays; ++i) {
        // Goes round the circle in order, as the patch joins neighbouring corners; 96 rays lie
        // 3.75 degrees apart, 24 lie 15.
        Vec2 direction = Vec2::UP.rotated(i * TAU / rays);
        ray.to = at + direction * source.lightSize;
        Hit hit = physics().cast(ray);
        source.collisionPreviousFrame |= bool(hit);
        polygon.push_back(direction * (hit.point.distanceTo(at) / scale + source.lightExpansion +
                                       LIGHT_EXPAND_4_BRIGHT_TILE_EDGE));
    }
    raysCast += rays;
    return polygon;
}

LightEffect& MapLights::update(LightLineOfSight& source, std::vector<Vec2> polygon) {
    // A new name adds a null entry, which the next line fills through the reference. Lamps with
    // equal names would share one effect.
    LightEffect*& effect = lights[source.lightName];
    if (!effect) effect = add(makeScene<LightEffect>("content/map/lighteffect/LightEffect"));
    effect->setMainColor(source.lightColor);
    effect->setInnerColor(source.lightInnerColor);
    effect->updatePolygon(std::move(polygon), source.reach() + LIGHT_EXPAND_4_BRIGHT_TILE_EDGE,
                          source.lightInnerEnabled);
    return *effect;
}

void MapLights::place(LightLineOfSight& source, LightEffect& effect) {
    effect.setFlickerStrength(source.lightFlickerStrength, source.reach(), source.lightFlickerSpeed);
    effect.setPosition(placeOf(source.globalPosition()));
}

void MapLights::removeLight(const std::string& lightName) {
    auto found = lights.find(lightName);
    if (found == lights.end()) return;
    found->second->free();
    // The map holds a plain pointer, so the entry must go along with the effect, or `process`
    // would use a freed one.
    lights.erase(found);
}

// ---- lights without a shadow ----

void MapLights::addSimpleLight(Node2D* tracked, Node2D* light) {
    light->setStandsAlone(true);
    light->show();
    light->giveTo(this);
    simpleLights.push_back({tracked, light});
}

void MapLights::frame(double) {
    for (auto& [tracked, light] : simpleLights) {
        if (!light) continue;
        if (tracked)
            light->setPosition(placeOf(tracked->globalPosition()) + SIMPLE_LIGHT_OFFSET);
        else
            light->free();
    }
    // Done after the loop, as erasing inside it would invalidate its iterators.
    std::erase_if(simpleLights, [](auto& entry) { return !entry.tracked || !entry.light; });
}
