#include "content/monster/bloater/BloaterEgg.h"
#include "content/monster/Monster.h"
#include "engine/render/Sprite.h"

REGISTER(BloaterEgg, c) {
    c.field("offset", &BloaterEgg::offset)
        .field("show_eyes", &BloaterEgg::show_eyes)
        .field("size", &BloaterEgg::size);
}

namespace {
constexpr double LAST_FRAME = 18, LONGEST = 10000;
std::string named(const char* what, int part) { return what + std::to_string(part + 1); }
} // namespace

void BloaterEgg::onBuilt() {
    center = child<Node2D>("Center");
    for (int part = 0; part < PARTS; ++part)
        places[part] = center->child<Node2D>(named("Sprite", part))->position();
}
void BloaterEgg::onReady() {
    auto owner = ancestor<Monster>();
    Random dice(uint64_t((owner ? owner->UID : 0) + offset));
    noise.seed = dice.whole();
    time = dice.real(0, LONGEST);
    for (int part = 0; part < PARTS; ++part)
        eye_thresholds[part] = dice.real(part == 0   ? 0.1
                                         : part == 1 ? 0.3
                                                     : 0.4,
                                         part == 0   ? 0.3
                                         : part == 1 ? 0.5
                                                     : 0.6);
}

void BloaterEgg::frame(double dt) {
    time = std::fmod(time + dt * violence * 15, LONGEST);
    center->setRotation(std::remainder(center->rotation() + dt * 4 * noise.at(time), 2 * PI));
    for (int part = 0; part < PARTS; ++part) move(part);
    violence = std::max(1.0, violence - 7 * dt);
}
void BloaterEgg::move(int part) {
    double stir = 2 * noise.at(time + 1000 * part) + 2;
    auto sprite = center->child<Sprite>(named("Sprite", part));
    sprite->setPosition(places[part] * (size + 0.2) * 1.5 + Vec2(0, -0.5 * stir).rotated(stir * 2 * PI));
    sprite->setRotation(-center->rotation());
    double grown = size * (LAST_FRAME - 1 - 0.2 * violence) + 0.2 * stir * violence;
    sprite->setFrame(int(std::round(clamp(grown, 0, LAST_FRAME))));
    auto eye = center->child<Node2D>(named("Eye", part));
    eye->setVisible(show_eyes && size >= eye_thresholds[part]);
    eye->setPosition(Vec2(-7, 6 * part - 6) * size);
    eye->setRotation(-center->rotation());
}
