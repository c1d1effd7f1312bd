#include "benches/Bench.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"

// What the device's thread has to do in a second in which a busy night is heard.
BENCH(audio) {
    constexpr int VOICES = 60, RATE = 48000;
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    std::vector<float> hum(2 * RATE), heard(2 * RATE);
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
