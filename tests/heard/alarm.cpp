// The alarm must be heard over a battle. The mixed sound is measured.
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/driller/Driller.h"
#include "content/monster/tick/Tick.h"
#include "content/tarrow/Tarrow.h"
#include "engine/audio/Mixer.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "tests/monsters/Battle.h"
#include <cmath>

namespace {
// These tests judge the alarm by the mixed sound itself, since both the game and the mixer run in
// step and the samples are measured. Each test silences the music, lets a second of sound pass,
// and takes the level of the alarm before it compares that with something else. All sound goes
// through the one shared mixer, so what is left over from an earlier moment has to be rendered
// away before a new measurement counts.
constexpr size_t SAMPLES_PER_SECOND = 48000;
// The loudest fifth of a second, in decibels.
double loudest(Game& game, double time) {
    // The loudest mean square so far. Its logarithm is taken once at the end, where the tiny
    // addend keeps pure silence at -120 decibels instead of minus infinity.
    double most = 0;
    // Two channels for 0.2 seconds make 19200 samples. Each of the twelve steps below fills 1600
    // of them, which is 800 per channel or a sixtieth of a second.
    std::vector<float> heard(2 * SAMPLES_PER_SECOND / 5);
    for (; time > 0; time -= 0.2) {
        for (size_t frame = 0; frame < 12; ++frame) {
            game.steps(1);
            mixer().render(std::span(heard).subspan(frame * heard.size() / 12, heard.size() / 12));
        }
        double sum = 0;
        for (float sample : heard) sum += sample * sample;
        most = std::max(most, sum / double(heard.size()));
    }
    return 10 * std::log10(most + 1e-12);
}
} // namespace

TEST_CASE("the alarm can be heard over three drillers at the hull and a swarm of ticks") {
    Bare battle;
    mixer().bus("Music").volume = SILENCE;
    loudest(battle, 1);
    Audio->sound("alarm");
    // The alarm is measured before a monster is spawned, so this level holds the alarm without
    // their noise.
    double alarm = loudest(battle, 1.6);
    for (auto side : {"left", "right", "left"}) battle.spawn("driller", side);
    auto first = as<Driller>(battle.living().front());
    waitFor(battle, [&] { return shows(first, "attack"); });
    // ten cells down, where the alarm calls players who can't see the wave
    Tarrows->first()->setPosition({0, 250});
    for (int tick = 0; tick < 8; ++tick) battle.spawn("tick", tick % 2 ? "left" : "right");
    loudest(battle, 0.6); // skips the sound that was mixed before
    // Six decibels more mean about four times the power of the loudest fifth of a second in the
    // fight.
    CHECK(alarm > loudest(battle, 15) + 6);
}

TEST_CASE("an alarm for four players at one screen is as loud as for one") {
    Bare battle;
    mixer().bus("Music").volume = SILENCE;
    loudest(battle, 1);
    double levels[2];
    for (int players : {1, 4}) {
        for (int i = 0; i < players; ++i) Audio->sound("alarm");
        // The comparison serves as the index: one player fills place 0, four players fill place 1.
        levels[players > 1] = loudest(battle, 1.6);
    }
    // Four equal sounds in step would add up to sixteen times the power, about 12 decibels, so a
    // difference below 1 shows that repeated calls don't pile up.
    CHECK(std::abs(levels[1] - levels[0]) < 1);
}

TEST_CASE("the alarm can be heard over eight ticks that burst at the Kolv at once") {
    Bare battle;
    mixer().bus("Music").volume = SILENCE;
    loudest(battle, 1);
    Audio->sound("alarm");
    double alarm = loudest(battle, 1.6);
    // All eight ticks share this one start, so that they reach the hull together and their bursts
    // fall on the same moment.
    Bytes start = Tick::getSpawnData("left", "team1", 8);
    for (int tick = 0; tick < 8; ++tick)
        battle.monsters->monsterSynchronizer->networkSpawn(MonsterKind::named("tick")->type, start, "team1",
                                                           true);
    REQUIRE(battle.living().size() == 8);
    waitFor(battle, [&] { return shows(battle.living().front(), "jump"); });
    loudest(battle, 0.2); // skips the sound that was mixed before
    CHECK(alarm > loudest(battle, 6) + 2);
}
