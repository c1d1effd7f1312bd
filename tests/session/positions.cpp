// Objects that other machines move are shown without jerks, though their positions come in packets.
#include "game/Services.h"
#include "systems/network/Network.h"
#include "systems/network/PositionBuffer.h"
#include "tests/Game.h"

namespace {
struct Watcher : Game {
    Watcher() { makeServices(*this); }
    PositionBuffer buffer;
    // The position at a tick, with a delay of 2 ticks.
    PositionBuffer::Sample at(double tick, Vec2 shown = {}) {
        buffer.adaptiveDelayTicks = std::ceil(tick) + 2 - tick;
        Network->tickCount = int64_t(std::ceil(tick)) + 2;
        return buffer.sample(shown);
    }
    void push(std::initializer_list<int> ticks) { // each tick is 10 pixels further on
        for (int tick : ticks) {
            steps(1);
            buffer.pushPacket(tick, {tick * 10.0, 0}, {60, 0});
        }
    }
};
} // namespace

TEST_CASE("a shown position lies on or between the received ones, or runs on for a moment") {
    struct Case {
        std::initializer_list<int> ticks;
        double moment, x, speed;
        bool extrapolating;
    };
    const Case cases[] = {
        {{97, 98}, 97.3, 970, 60, false},   // between neighbouring packets: the place of the earlier one
        {{96, 99}, 97.5, 975, 60, false},   // between packets with a gap: a place in between
        {{97, 98, 99}, 95, 970, 60, false}, // earlier than the oldest packet
        {{94, 95}, 98, 951.896, 60, true},
        {{94, 95}, 145, 952.893, 60, true}, // long after the last packet: stands, but keeps its speed
    };
    for (auto& [ticks, moment, x, speed, extrapolating] : cases) {
        Watcher game;
        game.push(ticks);
        auto sample = game.at(moment, {x, 0});
        CAPTURE(moment);
        CHECK(sample.position.x == doctest::Approx(x).epsilon(1e-6));
        CHECK(sample.velocity.x == doctest::Approx(speed).epsilon(1e-3));
        CHECK(sample.extrapolating == extrapolating);
    }

    Watcher game; // a single packet is shown only when its time has come
    CHECK(game.buffer.sample({7, 0}).position.x == 7);
    game.push({98});
    Network->tickCount = 99;
    CHECK(game.buffer.sample({7, 0}).position.x == 7);
    CHECK(game.buffer.sample({7, 0}).velocity.x == 60);
    Network->tickCount = 101;
    CHECK(game.buffer.sample({980, 0}).extrapolating);
}

TEST_CASE("a corrected position is eased in, but a very large jump is shown at once") {
    Watcher game;
    game.push({9, 10});
    auto jump = [&](double to) {
        game.buffer.pushPacket(10, {to, 0}, {});
        return game.at(10).position.x;
    };
    CHECK(jump(100) == 100); // the first position isn't a jump
    CHECK(jump(100) == 50);
    CHECK(game.buffer.correctionOffset.x == -50);
    game.buffer.updateCorrection(STEP);
    CHECK(game.buffer.correctionOffset.x == doctest::Approx(-42.32).epsilon(1e-4));
    for (int i = 0; i < 60; ++i) game.buffer.updateCorrection(STEP);
    CHECK(game.buffer.correctionOffset == Vec2());
    CHECK(jump(30) == 30);
    CHECK(jump(400) == 400);
    CHECK(game.buffer.correctionOffset == Vec2());
}

TEST_CASE("the delay of shown positions follows the jitter of the packets, until it is reset") {
    Watcher game;
    auto& buffer = game.buffer;
    auto renderDelay = [&] { return double(Network->tickCount) - buffer.getCurrentNetworkTick(); };
    game.push({10});
    CHECK(renderDelay() == 2);
    for (auto [tick, delay, render] : {std::tuple{12, 0.6, 1.0}, {14, 1.02, 1.02}, {20, 2.63, 2.63}}) {
        game.push({tick});
        CHECK(buffer.adaptiveDelayTicks == doctest::Approx(delay).epsilon(1e-3));
        CHECK(renderDelay() == doctest::Approx(render).epsilon(1e-3));
    }
    CHECK(buffer.varianceTickGap == doctest::Approx(4.8));
    buffer.reset();
    CHECK(renderDelay() == 2);
    game.steps(1);
    for (int tick : {30, 31, 32}) buffer.pushPacket(tick, {}, {});
    CHECK(buffer.adaptiveDelayTicks >= 3);
}

TEST_CASE("the newest twenty positions are kept, one for each tick") {
    Watcher game;
    for (int tick = 40; tick > 20; --tick) game.push({tick});
    // the packet of tick 41 pushes out the oldest, that of tick 30 replaces an equal tick, that of tick 5 is
    // too old
    game.push({41, 30, 5});
    game.buffer.pushPacket(42, {NAN, 0}, {});
    auto held = game.buffer.buffer();
    REQUIRE(held.size() == 20);
    for (size_t i = 0; i < held.size(); ++i) CHECK(held[i].tick == int64_t(22 + i));
}
