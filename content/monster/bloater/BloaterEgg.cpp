/*
 * Animates an egg made of three bubbles, each a sprite with an eye. onBuilt collects the parts and
 * their resting places, and onReady gives the egg its own noise and the sizes at which its eyes
 * open. After that, frame moves through the noise, turns the centre and has move place each part
 * from `size`, `violence` and that noise.
 */
#include "content/monster/bloater/BloaterEgg.h"
#include "content/monster/Monster.h"
#include "engine/render/Sprite.h"

REGISTER(BloaterEgg, c) {
    c.field("offset", &BloaterEgg::offset)
        .field("show_eyes", &BloaterEgg::showEyes)
        .field("size", &BloaterEgg::size);
}

namespace {
constexpr double LAST_FRAME = 18, NOISE_LENGTH = 10000;
} // namespace

void BloaterEgg::onBuilt() {
    center = child<Node2D>("Center");
    for (std::string number : {"1", "2", "3"}) {
        auto sprite = center->child<Sprite>("Sprite" + number);
        parts.push_back({sprite, center->child<Node2D>("Eye" + number), sprite->position(), 0});
    }
}
void BloaterEgg::onReady() {
    auto owner = ancestor<Monster>();
    Random dice(uint64_t((owner ? owner->UID : 0) + offset));
    noise.seed = dice.whole();
    time = dice.real(0, NOISE_LENGTH);
    parts[0].eyeOpensAt = dice.real(0.1, 0.3);
    parts[1].eyeOpensAt = dice.real(0.3, 0.5);
    parts[2].eyeOpensAt = dice.real(0.4, 0.6);
}

void BloaterEgg::frame(double dt) {
    // Violence scales the walk through the noise: 15 units a second at rest, 150 right after a
    // hit.
    time = std::fmod(time + dt * violence * 15, NOISE_LENGTH);
    center->setRotation(std::remainder(center->rotation() + dt * 4 * noise.at(time), 2 * PI));
    for (int number = 0; auto& part : parts) move(part, number++);
    // A hit sets 10, which falls back to 1 in 9 / 7, about 1.3 seconds.
    violence = std::max(1.0, violence - 7 * dt);
}
void BloaterEgg::move(Part& part, int number) {
    // The step of 1000 makes the three bubbles read distant stretches of the same noise.
    double stir = 2 * noise.at(time + 1000 * number) + 2;
    part.sprite->setPosition(part.place * (size + 0.2) * 1.5 + Vec2(0, -0.5 * stir).rotated(stir * 2 * PI));
    // Undoes the turn of the centre, so that the bubble circles but stays upright.
    part.sprite->setRotation(-center->rotation());
    // With size 1, violence 1 and stir 2 this is 16.8 + 0.4 = 17.2, so frame 17. Strong violence
    // can leave the range of frames, hence the clamp.
    double grown = size * (LAST_FRAME - 1 - 0.2 * violence) + 0.2 * stir * violence;
    part.sprite->setFrame(int(std::round(clamp(grown, 0, LAST_FRAME))));
    part.eye->setVisible(showEyes && size >= part.eyeOpensAt);
    part.eye->setPosition(Vec2(-7, 6 * number - 6) * size);
    part.eye->setRotation(-center->rotation());
}
