/*
 * Draws smoke trails and lends them out for reuse. A borrower calls begin(), then linger() to
 * bring the smoke into view, then follow() as it moves, and dissolve() to end the trail early.
 * Returned trails stay in the pool as hidden children, and only their numbers are listed as free.
 */
#include "content/weapons/artillery/BulletSmoke.h"
#include "content/weapons/Battlefield.h"
#include "engine/scene/Scene.h"
#include "systems/style/Style.h"

REGISTER(BulletSmoke, c) {}
REGISTER(BulletSmokeManager, c) {}

// The shader reads numbers from the tint: red and green are the seed, blue is how much has dissolved.
void BulletSmoke::begin(Vec2 position) {
    Random& dice = Program::current->random;
    double red = dice.real(), green = dice.real();
    // Blue 1 means fully dissolved, so the smoke appears only when linger() takes blue down to 0.
    setTint({red, green, 1});
    points = {position, position};
    show();
}

void BulletSmoke::linger(double wait, double seconds) {
    if (fading) fading->kill();
    fading = &tween()
                  .to(this, "tint:b", 0, 0.05)
                  .wait(wait)
                  .to(this, "tint:b", 1, seconds)
                  .ease(Easing::Sine, Way::In);
}
void BulletSmoke::dissolve(double seconds, Way way) {
    if (fading) fading->kill();
    fading = &tween().to(this, "tint:b", 1, seconds).ease(Easing::Sine, way);
}

void BulletSmoke::follow(Vec2 position, double spacing, size_t most) {
    // The last point is the moving head, and the one before it is fixed. With a spacing of 15 and
    // steps of 4, the head moves from 0 to 12; at 16 a new head is added, and 12 stays as a fixed
    // point.
    if (points.size() < 2 || points[points.size() - 2].distanceTo(position) > spacing)
        points.push_back(position);
    else
        points.back() = position;
    if (points.size() > most) points.erase(points.begin());
}

// ---- the pool ----

BulletSmokeManager& BulletSmokeManager::get() {
    constexpr std::string_view NAME = "BulletSmokeManager";
    Node& layer = Battlefield::effects();
    if (auto pool = layer.child<BulletSmokeManager>(NAME)) return *pool;
    auto pool = make<BulletSmokeManager>();
    pool->setName(NAME);
    return *layer.add(pool);
}

BulletSmoke* BulletSmokeManager::getPooledBulletSmoke() {
    if (!returned.empty()) {
        auto smoke = as<BulletSmoke>(children()[size_t(returned.back())].get());
        returned.pop_back();
        return smoke;
    }
    auto smoke = makeScene<BulletSmoke>("content/weapons/artillery/BulletSmoke");
    // The number equals the index that the trail gets when it is added below, so trails must not
    // be removed from the pool or reordered.
    smoke->init(int(children().size()));
    Style->init(smoke);
    return add(smoke);
}
void BulletSmokeManager::returnBulletSmokeToPool(BulletSmoke* smoke) {
    smoke->hide();
    // A trail may be returned only once per loan, or two shots would get the same one.
    returned.push_back(smoke->getID());
}
