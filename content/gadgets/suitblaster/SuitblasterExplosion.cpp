/*
 * A fuse and then the blast: onReady starts the sparks and the sound, physicsStep counts timeLeft
 * down, and explode puts a MiningBlast in this node's place. Only the server breaks rock; the rest
 * is show.
 */
#include "content/gadgets/suitblaster/SuitblasterExplosion.h"
#include "content/map/Map.h"
#include "content/shared/explosions/MiningBlast.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(SuitblasterExplosion, c) {}

static double radiusOf(const std::string& teamId) {
    return Data->ofOr(teamId, ".suitblaster.radius", 1).real();
}

void SuitblasterExplosion::onReady() {
    auto sparks = child<Particles>("ChargupParticles");
    sparks->amount = int(radiusOf(teamId) * 40);
    sparks->restart();
    child<Sound>("ChargeupSound")->startSound();
    Style->init(this);
}
void SuitblasterExplosion::physicsStep(double dt) {
    if ((timeLeft -= dt) <= 0) explode();
}

void SuitblasterExplosion::explode() {
    double radius = radiusOf(teamId);
    auto bang = makeScene<MiningBlast>("content/shared/explosions/MiningBlast");
    // A radius of 1 gives the plain blast, 2 gives Upgrade1, and 2.6 or more gives Upgrade2.
    bang->bangType = radius < 2 ? "" : radius < 2.6 ? "Upgrade1" : "Upgrade2";
    bang->setPosition(position());
    parent()->add(bang);
    if (Level->map && Network->isServer()) breakRock(radius);
    free();
}

void SuitblasterExplosion::breakRock(double radius) const {
    bool isLine = bool(Data->ofOr(teamId, ".suitblaster.directionalexplosions", false));
    // Without a steering direction there is no line to follow, so the circle is used even if the
    // team has directional explosions.
    if (!isLine || dir == Vec2::ZERO) {
        Level->map->damageTileCircleArea(globalPosition(), radius, teamId);
        return;
    }
    // A little over 45 degrees, so that a diagonal becomes one of the axes, too.
    constexpr double SNAP_RADIANS = PI / 4 + 0.01;
    Vec2 side = Data->snapVectorToDirections(dir, SNAP_RADIANS);
    // The length grows with the square of the radius: 1 gives round(1.75) = 2 cells, 2 gives
    // round(5.5) = 6.
    Level->map->damageTileDirection(globalPosition(), Vec2i(side),
                                    int(std::round(0.5 + radius * radius * 1.25)), teamId);
}
