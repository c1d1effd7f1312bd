/*
 * A bubble that swallows flying shots with its own teamId and, if the upgrade says so, stuns foes
 * inside. start sets its size, energy and lifetime from a shot's damage. physicsStep moves the
 * radius towards `goal` and uses up the lifetime, while swallow uses up the energy. When either
 * runs out, remove sets the goal to 0, and physicsStep frees the node once it has shrunk.
 */
#include "content/gadgets/spire/Energytrap.h"
#include "content/monster/Monster.h"
#include "content/monster/MonsterProjectile.h"
#include "engine/physics/Shape.h"
#include "engine/render/Sprite.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Energytrap, c) {}

namespace {
constexpr double LEAST_RADIUS = 15, MOST_RADIUS = 60;
constexpr double GROWTH_SECONDS = 0.3, SHRINKING_SECONDS = 0.2; // between nothing and the full size
// Even the weakest shot gives its trap this share of the full lifetime. A trap shrinks as it swallows shots,
// but never below this share of its size.
constexpr double LEAST_SHARE = 0.7;
// WEAR_PER_MONSTER: each monster inside costs the trap this many seconds of its lifetime every second.
constexpr double STUN = 5, WEAR_PER_MONSTER = 2;
constexpr double FIRST_PICTURE_RADIUS = 4, NEXT_PICTURE_RADIUS = 4;
constexpr int PICTURES = 15;
} // namespace

void Energytrap::onBuilt() { areaEntered.connect(this, &Energytrap::swallow); }
void Energytrap::onReady() {
    join(teamId + "-energytrap"), join("lostL");
    Style->init(this);
    setRadius(0);
}

bool Energytrap::haltsMonsters() const { return value(".spire.stunmonsters") != 0; }

void Energytrap::start(int projectileDamage) {
    // Damage 36 gives the factor 1, damage 9 gives 0.5. The energy is also multiplied by the
    // damage itself, so it grows faster than the size.
    double factor = std::sqrt(projectileDamage) / 6;
    goal = initialRadius = clamp(value(".spire.stuntrapradius") * factor, LEAST_RADIUS, MOST_RADIUS);
    initialEnergy = remainingEnergy = value(".spire.stuntrapabsorption") * factor * projectileDamage;
    lifetime = value(".spire.stuntrapduration") * std::max(LEAST_SHARE, factor);
}

void Energytrap::setRadius(double pixels) {
    radius = pixels;
    child<Shape>()->setCircle(std::max(1.0, radius));
    auto bubble = child<Sprite>();
    bubble->setVisible(radius > 1);
    // Radius 4 gives picture 0 and radius 60 picture 14, the last. Traps that halt monsters use
    // the second set of 15.
    int picture = clamp(int((radius - FIRST_PICTURE_RADIUS) / NEXT_PICTURE_RADIUS + 0.5), 0, PICTURES - 1);
    bubble->setFrame(picture + (haltsMonsters() ? PICTURES : 0));
}

void Energytrap::physicsStep(double dt) {
    if (radius != goal)
        setRadius(
            moveToward(radius, goal, initialRadius / (removing ? SHRINKING_SECONDS : GROWTH_SECONDS) * dt));
    if (removing) {
        if (radius <= 0) free();
        return;
    }
    lifetime -= dt;
    if (haltsMonsters())
        for (Area* each : areas())
            if (auto monster = foeOf(teamId, each)) {
                if (Network->isServer()) monster->hit("spirestuntrap3", 0, STUN, true);
                // With two monsters inside, the lifetime runs out five times as fast.
                lifetime -= WEAR_PER_MONSTER * dt;
            }
    if (lifetime <= 0) remove();
}

void Energytrap::swallow(Area* area) {
    auto shot = as<MonsterProjectile>(area);
    if (!shot || !shot->flying || shot->teamId != teamId || remainingEnergy <= 0 || removing) return;
    remainingEnergy -= shot->damage;
    // A shot is absorbed whole even if it costs more energy than is left; the trap then closes.
    shot->kolvAbsorbsDamage();
    child<Sound>("SwallowSound")->startSound();
    if (remainingEnergy <= 0) return remove();
    // With 90% of its energy left the trap shrinks to 0.9 of its size, with 50% only to 0.7.
    goal = initialRadius * std::max(LEAST_SHARE, remainingEnergy / initialEnergy);
}

void Energytrap::remove() {
    // From now on the trap neither swallows nor stuns.
    removing = true;
    goal = 0;
}
