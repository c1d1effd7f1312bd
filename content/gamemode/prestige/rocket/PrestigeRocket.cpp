/*
 * Flies a rocket with its cargo up into the sky and lets loose lumps chase a target. The rocket
 * frees itself at the end of its flight, and by leaving it also frees its drops.
 */
#include "content/gamemode/prestige/rocket/PrestigeRocket.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"
#include "systems/Const.h"

REGISTER(PrestigeRocket, c) {}
REGISTER(PrestigeRocketDrop, c) { c.field("offsetY", &PrestigeRocketDrop::offsetY); }

static constexpr double SKY_Y = -2000;

void PrestigeRocket::onBuilt() { sprite = child<AnimatedSprite>("Sprite2D"); }
void PrestigeRocket::onLeave() {
    // The drops are separate nodes, held weakly because one may already be gone.
    for (auto& drop : drops)
        if (drop) drop->free();
}

void PrestigeRocket::setCargo(const std::string& resource) {
    std::string picture = resource == Const::SAND ? "cobalt" : resource;
    sprite->child<Sprite>("Cargo")->setTexture(Texture::load("content/gamemode/prestige/mini_" + picture));
}
void PrestigeRocket::launch() {
    sprite->play("rocket_fly");
    tween().to(this, "position:y", SKY_Y, ROCKET_FLY_TIME).ease(Easing::Quint, Way::In).call([this] {
        free();
    });
}

void PrestigeRocketDrop::frame(double dt) {
    if (!target) return;
    Vec2 way = target->position() + Vec2(0, offsetY) - position();
    // The share grows with the square of the distance. At 60 frames a second and a random factor
    // of 1, a drop 3 units away covers 9 / 60 = 0.15 of the way, and one 8 units away arrives at
    // once.
    double share = dt * way.lengthSquared() * Program::current->random.real(0.8, 1.2);
    setPosition(position() + way * std::min(1.0, share)); // limited, so that it never flies past its target
}
