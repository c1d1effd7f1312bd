/*
 * Runs the implosion along one clock, `time`, from which the shaking, the turning and the size are
 * worked out anew in each step. After the first second implode() sets the length and the angles of
 * the rays once. From then on burn() casts each ray, draws it up to its hit and damages the tile
 * there. Only `time`, the start, the player and the sphere's id are kept, as the rest follows from
 * them.
 */
#include "content/tarrow/tarrow2/Explode.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "engine/physics/Physics.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/data/StoreTools.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Explode, c) {}

namespace {
// When each phase begins, in seconds after the start.
constexpr double IMPLODES_AT = 1, TURNS_AT = 2, SPINS_AT = 4, FADES_AT = 6, GONE_AT = 7;
constexpr double TILES_PER_SECOND = 3; // for each ray
constexpr Vec2i RAY_COLOUR{14, 0};

// The angle of the rays at a time in seconds: first they make half a turn, slowly, then three whole turns.
double turnAt(double time) {
    if (time < SPINS_AT) return PI * eased(clamp((time - TURNS_AT) / 2, 0, 1), Easing::Back, Way::In);
    // Begins at PI, where the first part ends, so the rays don't jump at SPINS_AT.
    return lerp(PI, 3.5 * TAU, eased(clamp((time - SPINS_AT) / 2, 0, 1), Easing::Cubic, Way::Out));
}

// A value between -1 and 1 that jumps once in `every` milliseconds, to shake the picture.
double jerkAt(double time, int every) { return std::sin(int(time * 1000) / every); }
} // namespace

void Explode::onBuilt() {
    for (size_t i = 0; i < rays.size(); ++i) rays[i].line = child<Line>("Ray" + std::to_string(i + 1));
    dust = child<Particles>("Dust");
    rayParticles = child<Particles>("RayParticles");
}

void Explode::onReady() {
    start = position();
    Style->init(this);
    restart("prepare");
    // A copy restored after this phase doesn't repeat the sound.
    if (time < IMPLODES_AT) child<Sound>("Implosion")->startSound();
}

void Explode::physicsStep(double dt) {
    time += dt;
    if (time >= GONE_AT) return free();

    // Falls from 4 to 0 within two seconds. The three jerks together reach at most 3, so the
    // picture moves up to 12 pixels sideways and 4 up or down.
    double shaking = 4 * (1 - eased(clamp(time / 2, 0, 1), Easing::Cubic, Way::Out));
    setPosition(start +
                Vec2(jerkAt(time, 93) + jerkAt(time, 307) + jerkAt(time, 233), jerkAt(time, 37)) * shaking);
    setRotation(turnAt(time));
    double size = 1 - eased(clamp((time - FADES_AT) / 0.3, 0, 1), Easing::Cubic, Way::Out);
    setScale({size, size});
    if (time < IMPLODES_AT) return;
    // A reach of 0 means that the rays aren't set up yet. That also holds for a copy restored in a
    // later phase.
    if (reach == 0) implode();
    burn(dt);
}

void Explode::implode() {
    restart("implode");
    reach = Data->real(playerId, ".tarrow2.explodespheresradius") * TILE_SIZE;
    // The sphere's id is the seed, so all peers and restored copies get the same angles without
    // sending them.
    double first = Random(uint64_t(pinballUID)).real(0, TAU);
    for (size_t i = 0; i < rays.size(); ++i) rays[i].angle = first + double(i) * TAU / RAY_COUNT;
}

void Explode::burn(double dt) {
    bool shows = time < FADES_AT;
    dust->setEmitting(shows);
    rayParticles->setEmitting(false);
    // The rays that have hit breakable rock so far. The first is always chosen, the second
    // replaces it with a chance of 1/2 and the third with 1/3, so with three hits each has a
    // chance of 1/3.
    int hits = 0;
    for (Beam& ray : rays) {
        Vec2 way = Vec2::fromAngle(ray.angle + rotation());
        // Casts from `start` and not from the shaking position, so the shaking doesn't change
        // which tiles are hit.
        Hit hit = physics().cast(
            {.from = start, .to = start + way * reach, .mask = layerBit(Const::LAYER_TILE_COLLISION)});
        ray.line->setVisible(shows);
        ray.line->colour = Style->getColor(RAY_COLOUR);
        // The points are relative to this node, which is turned already. Hence the angle without
        // rotation(), unlike in the cast.
        ray.line->points = {{}, Vec2::fromAngle(ray.angle) * start.distanceTo(hit.point)};
        auto tile = as<Tile>(hit.object);
        if (!tile || !StoreTools::isDestructable(tile)) continue;
        if (Network->isServer()) ray.damage.add(*tile, -way, tile->maxHealth * TILES_PER_SECOND * dt, dt);
        // Chooses one of the hit tiles for the sparks.
        if (!Program::current->random.chance(1.0 / ++hits)) continue;
        rayParticles->setGlobalPosition(hit.point);
        rayParticles->setGlobalRotation((-way).angle());
        rayParticles->setEmitting(shows);
    }
}

void Explode::keep(SaveRecord& save) {
    save.as("generic", 100)("playerId", playerId)("pinball_UID", pinballUID)("time", time)("start", start);
}
