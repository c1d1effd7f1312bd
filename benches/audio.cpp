#include "benches/Bench.h"
#include "content/tarrow/Tarrow.h"
#include "engine/audio/Mixer.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/audio/SoundTable.h"
#include <malloc.h>
#include <thread>

namespace {
constexpr int SAMPLES_PER_SECOND = 48000;
} // namespace

// How long the sound thread takes to mix one second of a busy night.
BENCH(audio) {
    constexpr int VOICES = 60;
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    std::vector<float> hum(2 * SAMPLES_PER_SECOND), heard(2 * SAMPLES_PER_SECOND);
    for (size_t i = 0; i < hum.size(); ++i) hum[i] = float(i % 200) / 1000;
    mixer().add("hum", hum, true);
    for (int i = 0; i < VOICES; ++i) {
        auto player = program.root()->add(make<SoundPlayer>());
        player->setStream("hum");
        player->setPitch(0.9 + i * 0.005);
        player->setBus(i % 2 ? "World" : "Tarrow");
        player->play();
    }
    mixer().effect("World", 1).on = true;
    program.frame(STEP);
    atMost("mixing a second of 60 voices", milliseconds([&] { mixer().render(heard); }), "ms", 30);
}

// The cost of a mine full of machines, of which one player hears the nearest.
BENCH(sounds) {
    constexpr int SOUNDS = 300, IN_EARSHOT = 20;
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    auto listener = program.root()->add(make<Tarrow>());
    listener->setStepping(false), listener->setFraming(false);
    Tarrows->registerTarrow(listener);
    std::vector<float> hum(2 * SAMPLES_PER_SECOND);
    mixer().add("hum", hum, true);
    std::vector<Sound*> sounds;
    for (int i = 0; i < SOUNDS; ++i) {
        auto place = program.root()->add(make<Node2D>());
        place->setPosition({i < IN_EARSHOT ? i * 25.0 : 700 + i * 10.0, 0});
        sounds.push_back(place->add(make<Sound>()));
        sounds.back()->setStream("hum");
        sounds.back()->startSound();
    }
    for (int i = 0; i < 10; ++i) program.frame(STEP);
    constexpr int FRAMES = 100;
    auto frames = [&] {
        for (int i = 0; i < FRAMES; ++i) {
            ++program.frames; // a sound measures its distance only in some frames
            for (auto sound : sounds) sound->frame(STEP);
        }
    };
    atMost("a frame of 300 sounds in the world", milliseconds(frames) / FRAMES, "ms", 0.1);
    atMost("100 of them", double(allocationsOf(frames)), "allocations", 0);
    atMost("voices of those 300", double(std::ranges::count_if(sounds, &Sound::isPlaying)), "", IN_EARSHOT);
}

// The memory of the sounds that are loaded at the start, together with the title's music.
BENCH(soundmemory) {
    Program program({.files = Files::besideProgram("kolv-benches"), .window = true, .seed = 1});
    auto held = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6; };
    program.frame(STEP);
    double before = held();
    mixer();
    for (auto name : SOUND_TABLE) mixer().load(name);
    for (auto name : {"m_intro_tarrow1", "m_intro_loop_tarrow1"}) mixer().load(name);
    std::this_thread::sleep_for(std::chrono::seconds(3)); // a thread loads the sounds
    atMost("memory held by sound and music", held() - before, "MB", 64);
}

// Measures how soon after the start the alarm and the sound of the landing can be played, and how late a
// sound begins that isn't loaded yet.
BENCH(soundstart) {
    Program program({.files = Files::besideProgram("kolv-benches"), .window = true, .seed = 1});
    auto waitFor = [](std::string_view sound) {
        while (!mixer().isLoaded(sound)) std::this_thread::sleep_for(std::chrono::microseconds(100));
    };
    auto untilLoaded = [&] {
        makeServices(program);
        for (auto sound : {"alarm", "landing_fall"}) waitFor(sound);
    };
    atMost("from the start until alarm and fall are loaded", milliseconds(untilLoaded, 1), "ms", 2000);
    std::this_thread::sleep_for(std::chrono::seconds(1)); // the other sounds are loaded meanwhile
    auto player = program.root()->add(make<SoundPlayer>());
    player->setStream("mucker_loop");
    auto untilHeard = [&] {
        player->play();
        program.frame(0);
        waitFor("mucker_loop");
    };
    atMost("a long loop begins late by", milliseconds(untilHeard, 1), "ms", 100);
}
