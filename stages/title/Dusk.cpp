/*
 * Moves the clouds, the miner, the ore and the flock by one running clock, `time`. The miner's way
 * is a table of stops, and at() turns a second of the round into a place and an animation. The ore
 * asks at() for slightly earlier seconds, so it follows the same way with a delay.
 */
#include "stages/title/Dusk.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include <cmath>

REGISTER(Dusk, c) {}

namespace {
// A stop on the miner's round, and the time at which the miner arrives.
struct Stop {
    double time;
    Vec2 place;
    const char* look;
};
constexpr double GALLERY_Y = 86, SEAM_X = -252;
// Two stops at the same place make a pause: the drilling lasts from 7.5 to 11. The last place
// equals the first, so the round closes without a jump.
constexpr Stop ROUND[] = {{0, {0, -30}, "down"},
                          {2, {0, GALLERY_Y}, "left"},
                          {7.5, {SEAM_X, GALLERY_Y}, "drill_left"},
                          {11, {SEAM_X, GALLERY_Y}, "right"},
                          {17.5, {0, GALLERY_Y}, "up"},
                          {20, {0, -30}, "default"},
                          {23, {0, -30}, "default"}};
constexpr double LOADED_FROM_SECOND = 11, LOADED_UNTIL_SECOND = 20, ROUND_SECONDS = 23;
} // namespace

void Dusk::onBuilt() {
    clouds = descendant<Sprite>("Clouds");
    miner = descendant<Node2D>("Miner");
    flock = descendant<Node2D>("Flock");
    body = miner->child<AnimatedSprite>("Body");
    for (auto& piece : descendant("Load")->children()) load.push_back(piece->as2D());
    for (auto& rope : descendant("Ropes")->children()) ropes.push_back(as<Line>(rope.get()));
}

void Dusk::frame(double dt) {
    time += dt;
    clouds->scroll += Vec2(3 * dt, 0);
    // Goes before showLoad(), which ties the ropes to the miner's new position.
    showMiner();
    showLoad();
    showFlock();
}

Dusk::Moment Dusk::at(double time) {
    // Below 23 there is a later stop, and at 0 `next` is the second one, so `last` exists too. At
    // 4.75 the share is 0.5, which gives {-126, 86} and "left".
    time = std::clamp(time, 0.0, ROUND_SECONDS - 0.001);
    auto next = std::ranges::find_if(ROUND, [=](auto& stop) { return stop.time > time; });
    auto last = next - 1;
    double share = (time - last->time) / (next->time - last->time);
    share = share * share * (3 - 2 * share); // smooth start and stop
    return {last->place + (next->place - last->place) * share, last->look};
}

void Dusk::showMiner() {
    auto [place, look] = at(std::fmod(time, ROUND_SECONDS));
    miner->setPosition(place + Vec2(0, std::sin(time * 2.4) * 1.5));
    body->play(look);
    if (!body->isPlaying()) body->restart(look); // repeats the blow of the drill
}

// Pieces of ore follow the miner on ropes, each a little later than the one before.
void Dusk::showLoad() {
    double round = std::fmod(time, ROUND_SECONDS);
    for (size_t i = 0; i < load.size(); ++i) {
        double late = 0.28 + 0.2 * double(i);
        // Each piece stays until it has reached the top as well: the second one, 0.48 late, until
        // 20.48.
        bool tows = round > LOADED_FROM_SECOND && round < LOADED_UNTIL_SECOND + late;
        load[i]->setVisible(tows);
        ropes[i]->setVisible(tows);
        if (!tows) continue;
        Vec2 place = at(std::max(round - late, LOADED_FROM_SECOND)).place +
                     Vec2(0, 5 + std::sin(time * 3 + double(i) * 2) * 2);
        load[i]->setPosition(place);
        load[i]->setRotation(std::sin(time * 1.3 + double(i)) * 0.4);
        ropes[i]->points = {miner->position(), place};
    }
}

void Dusk::showFlock() {
    constexpr double WIDTH = 620, SPEED = 9;
    // Starts at x = 20, flies left to -350 and begins again at 270; a whole pass takes about 69
    // seconds.
    flock->setPosition(
        {WIDTH / 2 - std::fmod(time * SPEED + 250, WIDTH) - 40, -118 + std::sin(time * 0.4) * 5});
}
