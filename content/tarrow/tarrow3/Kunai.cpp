/*
 * Flies a thrown blade or big star, lets it stick and blink, and bursts it. physicsStep has two
 * phases: until hasHit, fly hands the step's way to flight.advance and reacts to each touch;
 * afterwards blink and countdown lead to explode. A blade that reaches its greatest distance
 * bursts straight from fly. Looks and sounds don't depend on who threw it, but damage and the
 * sonar request come only from the peer where isThrownHere is true. flight holds the position that
 * counts, and the node's own is copied from it.
 */
#include "content/tarrow/tarrow3/Kunai.h"
#include "content/effects/StepDust.h"
#include "content/map/Map.h"
#include "content/map/lights/MapLights.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/tarrow3/KunaiEffects.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/StoreTools.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(Kunai, c) {}

namespace {
constexpr double KUNAI_EXPLODE_DELAY = 0.3;  // seconds after the hit
constexpr double KUNAI_STAR_SPIN_SPEED = 20; // radians a second
constexpr double TRAIL_DOT_DISTANCE = 5;
constexpr size_t MOST_TRAIL_DOTS = 30, MOST_STAR_DOTS = 16; // the big star has fewer, as it is slower
constexpr double PAINTED_ANGLE = PI / 2; // added to each direction, as the picture points up
// The big star looks stronger if the radius of its blast exceeds these values, in cells.
constexpr double STRONG_RADIUS = 2, STRONGEST_RADIUS = 3;

// How much the trail, the blade and its burst grow with each damage upgrade.
constexpr double TRAIL_GROWTH = 0.5, BLADE_GROWTH = 0.1, BURST_GROWTH = 0.2;
} // namespace

void Kunai::onReady() {
    constexpr Vec2i TRAIL_COLOUR{6, 5};
    constexpr double TRAIL_OPACITY = 0.4;
    // The node must be placed, and charged, sharpness, radius and flight.velocity set, before it
    // gets ready, because its looks and its path are taken from them here.
    thrownFrom = flight.place = globalPosition();
    flight.mayGlance = !charged;
    blade = child<Node2D>("KunaiSprite");
    star = child<Node2D>("ShurikenSprite");
    flash = descendant<Node2D>("Blink");
    trail = child<Line>("Trail");
    blade->setVisible(!charged);
    star->setVisible(charged);
    Style->init(this);
    trail->width = charged ? 6 : 2 + TRAIL_GROWTH * sharpness;
    blade->setScale(Vec2::ONE * (1 + BLADE_GROWTH * sharpness));
    trail->colour = Style->getColor(TRAIL_COLOUR).withAlpha(TRAIL_OPACITY);
    // Two equal dots to begin with: trace moves the last one and measures from the one before it.
    trail->points = {thrownFrom, thrownFrom};
    setRotation(flight.velocity.angle() + PAINTED_ANGLE);
    if (charged && radius > STRONG_RADIUS) { // sparks show how strong the big star is
        auto sparks = star->child<Particles>("Sparks");
        sparks->share = radius > STRONGEST_RADIUS ? 1 : 0.5;
        sparks->setEmitting(true);
    }
    light = child<Node2D>("LightNode");
    if (auto lights = MapLights::ofLevel()) lights->addSimpleLight(this, light);
}

bool Kunai::isThrownHere() const { return tarrow && tarrow->isPlayedHere(); }

// ---- each step ----

void Kunai::physicsStep(double dt) {
    if (exploded) return;
    if (!hasHit) return fly(dt);
    if (!trail->points.empty()) trail->points.erase(trail->points.begin());
    blink(dt);
    if ((countdown -= dt) <= 0) explode();
}

void Kunai::fly(double dt) {
    double way = flight.velocity.length() * dt;
    // One step can hold several bounces. Sticking or a free way sets way to 0, while a bounce
    // leaves the rest for the next pass.
    while (!hasHit && way > 0)
        if (auto touch = flight.advance(way)) touch->glances ? bounce(*touch) : stick(*touch);
    setGlobalPosition(flight.place);
    if (!hasHit) setRotation(flight.velocity.angle() + PAINTED_ANGLE);
    light->setRotation(rotation());
    if (charged) star->setRotation(star->rotation() + KUNAI_STAR_SPIN_SPEED * dt);
    trace();
    // Measured straight from the start, so a blade that bounces back can travel a longer path than
    // this.
    if (!hasHit && flight.place.distanceTo(thrownFrom) >= BladeFlight::KUNAI_MAX_DISTANCE) explode();
}

void Kunai::trace() {
    auto& dots = trail->points;
    // The last dot rides with the blade until the blade is more than 5 pixels from the dot before
    // it: at 4 pixels the dot is moved, at 6 a new one is added.
    if (dots.size() < 2 || dots[dots.size() - 2].distanceTo(flight.place) > TRAIL_DOT_DISTANCE)
        dots.push_back(flight.place);
    else
        dots.back() = flight.place;
    if (dots.size() > (charged ? MOST_STAR_DOTS : MOST_TRAIL_DOTS)) dots.erase(dots.begin());
}

// Lets the blade blink faster and faster until it bursts.
void Kunai::blink(double dt) {
    double progress = 1 - clamp(countdown / KUNAI_EXPLODE_DELAY, 0, 1);
    // The rate grows from 1 blink a second to nearly 21; halfway, with a progress of 0.5, it is 6.
    phase += (1 + 20 * progress * progress) * dt;
    flash->setVisible(phase - std::floor(phase) > 0.5);
    light->setOpacity(flash->isVisible() ? 1 : 0.5);
}

// ---- touches ----

void Kunai::eachInSonar(Vec2i middle, int range, const std::function<void(Vec2i, int)>& visit) {
    // Visits the diamond of cells that are fewer than range steps from the middle. Range 1 is the
    // middle alone, and range 3 gives 13 cells.
    for (int x = 1 - range; x < range; ++x)
        for (int y = 1 - range; y < range; ++y)
            if (int steps = std::abs(x) + std::abs(y); steps < range) visit(middle + Vec2i(x, y), steps);
}

void Kunai::bounce(const BladeFlight::Touch& touch) {
    constexpr double WALL_DISTANCE = 2, DUST_SIZE = 0.6;
    if (auto sparks = makeScene<KunaiBounce>("content/tarrow/tarrow3/KunaiBounce")) {
        // advance has already turned the velocity, so the sparks point along the new direction.
        sparks->setRotation(flight.velocity.angle());
        parent()->add(sparks);
        sparks->setGlobalPosition(touch.place + touch.normal * WALL_DISTANCE);
    }
    if (auto dust = makeScene<StepDust>("content/effects/StepDust")) {
        dust->setSize(DUST_SIZE, DUST_SIZE);
        dust->setRotation(touch.normal.angle() + PAINTED_ANGLE);
        parent()->add(dust);
        dust->setGlobalPosition(touch.place + touch.normal * WALL_DISTANCE);
    }
    auto sound = child<Sound>(hasFastThrow ? "KunaiQuickBounceSound" : "KunaiBounceSound");
    sound->setSimulatedPosition(touch.place);
    sound->startSound();
    listenIntoRock(touch);
}

void Kunai::stick(const BladeFlight::Touch& touch) {
    constexpr double DEPTH_IN_ROCK = 0.1;
    hasHit = true;
    countdown = KUNAI_EXPLODE_DELAY;
    light->setScale(Vec2::ONE * light->scale().y); // the light was narrow during the flight
    hitTile = as<Tile>(touch.wall.get());
    // If the wall isn't a tile itself, looks up the cell just behind the surface, since the touch
    // can lie on the border between two cells.
    if (!hitTile && Level->map)
        hitTile = Level->map->getTile(Level->map->getTileCoord(touch.place - touch.normal * DEPTH_IN_ROCK));
    KunaiImpactBurst::strike(*this, touch.place, touch.normal, bool(hitTile));
    leaveSound(charged ? "ShurikenImpactSound" : "KunaiImpactSound");
}

// Sends a sonar ring into the rock where the blade bounced off. A sound for each kind of hidden ore tells
// what is near, and the host reveals the rock there.
void Kunai::listenIntoRock(const BladeFlight::Touch& touch) {
    auto tile = as<Tile>(touch.wall.get());
    int range = int(Data->ofOr(playerId, ".tarrow3.bouncesonarrange", 0).real());
    if (range <= 0 || !tile || !Level->map) return;
    if (auto ring = makeScene<KunaiSonar>("content/tarrow/tarrow3/KunaiSonar")) {
        ring->range = range;
        parent()->add(ring);
        ring->setGlobalPosition(touch.place);
    }
    // The centre is one cell deeper than the tile hit: a normal of (0, -1) at the tile (5, 8)
    // gives (5, 9).
    Vec2i middle = tile->coord - Vec2i(touch.normal.round());
    constexpr std::pair<int, const char*> ORE_SOUNDS[] = {{TILE_IRON, "KunaiBounceRevealIronSound"},
                                                          {TILE_SAND, "KunaiBounceRevealSandSound"},
                                                          {TILE_WATER, "KunaiBounceRevealWaterSound"}};
    for (auto [ore, name] : ORE_SOUNDS) {
        bool isThere = false;
        eachInSonar(middle, range, [&, ore = ore](Vec2i cell, int) {
            // Counts only cells where the map has no tile but its data name this ore; one such
            // cell is enough for the sound.
            isThere |= !Level->map->getTile(cell) && Level->map->getTileData().getResourcev(cell) == ore;
        });
        if (isThere) leaveSound(name);
    }
    // Only the thrower's peer asks, so a bounce that is shown on several peers leads to one
    // request.
    if (isThrownHere()) tarrow->askForSonar(middle);
}

// ---- the end ----

void Kunai::explode() {
    if (exploded) return;
    // Set before anything else, so a second call can't burst or do damage again.
    exploded = true;
    constexpr const char* STAR_SOUNDS[] = {"Shurikenlevel1ExplodeSound", "ShurikenLevel2ExplodeSound",
                                           "ShurikenLevel3ExplodeSound"};
    // Levels outside 1 to 3 are clamped, so 0 takes the first sound and 5 the third.
    leaveSound(charged                 ? STAR_SOUNDS[clamp(shurikenLevel, 1, 3) - 1]
               : sharpness == SHARPEST ? "KunaiUpgradedExplosionSound"
                                       : "KunaiExplosionSound");
    if (charged)
        InputSystem->shake(100, 0.35, 12, flight.place);
    else if (Options->shakeDrill)
        InputSystem->shake(40, 0.35, 16, flight.place);
    if (auto burst = makeScene<AnimatedSprite>(charged ? "content/tarrow/tarrow3/StarExplosion"
                                                       : "content/tarrow/tarrow3/KunaiExplosion")) {
        burst->setRotation(charged ? 0 : rotation() - PAINTED_ANGLE);
        // A radius of 3 doubles the star's burst, and one of up to 1.5 leaves it at 1; a sharpness
        // of 2 gives a blade's burst 1.4.
        burst->setScale(Vec2::ONE * (charged ? std::max(1.0, radius / 1.5) : 1 + BURST_GROWTH * sharpness));
        parent()->add(burst);
        burst->setGlobalPosition(flight.place);
    }
    if (isThrownHere()) breakRock();
    free();
}

// Damages the tile. The first blades do less damage to hard rock; upgrades change that.
void Kunai::breakRock() {
    constexpr int FULL_DAMAGE_HARDNESS = 2;
    if (!Level->map) return;
    if (charged && radius > 0) { // the big star also damages the tiles around the one hit
        // A star that hit no tile blasts around the place where it ended.
        Vec2 middle = hitTile ? hitTile->globalPosition() : flight.place;
        Level->map->damageTileCircleArea(middle, radius, teamId);
        return;
    }
    // hitTile is empty if the blade burst at its greatest distance, and then nothing is damaged.
    if (!hitTile || !Data->isDestructable(hitTile)) return;
    // A hardness of up to 2 changes nothing. At hardness 4, harder is 2, so a weakness of -0.5
    // gives 1 - 0.5 * 4 / 4, which is half the damage.
    double harder = std::max(0, hitTile->hardness - FULL_DAMAGE_HARDNESS);
    double weakness = Data->ofOr(playerId, ".tarrow3.kunaiweaknessagainsthardrock", 0).real();
    hitTile->hit(flight.place - hitTile->globalPosition(), damage * (1 + weakness * harder * harder / 4),
                 teamId, "tarrow3");
}

void Kunai::leaveSound(std::string_view name) {
    auto sound = child<Sound>(name);
    if (!sound) return;
    sound->removeAfterPlaying = true;
    // The sound moves to the parent because this node may be freed before it is over.
    sound->giveTo(parent());
    sound->setSimulatedPosition(flight.place);
    sound->startSound();
}
