// Listens to the mixed sound: its level and pitch, and that nothing clicks.
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "tests/Game.h"
#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace {
constexpr int SAMPLES_PER_SECOND = 48000;
using Samples = std::vector<float>; // left and right in turn

// Both sides get the same wave, as i / 2 is the number of the moment: entries 6 and 7 both belong
// to moment 3.
Samples tone(double hertz, double seconds, double level = 0.5) {
    Samples made(size_t(seconds * SAMPLES_PER_SECOND) * 2);
    for (size_t i = 0; i < made.size(); ++i)
        made[i] = float(level * std::sin(TAU * hertz * double(i / 2) / SAMPLES_PER_SECOND));
    return made;
}
// Takes the mean square, doubled because that of a full sine is 0.5. A sine of height 0.5 gives 10
// * log10(0.25) = -6.02. The tiny summand makes silence -120 instead of minus infinity. The span
// must not be empty.
double loudness(std::span<const float> from) { // decibels; a sine of height 1 has 0
    double sum = 0;
    for (float x : from) sum += x * x;
    return 10 * std::log10(2 * sum / double(from.size()) + 1e-12);
}
// Looks at the left side only. Half a second of 400 hertz has 48000 entries and about 200 rises:
// 200 * 48000 * 2 / 48000 = 400.
double pitch(std::span<const float> from) { // counts where the wave rises through zero
    int ups = 0;
    for (size_t i = 2; i < from.size(); i += 2) ups += from[i - 2] < 0 && from[i] >= 0;
    return ups * double(SAMPLES_PER_SECOND) * 2 / double(from.size());
}
// The sharpest bend between three samples in a row, which is high at a click.
double roughness(std::span<const float> from) {
    double most = 0;
    // Also just the left side, so neighbours are two entries apart. A straight line gives 0, and a
    // sudden jump gives about its own height.
    for (size_t i = 4; i < from.size(); i += 2)
        most = std::max(most, double(std::abs(from[i] - 2 * from[i - 2] + from[i - 4])));
    return most;
}

struct Studio : Game {
    SoundPlayer* player(const std::string& name, const Samples& samples, bool loop = true) {
        mixer().add(name, samples, loop);
        auto made = root()->add(make<SoundPlayer>());
        made->setStream(name);
        return made;
    }
    // Plays the part of the sound device. Each frame renders 48000 / 60 = 800 moments, or 1600
    // entries. eachFrame runs after the step but before the rendering, so what it changes is heard
    // in the same frame.
    Samples listen(double time, std::function<void(int)> eachFrame = [](int) {}) {
        Samples all;
        for (int i = 0; i < int(time * 60 + 0.5); ++i) {
            steps(1);
            eachFrame(i);
            all.resize(all.size() + 2 * SAMPLES_PER_SECOND / 60);
            mixer().render(std::span(all).last(2 * SAMPLES_PER_SECOND / 60));
        }
        return all;
    }
};
} // namespace

TEST_CASE("volumes add up along the buses, pitch is true, filters cut") {
    Studio studio;
    auto player = studio.player("tone", tone(400, 1));
    player->setBus("World");
    player->play();
    CHECK(loudness(studio.listen(0.5)) == doctest::Approx(-6.02).epsilon(0.01));
    player->setVolume(-6);
    mixer().bus("World").volume = -4;
    mixer().effect("Sounds", 0).volume = -2;
    // The first tenth of a second after a change is thrown away, so that only the settled sound is
    // measured.
    studio.listen(0.1);
    auto heard = studio.listen(0.5);
    // The volumes add up in decibels: -6.02 for the tone itself, then -6, -4 and -2, which makes
    // -18.02.
    CHECK(loudness(heard) == doctest::Approx(-18.02).epsilon(0.01));
    CHECK(pitch(heard) == doctest::Approx(400).epsilon(0.01));
    player->setPitch(1.5);
    studio.listen(0.1);
    CHECK(pitch(studio.listen(0.5)) == doctest::Approx(600).epsilon(0.01));

    mixer().effect("World", 1).on = true;
    mixer().effect("World", 1).cutoff = 60; // 3.3 octaves below the tone, at 12 decibels an octave
    studio.listen(0.2);
    // The raised pitch puts the tone at 600 hertz, and log2(600 / 60) = 3.3 octaves at 12 decibels
    // are about 40.
    CHECK(loudness(studio.listen(0.5)) == doctest::Approx(-18 - 40).epsilon(0.02));
    mixer().bus("Sounds").volume = SILENCE;
    studio.listen(0.1);
    CHECK(loudness(studio.listen(0.2)) < -90);
}

TEST_CASE("echoes come after the set delay, each softer than the last, and none once they are switched off") {
    Studio studio;
    auto& echo = mixer().effect("Sounds", 1);
    auto heard = [&](bool on) {
        echo = {.kind = Effect::Kind::Delay, .on = on, .volume = -6, .time = 0.2, .feedback = 0.5};
        // Lets whatever is left of an earlier run die away before the tone starts.
        studio.listen(2);
        auto player = studio.player("tone", tone(400, 0.1), false);
        player->setBus("Tarrow");
        player->play();
        return studio.listen(0.6);
    };
    auto at = [](const Samples& all, double time) {
        // The length counts entries of both sides, so the window lasts 0.05 seconds. At 0.025 it
        // lies within the tone, at 0.125 in the gap, and at 0.225 and 0.425 within the first two
        // echoes.
        return loudness(
            std::span(all).subspan(2 * size_t(time * SAMPLES_PER_SECOND), SAMPLES_PER_SECOND / 10));
    };
    auto echoes = heard(true), none = heard(false);
    CHECK(at(echoes, 0.025) == doctest::Approx(-6).epsilon(0.02));
    CHECK(at(echoes, 0.125) < -90);
    // The first echo is softer by the effect's volume, -6 - 6 = -12. The second has also gone
    // through the feedback of 0.5, which takes off another 6.
    CHECK(at(echoes, 0.225) == doctest::Approx(-12).epsilon(0.02));
    CHECK(at(echoes, 0.425) == doctest::Approx(-18).epsilon(0.02));
    CHECK(at(none, 0.225) < -60);
}

TEST_CASE("nothing clicks: a loop's seam, a volume that jumps each frame, a stop, sixty sounds at once") {
    Studio studio;
    auto samples = tone(200, 0.5, 0.5);        // a whole number of waves
    double smooth = roughness(samples) + 1e-4; // allows for rounding, as samples are kept in 16 bits
    auto player = studio.player("tone", samples);
    player->play();
    studio.listen(0.1);
    CHECK(roughness(studio.listen(2)) < smooth * 1.1);
    auto heard = studio.listen(1, [&](int frame) {
        // Jumps by 12 decibels from frame to frame until the stop at frame 50, which leaves ten
        // frames for the sound to fade out.
        player->setVolume(frame % 2 ? 0 : -12);
        if (frame == 50) player->stop();
    });
    CHECK(roughness(heard) < smooth * 8); // a jump would be 50 times as rough
    CHECK(loudness(std::span(heard).last(2000)) < -90);

    for (int i = 0; i < 60; ++i) studio.player("tone", samples)->play();
    heard = studio.listen(1);
    // Sixty waves of height 0.5 in step would add up to 30, so the mixer has to hold the sum down.
    // The pitch shows that the tone survives this.
    CHECK(*std::ranges::max_element(heard) < 0.98f);
    CHECK(pitch(heard) == doctest::Approx(200).epsilon(0.01));
}

TEST_CASE("a sound is silent while its node stands still, and is heard again afterwards") {
    constexpr double FADE_SECONDS = 0.1, INAUDIBLE = -60; // INAUDIBLE: in decibels
    Studio studio;
    auto hum = studio.player("hum", tone(440, 1));
    hum->play();
    for (bool isStill : {false, true, false}) {
        hum->setStill(isStill);
        // Skips the fade, so that the measurement covers only the state after it.
        studio.listen(FADE_SECONDS);
        CHECK((loudness(studio.listen(0.5)) < INAUDIBLE) == isStill);
    }
}

TEST_CASE("music loops after its intro without a gap, and a second track joins in step") {
    Studio studio;
    // Intro and loop together are one sine without a seam. They are long enough to count as music.
    auto intro = studio.player("intro", tone(100, 15.5, 0.4), false);
    studio.player("loop", tone(100, 16, 0.4));
    // The swap happens after 15.5 seconds. The intro has then made 1550 whole waves, so the loop
    // goes on at the same point of the wave.
    intro->finished.connect(intro, [&] {
        intro->setStream("loop");
        intro->play();
    });
    intro->play();
    auto joining = studio.player("other", tone(100, 17, 0.4));
    auto heard = studio.listen(18, [&](int frame) {
        // All the tones have 100 hertz and start at zero, so the same position means the same
        // phase. The two heights of 0.4 then add up to 0.8.
        if (frame == 17 * 60) joining->play(intro->position());
    });
    double smooth = roughness(tone(100, 1)) + 1e-4;
    // Covers seconds 1 to 16, which include the seam at 15.5 but end before the second track joins
    // at 17.
    auto alone = std::span(heard).subspan(2 * SAMPLES_PER_SECOND, 2 * 15 * SAMPLES_PER_SECOND);
    CHECK(roughness(alone) < smooth * 1.1);
    // both tracks are in phase
    CHECK(loudness(std::span(heard).last(SAMPLES_PER_SECOND)) ==
          doctest::Approx(decibels(0.8)).epsilon(0.001));
}

TEST_CASE("the sound device gets the mixed sound, as loud and as high as it should be") {
    auto file = std::filesystem::temp_directory_path() / ("kolv-heard-" + std::to_string(getpid()));
    const char* usual = getenv("SDL_AUDIODRIVER");
    // SDL's disk driver writes the samples to a file instead of playing them. SDL reads these
    // variables when it opens the sound, so they must be set before Program starts.
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "2", 1); // SDL writes the sound faster than real time
    constexpr size_t BYTES_PER_SECOND = 2 * SAMPLES_PER_SECOND * sizeof(float);
    size_t silent = 0;
    {
        Program program({.files = Files::besideProgram("kolv-tests"), .window = true});
        mixer().add("tone", tone(500, 1), true);
        auto player = program.root()->add(make<SoundPlayer>());
        player->setStream("tone");
        player->setVolume(-6);
        player->play();
        program.frame(STEP);
        silent = std::filesystem::file_size(file); // the device writes silence before the first frame
        // Waits for two seconds of sound after the silence, but at most 500 * 10 milliseconds, or
        // five seconds.
        for (int tries = 0; tries < 500 && std::filesystem::file_size(file) < silent + 2 * BYTES_PER_SECOND;
             ++tries)
            SDL_Delay(10);
    }
    if (usual)
        setenv("SDL_AUDIODRIVER", usual, 1);
    else
        unsetenv("SDL_AUDIODRIVER");
    std::ifstream in(file, std::ios::binary);
    // Skips the silence and the first second of sound. A moment is two floats of 4 bytes, so
    // rounding down to a multiple of 8 keeps the reading from starting in the middle of one.
    in.seekg(std::streamoff((silent + BYTES_PER_SECOND) / 8 * 8));
    Samples second(2 * SAMPLES_PER_SECOND);
    // If the file is too short, the rest of the samples stay 0 and the loudness check fails.
    in.read(reinterpret_cast<char*>(second.data()), std::streamsize(BYTES_PER_SECOND));
    std::filesystem::remove(file);
    CHECK(loudness(second) == doctest::Approx(-12.04).epsilon(0.01));
    CHECK(pitch(second) == doctest::Approx(500).epsilon(0.01));
}

TEST_CASE("a generated sound is as long as its table says, and plays to its end") {
    Studio studio;
    auto player = studio.root()->add(make<SoundPlayer>());
    player->setStream("gui_select");
    player->play();
    double length = player->length();
    CHECK(length > 0.1);
    auto heard = studio.listen(length + 0.2);
    CHECK(!player->isPlaying());
    // Each moment has two entries, so this many entries cover the first half of the sound.
    CHECK(loudness(std::span(heard).first(size_t(length * SAMPLES_PER_SECOND))) > -40);
    CHECK(loudness(std::span(heard).last(SAMPLES_PER_SECOND / 10)) < -100);
}
