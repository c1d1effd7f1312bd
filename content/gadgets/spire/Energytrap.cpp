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
constexpr double GROWS_FOR = 0.3, SHRINKS_FOR = 0.2;  // seconds, from nothing to its full size and back
constexpr double SMALLEST = 0.7;                      // share of its size and time that it always has
constexpr double STUN = 5, WEAR = 2;                  // seconds of its life that a monster costs each second
constexpr double FIRST_PICTURE = 4, PICTURE_STEP = 4; // radius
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
    double factor = std::sqrt(projectileDamage) / 6;
    goal = initialRadius = clamp(value(".spire.stuntrapradius") * factor, LEAST_RADIUS, MOST_RADIUS);
    initialEnergy = remainingEnergy = value(".spire.stuntrapabsorption") * factor * projectileDamage;
    lifetime = value(".spire.stuntrapduration") * std::max(SMALLEST, factor);
}

void Energytrap::setRadius(double pixels) {
    radius = pixels;
    child<Shape>()->setCircle(std::max(1.0, radius));
    auto bubble = child<Sprite>();
    bubble->setVisible(radius > 1);
    int picture = clamp(int((radius - FIRST_PICTURE) / PICTURE_STEP + 0.5), 0, PICTURES - 1);
    bubble->setFrame(picture + (haltsMonsters() ? PICTURES : 0));
}

void Energytrap::physicsStep(double dt) {
    if (radius != goal)
        setRadius(moveToward(radius, goal, initialRadius / (removing ? SHRINKS_FOR : GROWS_FOR) * dt));
    if (removing) {
        if (radius <= 0) free();
        return;
    }
    lifetime -= dt;
    if (haltsMonsters())
        for (Area* each : areas())
            if (auto monster = as<Monster>(each); monster && monster->canBeHit()) {
                if (Network->is_server()) monster->hit("spirestuntrap3", 0, STUN, true);
                lifetime -= WEAR * dt;
            }
    if (lifetime <= 0) remove();
}

void Energytrap::swallow(Area* area) {
    auto shot = as<MonsterProjectile>(area);
    if (!shot || !shot->flying || shot->teamId != teamId || remainingEnergy <= 0 || removing) return;
    remainingEnergy -= shot->damage;
    shot->kolvAbsorbsDamage();
    child<Sound>("SwallowSound")->startSound();
    if (remainingEnergy <= 0) return remove();
    goal = initialRadius * std::max(SMALLEST, remainingEnergy / initialEnergy);
}

void Energytrap::remove() {
    removing = true;
    goal = 0;
}
