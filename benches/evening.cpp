// The heaviest evening: four players on the host's screen and four on a guest's, a late wave, every place
// for a gadget taken, and a mine that is half dug.
#include "benches/Bench.h"
#include "benches/Party.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "engine/render/Renderer.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Offers.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "tests/play/robot/Robot.h"
#include "tool/departure/Departure.h"
#include <ctime>
#include <deque>

namespace {
double processorTime() { // milliseconds of this thread, so that other programs don't count
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
// The slowest of the fastest quarter of steps, as other programs slow some steps down.
double quickest(std::vector<double> values) {
    std::ranges::nth_element(values, values.begin() + long(values.size() / 4));
    return values[values.size() / 4];
}

struct Evening : Party {
    static constexpr int VIEWS = 4, STEPS_PER_THOUGHT = 12;
    std::deque<Robot> robots; // one for each player
    int mostDrawCalls = 0;    // the most in one picture

    Evening() : Party(1, true) {
        for (size_t machine : {0, 1}) {
            programs[machine]->enter();
            for (int device = 0; device < VIEWS; ++device) Lobby->simpleAdd(device);
            steps(30);
        }
        programs[0]->enter();
        setOff(false, "kolv1", "regular-medium");
        stepsUntil(LEVEL_STAGE_SYNC, 1);
        for (int player = 0; player < 2 * VIEWS; ++player)
            robots.emplace_back(Robot::Plan::Dig, player % VIEWS, "player" + std::to_string(player + 1));
        play(5);
        takeGadgets();
        digHalf();
        play(30);
    }
    void play(double seconds) {
        for (int step = 0; step < seconds / STEP; ++step) {
            if (step % STEPS_PER_THOUGHT == 0) think();
            programs[0]->room<Renderer>().onlyOnce = true;
            steps(1);
        }
        programs[0]->enter();
    }
    void think() {
        for (size_t player = 0; player < robots.size(); ++player) {
            programs[player / VIEWS]->enter();
            robots[player].play();
        }
        programs[0]->enter();
    }
    void takeGadgets() {
        for (size_t player = 1; player <= robots.size(); ++player)
            for (Offers left; !(left = generateGadgets("team1", "player" + std::to_string(player))).empty();)
                GameWorld->serverAddUpgrade(left[0]->id, "team1"), play(0.5);
    }
    void digHalf() { // digs every second row, again and again, as cells have no tiles before they are visible
        for (int round = 0; round < 60; ++round) {
            for (Vec2i cell : Level->map->getTileData().getMineableTileCoords())
                if (Tile* tile = cell.y % 2 || cell.x == 0 ? Level->map->getTile(cell) : nullptr)
                    tile->remoteHit({0, 1}, tile->health, "team1");
            play(0.1);
        }
    }
    void callWave() { // calls a wave as heavy as the sixteenth
        Data->apply("team1.monsters.cycle", 15);
        Data->apply("team1.monsters.wavepresent", false);
        Data->apply("team1.monsters.waveCooldown", 1);
        play(25);
    }
    // Milliseconds of a frame of the host: the step, and the picture without the graphics card's work.
    double share() {
        Program& host = *programs[0];
        Renderer& renderer = host.room<Renderer>();
        std::vector<double> frames;
        for (int frame = 0; frame < 10 * 60; ++frame) {
            if (frame % STEPS_PER_THOUGHT == 0) think();
            renderer.onlyOnce = false;
            renderer.usesCard = frame % 60 == 0;
            double before = processorTime();
            host.frame(STEP);
            if (renderer.usesCard)
                mostDrawCalls = std::max(mostDrawCalls, renderer.figures().drawCalls);
            else
                frames.push_back(processorTime() - before);
            programs[1]->frame(STEP);
        }
        renderer.usesCard = true;
        host.enter();
        return quickest(frames);
    }
};
} // namespace

BENCH(evening) {
    Evening evening;
    evening.callWave();
    double early = evening.share();
    atMost("eight players, four views, a late wave: the game's share of a frame", early, "ms", 0.8);
    atMost("the draw calls of a picture then", evening.mostDrawCalls, "", 160);
    atMost("memory then, with a guest's whole game", megabytes(), "MB", 2 * 450);
    for (int minute = 0; minute < 30; ++minute) {
        evening.play(60);
        Data->changeKolvHealth(1e4, "team1");
    }
    evening.callWave();
    atMost("the same after half an hour more", evening.share() / early, "times", 1.2);
}
