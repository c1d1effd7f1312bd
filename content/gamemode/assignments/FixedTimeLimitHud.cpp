/*
 * Turns the time left into a length in pixels and draws a fuse of that length, with a bomb at its
 * left end and a spark at the burning one. `init` sets the length at once, and `frame` lets it
 * glide after the clock.
 */
#include "content/gamemode/assignments/FixedTimeLimitHud.h"
#include "engine/render/Canvas.h"
#include "game/GameWorld.h"

REGISTER(FixedTimeLimitHud, c) {}

namespace {
constexpr double FUSE_Y = 9, FUSE_LEFT = 12;
double glided(double from, double to, double dt) {
    double way = to - from;
    // The extra pixel keeps the glide from slowing to a halt just before its goal.
    return from + (way + sign(way)) * std::min(1.0, dt);
}
} // namespace

double FixedTimeLimitHud::limit() const { return Data->ofOr(teamId, ".game.fixedtimelimit", 0).real() * 60; }

void FixedTimeLimitHud::init() {
    // A limit of 30 minutes gives 1800 / 18 = 100 pixels.
    length = std::floor(limit() / secondsPerPixel);
    burning = std::max(0.0, length - GameWorld->runTime / secondsPerPixel);
    resize({std::ceil((length + FUSE_LEFT + 6) / HudGrid::CELL_SIZE), 3});
}

void FixedTimeLimitHud::frame(double dt) {
    if (GameWorld->gameover) return;
    burning = std::max(0.0, glided(burning, (limit() - GameWorld->runTime) / secondsPerPixel - 1, dt));
}

void FixedTimeLimitHud::draw(Canvas& canvas) const {
    auto fuse = Texture::load("content/gamemode/assignments/fuse"),
         bomb = Texture::load("content/gamemode/assignments/bomb"),
         spark = Texture::load("content/gamemode/assignments/spark");
    double left = std::round(burning);
    if (left > 0) canvas.picture(fuse, {FUSE_LEFT, FUSE_Y - 2, left, 4}, {0, 0, left, 4});
    canvas.picture(bomb, {2, 4});
    // Shows each of the three sparks for six drawn frames.
    double look = double(Program::current->drawn / 6 % 3);
    canvas.picture(spark, {FUSE_LEFT + left - 3, FUSE_Y - 4, 7, 8}, {look * 7, 0, 7, 8});
}
