/*
 * Computes the samples of recipe layers and adds them to a tape. `play`, and `make` for layers
 * that name no instrument, call `playLayer`, which scatters copies of a note, and `playOnce` plays
 * one copy: it sums the voices, filters them and then applies the loudness, in blocks of 16
 * samples. Random numbers are drawn from one `Chance` handed on by reference, so a change in the
 * order of the draws changes the sound. On a ring, a steady layer fills the whole loop, and its
 * waves are tuned so that the end meets the start.
 */
#include "art/sound/Synth.h"
#include "art/sound/Effects.h"
#include "art/sound/Harmony.h"
#include "art/sound/Measure.h"
#include "art/sound/Score.h"
#include <algorithm>
#include <span>

namespace {
constexpr double SILENT_EXPONENT = 6.9; // e^-6.9 is about 0.001, which can't be heard
constexpr int CONTROL_SAMPLES = 16;     // samples between changes of pitch, loudness and filters

// Makes the raw wave of one voice. Its state goes on from one `fill` to the next, so blocks must
// be filled in order and without gaps.
class Oscillator {
public:
    Oscillator(const Layer& layer, double hertz, double ratio, double phase, Chance& chance)
        : layer(layer), ratio(ratio), phase(phase), noise(chance.next()), again(noise) {
        // Only struck sounds need partials. They take their pitch from `hertz` here and keep it,
        // as `fill` ignores `step` for them.
        if (layer.wave != Wave::STRUCK) return;
        for (double ratio : layer.ratios) {
            // `turn` is the angle by which a partial advances in one sample. With `fade` 0.5, a
            // partial at ratio 4 has size 0.5: half as loud, and gone in half the time.
            double turn = 2 * M_PI * hertz * ratio / SAMPLES_PER_SECOND, size = std::pow(ratio, -layer.fade);
            // Half a turn a sample is the highest tone that samples can hold. This limit, 0.9 of
            // it, lies at 21600 Hz.
            if (turn > 0.9 * M_PI) continue;
            double loss =
                std::exp(-SILENT_EXPONENT / (SAMPLES_PER_SECOND * layer.decay * std::min(1.0, size)));
            double force = size * (0.85 + 0.3 * chance.unit());
            // Starting at x = 0 lets the partial begin in silence, without a click. The loss is
            // part of the turn, so each step both rotates and shrinks it.
            partials.push_back({0, force, std::cos(turn) * loss, std::sin(turn) * loss});
        }
    }

    // Starts the noise anew, so that a loop repeats the same noise.
    void rewind() { noise = again; }

    // `step` is the share of a wave that passes in one sample, and `bend` the depth of the
    // modulation in radians. Only the sine uses `bend`.
    void fill(std::span<double> out, double step, double bend) {
        auto each = [&](auto next) {
            for (double& sample : out) {
                phase = wrap(phase + step);
                sample = next();
            }
        };
        switch (layer.wave) {
        case Wave::SINE:
            if (bend == 0) return each([&] { return sine(phase); });
            return each([&] {
                modulator = wrap(modulator + step * ratio);
                // Dividing by 2 pi makes radians into turns. `fraction` is needed here, as a
                // strong bend may move the phase by several turns or below 0.
                return sine(fraction(phase + bend * sine(modulator) / (2 * M_PI)));
            });
        case Wave::TRIANGLE: return each([&] { return 4 * std::abs(phase - 0.5) - 1; });
        case Wave::SAW: return each([&] { return 2 * phase - 1 - corner(phase, step); });
        case Wave::SQUARE:
            return each([&] {
                // A square jumps twice in a wave, up at 0 and down at 0.5. `half` is the phase
                // counted from the second jump, so that `corner` can round that one too.
                double half = phase < 0.5 ? phase + 0.5 : phase - 0.5;
                return (phase < 0.5 ? 0.8 : -0.8) + 0.8 * (corner(phase, step) - corner(half, step));
            });
        case Wave::NOISE: return each([&] { return noise.both(); });
        case Wave::PINK:
            return each([&] {
                double white = noise.both();
                // Three smoothed copies of the white noise, from slow to fast, add up to a
                // spectrum that falls gently towards the high tones.
                a = 0.99765 * a + white * 0.0990460;
                b = 0.96300 * b + white * 0.2965164;
                c = 0.57000 * c + white * 1.0526913;
                return (a + b + c + white * 0.1848) * 0.3;
            });
        // A running sum of noise. The factor 0.998 lets old values fade, or the sum would wander
        // ever further from zero.
        case Wave::BROWN: return each([&] { return (a = a * 0.998 + noise.both() * 0.06) * 1.5; });
        case Wave::STRUCK:
            std::ranges::fill(out, 0);
            // x and y squared add up to the square of the partial's force, so this drops those
            // below about 0.00003 and saves their work.
            std::erase_if(partials, [](const Partial& p) { return p.x * p.x + p.y * p.y < 1e-9; });
            for (Partial& p : partials)
                for (double& sample : out) {
                    // The new x must wait in a variable, because the next line still needs the old
                    // one.
                    double x = p.x * p.turnX - p.y * p.turnY;
                    p.y = p.x * p.turnY + p.y * p.turnX;
                    sample += p.x = x;
                }
        }
    }

private:
    // One subtraction is enough only while a step is shorter than a whole wave.
    static double wrap(double phase) { return phase >= 1 ? phase - 1 : phase; } // much faster than `fraction`
    // Rounds off the jump of a wave, which would otherwise add false tones.
    static double corner(double phase, double step) {
        // Runs from -1 at the jump to 0 one sample later; the next line rises from 0 to 1 in the
        // sample before it. A saw at phase 0 thus gives -1 + 1 = 0, the middle of its jump.
        if (phase < step) return phase /= step, phase + phase - phase * phase - 1;
        if (phase > 1 - step) return phase = (phase - 1) / step, phase * phase + phase + phase + 1;
        return 0;
    }
    struct Partial {
        double x, y, turnX, turnY;
    };
    const Layer& layer;
    double ratio, phase, modulator = 0, a = 0, b = 0, c = 0;
    Chance noise, again;
    std::vector<Partial> partials;
};

// The loudness of a note over time. `let` is when the key is released.
struct Shape {
    const Layer& layer;
    double let, end;

    Shape(const Layer& layer, double held) : layer(layer) {
        bool rings = layer.sustain <= 0 || layer.wave == Wave::STRUCK;
        // A sound that rings is never released, hence the huge time. Others are held at least
        // through attack and hold: with `held` 0.05 and `attack` 0.1, the release starts at 0.1.
        let = rings ? 1e9 : std::max({held, layer.hold, layer.attack});
        end = rings ? layer.attack + layer.hold + layer.decay : let + layer.release;
    }
    double at(double t) const {
        double size = 1;
        // An S-shaped rise, flat at both ends. Without an attack the branch is never taken, so
        // nothing is divided by zero.
        if (t < layer.attack) size = t / layer.attack, size *= size * (3 - 2 * size);
        double fallen = t - layer.attack - layer.hold;
        // Falls towards `sustain`, not to zero. Struck waves are left out, as their partials
        // already lose force by themselves.
        if (fallen > 0 && layer.wave != Wave::STRUCK)
            size *= layer.sustain + (1 - layer.sustain) * std::exp(-SILENT_EXPONENT * fallen / layer.decay);
        if (t > let) size *= std::exp(-SILENT_EXPONENT * (t - let) / layer.release);
        // The last hundredth of a second goes straight down to zero, as the exponential curves
        // never quite reach it and the cut would click.
        return size * std::clamp((end - t) / 0.01, 0.0, 1.0);
    }
};

// The pitch and the modulation of a note over time.
struct Course {
    const Layer& layer;
    const Note& note;
    double seconds, turn; // `turn`: length of the loop that the sound fills; 0 for other sounds
    double played = noteToHertz(note.pitch), tune = std::exp2(note.shift / 12);
    double vibrato = std::exp2(layer.vibratoCents / 1200) - 1;
    // In a loop the vibrato must swing a whole number of times, at least once. At 5 a second and a
    // loop of 2.5 seconds, 12.5 swings become 13, which gives a rate of 5.2.
    double vibratoRate = turn > 0 ? std::max(1.0, std::round(layer.vibratoRate* turn)) / turn
                                  : layer.vibratoRate;

    double hertz(double t) const {
        double hertz = (layer.pitch ? layer.pitch->at(t, seconds, played) : played) * tune;
        if (vibrato <= 0) return hertz;
        // The vibrato grows over a third of a second after its delay. A loop has it at full depth
        // throughout, since a slow start would be heard at each repeat.
        double depth = turn > 0 ? 1 : std::clamp((t - layer.vibratoDelay) * 3, 0.0, 1.0);
        return hertz * (1 + vibrato * depth * sine(fraction(vibratoRate * t)));
    }
    double bend(double t) const {
        // Softer notes are modulated less, which leaves them with fewer overtones.
        double amount = layer.fmAmount.at(t, seconds) * note.force;
        return layer.fmDecay > 0 ? amount * std::exp(-SILENT_EXPONENT * t / layer.fmDecay) : amount;
    }
    double cutoff(const Curve& curve, double t) const { return curve.at(t, seconds, played) * tune; }
};

// Filters remember earlier samples, so each side of the stereo sound needs its own set. `set` must
// come before the first `step`.
struct Filters {
    Filter high, low, band;
    void set(const Layer& layer, const Course& course, double t) {
        if (layer.high) high.set(course.cutoff(*layer.high, t), layer.q);
        // Soft notes are also duller: at force 0.5 the cutoff lies at 0.65 of what the curve says.
        if (layer.low) low.set(course.cutoff(*layer.low, t) * (0.3 + 0.7 * course.note.force), layer.q);
        if (layer.band) band.set(course.cutoff(*layer.band, t), layer.q);
    }
    float step(const Layer& layer, float in) {
        if (layer.band) in = band.band(in);
        if (layer.high) in = high.high(in);
        if (layer.low) in = low.low(in);
        return saturate(in, layer.drive);
    }
};

struct Voice {
    Oscillator oscillator;
    double detune, left, right;
};

std::vector<Voice> tuneVoices(const Layer& layer, const Course& course, Chance& chance) {
    // A sound that fills a loop has a whole number of waves, so that its end fits its start.
    double cycles = 0;
    // Adds up the waves in one loop with the same blocks as `playOnce`, the last one cut short.
    // Other steps would give another sum, and the ends would no longer fit.
    for (double t = 0; t < course.turn; t += double(CONTROL_SAMPLES) / SAMPLES_PER_SECOND)
        cycles += course.hertz(t) * std::min(course.turn - t, double(CONTROL_SAMPLES) / SAMPLES_PER_SECOND);
    // Gives the factor that makes a number of turns whole. 880.6 waves become 881, a factor of
    // about 1.0005. Outside loops it is 1.
    auto whole = [&](double turns) { return course.turn > 0 ? std::max(1.0, std::round(turns)) / turns : 1; };

    std::vector<Voice> voices;
    // The scale keeps the power the same for any number of voices. A single voice in the middle
    // gets 1 on both sides, as cos(pi / 4) times the root of 2 is 1.
    const double pan = std::clamp(layer.pan + course.note.pan, -1.0, 1.0),
                 scale = std::sqrt(2.0 / layer.voices);
    for (int i = 0; i < layer.voices; ++i) {
        // Spreads the voices evenly from -1 to 1, both in place and in pitch: three voices get -1,
        // 0 and 1. A single voice stays in the middle.
        double side = layer.voices > 1 ? 2.0 * i / (layer.voices - 1) - 1 : 0;
        double place = (std::clamp(pan + side * layer.width, -1.0, 1.0) + 1) * M_PI / 4;
        double detune = std::exp2(side * layer.cents / 1200);
        detune *= whole(cycles * detune);
        // The modulator needs whole turns as well. This must follow the correction of `detune`, on
        // which its speed depends.
        double ratio = layer.fmRatio * whole(cycles * detune * layer.fmRatio);
        // Several voices start at random phases, as they would otherwise all begin with the same
        // peak.
        voices.push_back(
            {Oscillator(layer, course.hertz(0) * detune, ratio, layer.voices > 1 ? chance.unit() : 0, chance),
             detune, std::cos(place) * scale, std::sin(place) * scale});
    }
    return voices;
}

void playOnce(const Layer& layer, const Note& note, double gain, Tape& tape, double at, Chance& chance) {
    const bool steady = layer.steady && tape.ring;
    const Shape shape(layer, note.length);
    // A steady sound lasts as long as the ring, whatever the note's length. It also ignores `at`
    // and the shape, as it has neither start nor end.
    const size_t turn = steady ? tape.size() : size_t(shape.end * SAMPLES_PER_SECOND);
    const double seconds = double(turn) / SAMPLES_PER_SECOND;
    const Course course{layer, note, seconds, steady ? seconds : 0};
    auto voices = tuneVoices(layer, course, chance);
    Filters filters[2];
    gain *= std::pow(note.force, 1.3);

    auto loudness = [&](double t) {
        return gain * fromDecibel(layer.level.at(t, seconds)) * (steady ? 1 : shape.at(t));
    };

    // A sound that fills a loop is computed twice, as its filters have settled only by the second time.
    for (int round = steady ? 0 : 1; round < 2; ++round) {
        double loud = loudness(0);
        for (Voice& voice : voices) voice.oscillator.rewind();
        for (size_t start = 0; start < turn; start += CONTROL_SAMPLES) {
            const double t = double(start) / SAMPLES_PER_SECOND, hertz = course.hertz(t),
                         bend = course.bend(t);
            // The loudness moves in a straight line to its value at the next block, since a jump
            // every 16 samples would be heard as a buzz.
            const double rise =
                (loudness(t + double(CONTROL_SAMPLES) / SAMPLES_PER_SECOND) - loud) / CONTROL_SAMPLES;
            const size_t count = std::min<size_t>(CONTROL_SAMPLES, turn - start);
            // The sides start at zero because voices are added to them. `own` needs no start
            // value, as `fill` overwrites it.
            double left[CONTROL_SAMPLES] = {}, right[CONTROL_SAMPLES] = {}, own[CONTROL_SAMPLES];
            for (Voice& voice : voices) {
                voice.oscillator.fill({own, count}, hertz * voice.detune / SAMPLES_PER_SECOND, bend);
                for (size_t i = 0; i < count; ++i)
                    left[i] += own[i] * voice.left, right[i] += own[i] * voice.right;
            }
            filters[0].set(layer, course, t), filters[1].set(layer, course, t);
            for (size_t i = 0; i < count; ++i) {
                loud += rise;
                left[i] = filters[0].step(layer, left[i]) * loud;
                right[i] = filters[1].step(layer, right[i]) * loud;
            }
            // The first round of a steady sound is thrown away. It only leaves filters and phases
            // as they are at the loop's end.
            if (round == 1)
                tape.add((steady ? 0 : size_t(at * SAMPLES_PER_SECOND)) + start, left, right, count);
        }
    }
}

void playLayer(const Layer& layer, const Note& note, double gain, Tape& tape, double at, Chance& chance) {
    const auto& scatter = layer.scatter;
    // On a ring, a scatter without a time of its own is spread over the whole loop.
    double over = scatter.over > 0 || !tape.ring ? scatter.over : double(tape.size()) / SAMPLES_PER_SECOND;
    for (int i = 0; i < scatter.count; ++i) {
        Note one = note;
        // With `early` above 1 the copies crowd towards the start: a draw of 0.5 with `early` 2
        // lands at a quarter of the time.
        double later = scatter.count > 1 ? over * std::pow(chance.unit(), scatter.early) : 0;
        one.shift += scatter.pitch * chance.both();
        playOnce(layer, one, gain * fromDecibel(-scatter.level * chance.unit()), tape,
                 at + layer.start + later, chance);
    }
}
} // namespace

Instruments readInstruments(const YAML::Node& node) {
    Instruments instruments;
    for (const auto& entry : node) {
        Recipe instrument = Recipe::read(entry.second);
        Tape sample;
        Chance chance(1);
        // Every instrument is measured with a note of one second and the same seed, so its gain
        // doesn't depend on the others in the file.
        play(instrument, {.pitch = instrument.note, .length = 1}, sample, 0, chance);
        instrument.gain = fromDecibel(instrument.loudness - loudnessOf(sample));
        instruments[entry.first.as<std::string>()] = instrument;
    }
    return instruments;
}

void play(const Recipe& instrument, const Note& note, Tape& tape, double at, Chance& chance) {
    for (const Layer& layer : instrument.layers) playLayer(layer, note, instrument.gain, tape, at, chance);
}

Tape make(const Recipe& recipe, const Instruments& instruments, int take) {
    // Each take has its own seed, so takes differ in their random details and yet come out the
    // same in every build.
    Chance chance(take + 1);
    Tape tape = recipe.loop ? Tape(size_t(std::lround(recipe.length * SAMPLES_PER_SECOND)), true) : Tape();
    // Takes are spread evenly around the written pitch, as random pitches might be too similar.
    double shift = recipe.takes > 1 ? recipe.vary * (2.0 * take / (recipe.takes - 1) - 1) : 0;
    for (const Layer& layer : recipe.layers) {
        // A layer without an instrument plays one note at the recipe's own pitch. Its length is 0,
        // so `hold` and `attack` decide how long it sustains.
        if (layer.instrument.empty())
            playLayer(layer, {.pitch = recipe.note, .shift = shift}, 1, tape, 0, chance);
        else
            playPhrase(layer, instruments, shift, tape, chance);
    }
    if (recipe.high > 0) cutBelow(tape, recipe.high);
    if (recipe.low > 0) cutAbove(tape, recipe.low);
    if (recipe.drive > 0) {
        level(tape, -14); // equal for all sounds, so that `drive` means the same in every recipe
        for (auto* side : {&tape.left, &tape.right})
            for (float& sample : *side) sample = saturate(sample, recipe.drive);
    }
    // The echo comes before the room, so that the echoes reverberate too.
    if (recipe.echo) through(tape, Echo(*recipe.echo), recipe.echo->time * 8);
    if (recipe.room) through(tape, Room(*recipe.room), recipe.room->decay);
    cutBelow(tape, 25); // loudspeakers can't play these tones, but they would count as loudness
    if (!recipe.stereo)
        for (size_t i = 0; i < tape.size(); ++i)
            tape.left[i] = tape.right[i] = (tape.left[i] + tape.right[i]) / 2;
    // Only after echo and room, which may change where the sound ends. A loop must keep its exact
    // length to fit its own start.
    if (!recipe.loop) trim(tape, recipe.length);
    // Must stay last, as each step above may change the loudness.
    level(tape, recipe.loudness);
    return tape;
}
