/*
 * Counts delivered pieces and draws the number, rising and fading, until it frees itself.
 * countOne() has to be called before the first frame, because the remaining time starts at zero.
 */
#include "content/kolv/shredder/Gain.h"
#include "engine/math/Easing.h"
#include "engine/render/Canvas.h"
#include "systems/Const.h"

REGISTER(Gain, c) {}

namespace {
constexpr double LIFETIME_SECONDS = 0.8, FADE_SECONDS = 0.3;
constexpr double RISE_HEIGHT = 20;
constexpr Vec2 DIGIT_SIZE{5, 8}, ORE_SIZE{7, 6}; // pixels, including the dark edge
} // namespace

void Gain::countOne() {
    ++count;
    left = LIFETIME_SECONDS;
}

void Gain::frame(double dt) {
    // Only the remaining time is renewed by countOne(). The age runs on, so a growing number
    // doesn't jump back down.
    age += dt, left -= dt;
    setOpacity(clamp(left / FADE_SECONDS, 0, 1));
    if (left <= 0) free();
}

void Gain::draw(Canvas& canvas) const {
    double kind = type == Const::IRON ? 0 : type == Const::WATER ? 1 : 2;
    std::string text = "+" + std::to_string(count);
    // Centres the whole row: "+10" takes 3 * 5 pixels, the ore 7 and the gap 1, so it starts at
    // -11.5.
    Vec2 at(-(ORE_SIZE.x + 1 + DIGIT_SIZE.x * double(text.size())) / 2,
            -RISE_HEIGHT * eased(std::min(1.0, age / LIFETIME_SECONDS), Easing::Quad, Way::Out));
    for (char sign : text) {
        double column = sign == '+' ? 10 : sign - '0';
        // Signs are 6 pixels wide but 5 apart, so their edges overlap.
        canvas.picture(Texture::load("content/kolv/shredder/gain"), {at, DIGIT_SIZE + Vec2(1, 0)},
                       {column * 6, kind * 8, 6, 8});
        at.x += DIGIT_SIZE.x;
    }
    canvas.picture(Texture::load("content/hud/ores"), {at + Vec2(2, 1), ORE_SIZE},
                   {kind * ORE_SIZE.x, 0, ORE_SIZE.x, ORE_SIZE.y});
}
