/*
 * Plays one explosion on each side, half a second apart, and frees itself after 30 seconds, so its
 * owner need not remove it.
 */
#include "content/gamemode/prestige/PrestigeEngine.h"
#include "engine/scene/Scene.h"
#include "systems/style/Style.h"

REGISTER(PrestigeEngine, c) {}

void PrestigeEngine::onReady() {
    Style->init(this);
    for (double at : {0.5, 1.0}) after(at, [this] { explode(); });
    after(30, [this] { free(); });
}

void PrestigeEngine::explode() {
    constexpr double DEGREE = PI / 180;
    // The counter picks the side: the first call goes left, later ones right.
    bool isFirst = explosions++ == 0;
    auto explosion = makeScene<Node2D>("content/shared/explosions/DirectionalExplosion1");
    explosion->setPosition({isFirst ? -84.0 : 84.0, 0});
    explosion->setRotation((isFirst ? -110 : -70) * DEGREE);
    explosion->setDrawOrder(100);
    add(explosion);
}
