/*
 * Shows what a blade does to its surroundings: a burst where it strikes, a sonar ring and a puff
 * where it bounces. `strike` builds the burst's scene and adds loose sparks and dirt, while the
 * ring and the puff start by themselves in `onReady`. All three nodes free themselves when they
 * are done.
 */
#include "content/tarrow/tarrow3/KunaiEffects.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Chips.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(KunaiImpactBurst, c) {}
REGISTER(KunaiSonar, c) {}
REGISTER(KunaiBounce, c) {}

void KunaiImpactBurst::strike(Node2D& thrower, Vec2 place, Vec2 normal, bool hasDirt) {
    constexpr double WALL_DISTANCE = 2, DEPTH_IN_ROCK = 0.1;
    if (!thrower.parent()) return;
    if (auto burst = makeScene<KunaiImpactBurst>("content/tarrow/tarrow3/KunaiImpactBurst")) {
        // Must come before `setup`, which uses the particles that `onReady` looks up.
        thrower.parent()->add(burst);
        burst->setGlobalPosition(place + normal * WALL_DISTANCE);
        burst->setup(normal);
    }
    Random& dice = Program::current->random;
    bool isReduced = Options->reducedParticles;
    // The chips start in the parent's coordinates, while `place` is global.
    Vec2 from = thrower.parent()->as2D() ? thrower.parent()->as2D()->toLocal(place) : place;
    Chips{from, normal.angle(), 0.5, 20, 100}.sparks(thrower, (isReduced ? 2 : 4) + dice.whole(0, 1));
    if (!hasDirt || !Level->map) return;
    // `place` lies on the edge between two cells, so a small step against the normal picks the one
    // in the rock.
    Vec2i cell = Level->map->getTileCoord(place - normal * DEPTH_IN_ROCK);
    Tile* tile = Level->map->getTile(cell);
    Chips{from, normal.angle(), 0.7, 40, 100}.dirt((isReduced ? 1 : 2) + dice.whole(0, 1), cell,
                                                   tile ? tile->type : "");
}

void KunaiImpactBurst::onReady() {
    constexpr double LIFETIME_SECONDS = 1;
    smoke = child<Particles>("Smoke");
    debris = child<Particles>("Debris");
    Style->init(this);
    after(LIFETIME_SECONDS, [this] { free(); });
}
void KunaiImpactBurst::setup(Vec2 normal) {
    // The scene faces up, so an upward normal gives no turn, and one to the right a quarter turn.
    // A zero normal counts as up.
    setRotation((normal == Vec2() ? Vec2::UP : normal).angle() - Vec2::UP.angle());
    debris->restart();
    smoke->restart();
}

void KunaiSonar::onReady() {
    constexpr double GROWTH_SECONDS = 0.5, FIRST_SIZE = 0.25, PICTURE_RANGE_CELLS = 2;
    Style->init(this);
    setScale({FIRST_SIZE, FIRST_SIZE});
    // The picture shows a range of 2 cells at scale 1, so a range of 4 grows to scale 2.
    tween()
        .to(this, "scale", Vec2::ONE * (range / PICTURE_RANGE_CELLS), GROWTH_SECONDS)
        .ease(Easing::Cubic, Way::Out)
        .withIt()
        .to(this, "opacity", 0, GROWTH_SECONDS)
        .ease(Easing::Cubic, Way::Out)
        .call([this] { free(); });
}

void KunaiBounce::onReady() {
    Style->init(this);
    // Connected before the restart, so that the end can't be missed.
    finished.connect(this, [this] { free(); });
    restart();
}
