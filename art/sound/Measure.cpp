/*
 * Judges finished tapes by figures and pictures. measure() scans the samples itself, takes the
 * loudness from filtered copies of both sides cut into short blocks, and averages spectra along
 * the tape. spectrumAt() feeds both that average and drawSpectra(), which turns each spectrum into
 * a column of pixels and hands the image to writePng(). No state outlives a call.
 */
#include "art/sound/Measure.h"
#include <algorithm>
#include <array>
#include <complex>
#include <fstream>
#include <zlib.h>

namespace {
// Keeps the last two inputs and outputs, so one object must get the samples of one side in order
// and can't serve another side as well.
struct Biquad {
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double step(double x) {
        double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        return y;
    }
};

// Weights frequencies as the ear does, which hears high tones better than low ones. The filter is that of
// broadcast meters, for 48 kHz.
std::vector<double> heardPower(const std::vector<float>& side) {
    Biquad head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
    // The factors 1, -2, 1 add up to 0, so a constant offset of the tape doesn't count as
    // loudness.
    Biquad low{1, -2, 1, -1.99004745483398, 0.99007225036621};
    std::vector<double> power(side.size());
    for (size_t i = 0; i < side.size(); ++i) {
        double heard = low.step(head.step(side[i]));
        power[i] = heard * heard;
    }
    return power;
}

using Spectrum = std::vector<std::complex<float>>;
// A Fourier transform in place. The length must be a power of two.
void transform(Spectrum& data) {
    const size_t n = data.size();
    // Moves each element to its index with the bits reversed: of 8 elements, 1 goes to 4 and 3 to
    // 6. The test i < j swaps each pair once, as a second swap would undo the first.
    for (size_t i = 1, j = 0; i < n; ++i) {
        size_t bit = n >> 1;
        for (; j & bit; bit >>= 1) j ^= bit;
        j ^= bit;
        if (i < j) std::swap(data[i], data[j]);
    }
    for (size_t length = 2; length <= n; length <<= 1) {
        auto turn = std::polar(1.0f, float(-2 * M_PI / length));
        for (size_t i = 0; i < n; i += length) {
            std::complex<float> w = 1;
            for (size_t k = 0; k < length / 2; ++k, w *= turn) {
                auto a = data[i + k], b = data[i + k + length / 2] * w;
                data[i + k] = a + b, data[i + k + length / 2] = a - b;
            }
        }
    }
}

constexpr size_t WINDOW_SAMPLES = 4096;
// The power of each frequency in a short piece of the tape around the sample `centre`.
std::vector<float> spectrumAt(const Tape& tape, double centre) {
    Spectrum data(WINDOW_SAMPLES);
    for (size_t i = 0; i < WINDOW_SAMPLES; ++i) {
        // Signed, as the window can begin before the tape. Places outside the tape stay 0, as if
        // silence surrounded it.
        long at = long(centre) + long(i) - long(WINDOW_SAMPLES / 2);
        if (at < 0 || at >= long(tape.size())) continue;
        data[i] =
            (tape.left[at] + tape.right[at]) * float(0.5 - 0.5 * std::cos(2 * M_PI * i / WINDOW_SAMPLES));
    }
    transform(data);
    std::vector<float> power(WINDOW_SAMPLES / 2);
    for (size_t i = 0; i < power.size(); ++i)
        power[i] = std::norm(data[i]) / float(WINDOW_SAMPLES * WINDOW_SAMPLES);
    return power;
}

void writePng(const std::filesystem::path& path, int width, int height, const std::vector<uint8_t>& rgb) {
    std::ofstream file(path, std::ios::binary);
    auto number = [](uint32_t n) { return std::string{char(n >> 24), char(n >> 16), char(n >> 8), char(n)}; };
    auto chunk = [&](const std::string& body) {
        // The checksum covers the four letters of the type and the data, but the length counts the
        // data alone, hence the - 4.
        uint32_t sum = uint32_t(crc32(0, reinterpret_cast<const Bytef*>(body.data()), uInt(body.size())));
        file << number(uint32_t(body.size() - 4)) << body << number(sum);
    };
    std::string rows;
    for (int y = 0; y < height; ++y)
        rows.append(1, '\0').append(reinterpret_cast<const char*>(&rgb[size_t(y) * width * 3]),
                                    size_t(width) * 3);
    uLongf size = compressBound(rows.size());
    std::string packed(size, '\0');
    // `size` goes in as the room in `packed` and comes back as the bytes used.
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(rows.data()),
             rows.size());
    file << "\x89PNG\r\n\x1a\n";
    chunk("IHDR" + number(uint32_t(width)) + number(uint32_t(height)) + std::string("\x08\x02\0\0\0", 5));
    chunk("IDAT" + packed.substr(0, size));
    chunk("IEND");
}
} // namespace

double loudnessOf(const Tape& tape) {
    constexpr size_t BLOCK_SAMPLES = SAMPLES_PER_SECOND / 5, HOP_SAMPLES = SAMPLES_PER_SECOND / 20;
    auto left = heardPower(tape.left), right = heardPower(tape.right);
    std::vector<double> blocks;
    // A tape shorter than a block still gives one block. Its sum is divided by the full block
    // length, so 0.1 seconds of a steady sound measure 3 decibels less than 0.2 seconds of it.
    for (size_t start = 0; start == 0 || start + BLOCK_SAMPLES <= tape.size(); start += HOP_SAMPLES) {
        double sum = 0;
        for (size_t i = start; i < std::min(start + BLOCK_SAMPLES, tape.size()); ++i)
            sum += left[i] + right[i];
        blocks.push_back(sum / BLOCK_SAMPLES);
    }
    // A tenth of the power is 10 decibels less. The loudest block passes its own gate, so `count`
    // can't stay 0.
    double gate = *std::max_element(blocks.begin(), blocks.end()) / 10, sum = 0;
    int count = 0;
    for (double block : blocks)
        if (block >= gate) sum += block, ++count;
    return 10 * std::log10(sum / count + 1e-12) - 0.691;
}

double seamBetween(const Tape& before, const Tape& after) {
    constexpr size_t SAMPLES_AROUND_SEAM = 1000;
    double worst = 0;
    for (auto side : {&Tape::left, &Tape::right}) {
        const auto &a = before.*side, &b = after.*side;
        size_t n = std::min({SAMPLES_AROUND_SEAM, a.size(), b.size()});
        std::vector<float> joint(a.end() - long(n), a.end());
        joint.insert(joint.end(), b.begin(), b.begin() + long(n));
        double bends = 0, power = 0, seam = 0;
        // A bend is the distance of a sample from the straight line through the two before it.
        // Index n is the first sample of `b`, so the bends at n and n + 1 are those that span the
        // seam.
        for (size_t i = 2; i < joint.size(); ++i) {
            double bend = joint[i] - 2 * joint[i - 1] + joint[i - 2];
            bends += bend * bend, power += joint[i] * joint[i];
            if (i == n || i == n + 1) seam = std::max(seam, std::abs(bend));
        }
        auto usual = [&](double sum) { return std::sqrt(sum / double(joint.size())); };
        // A rough or loud sound hides a larger bend. A step from 1000 samples of 0 to 1000 of 0.1
        // bends by 0.1, against 0.0126 + 0.0141 + 0.0001, which gives about 3.7.
        worst = std::max(worst, seam / (4 * usual(bends) + 0.2 * usual(power) + 1e-4));
    }
    return worst;
}

Measures measure(const Tape& tape) {
    Measures m{};
    m.seconds = double(tape.size()) / SAMPLES_PER_SECOND;
    double peak = 0, sum = 0;
    for (size_t i = 0; i < tape.size(); ++i) {
        peak = std::max<double>({peak, std::abs(tape.left[i]), std::abs(tape.right[i])});
        sum += tape.left[i] + tape.right[i];
    }
    m.peak = toDecibel(peak);
    m.offset = std::abs(sum) / 2 / double(tape.size());
    m.loudness = loudnessOf(tape);
    while (m.attack < m.seconds && std::abs(tape.left[size_t(m.attack * SAMPLES_PER_SECOND)]) < peak * 0.7)
        m.attack += 1.0 / SAMPLES_PER_SECOND;
    double power = 0, weighted = 0;
    // Half a window is the smallest hop; long tapes take larger ones, which keeps the number of
    // spectra near 200.
    size_t hop = std::max<size_t>(WINDOW_SAMPLES / 2, tape.size() / 200);
    for (size_t at = 0; at < tape.size(); at += hop) {
        auto spectrum = spectrumAt(tape, double(at));
        // Starts at 1 to leave out the constant offset, which has no pitch.
        for (size_t i = 1; i < spectrum.size(); ++i)
            power += spectrum[i], weighted += spectrum[i] * double(i) * SAMPLES_PER_SECOND / WINDOW_SAMPLES;
    }
    m.brightness = weighted / (power + 1e-15);
    m.seam = seamBetween(tape, tape);
    return m;
}

void drawSpectra(const std::filesystem::path& png, const std::vector<Tape>& tapes) {
    constexpr int WIDTH = 1000, STRIP_HEIGHT = 180, GAP = 6;
    constexpr double LOWEST_HERTZ = 40, OCTAVES = 9;
    const int height = int(tapes.size()) * (STRIP_HEIGHT + GAP);
    std::vector<uint8_t> rgb(size_t(WIDTH) * height * 3, 40);
    for (size_t strip = 0; strip < tapes.size(); ++strip)
        for (int x = 0; x < WIDTH; ++x) {
            auto spectrum = spectrumAt(tapes[strip], double(x) / WIDTH * double(tapes[strip].size()));
            for (int y = 0; y < STRIP_HEIGHT; ++y) {
                // The top row is 40 * 2^9 = 20480 Hz, and each row below is 0.05 octaves lower.
                double octave = (1 - double(y) / STRIP_HEIGHT) * OCTAVES,
                       hertz = LOWEST_HERTZ * std::exp2(octave);
                double bin =
                    std::min(hertz * WINDOW_SAMPLES / SAMPLES_PER_SECOND, double(WINDOW_SAMPLES / 2 - 1));
                // -100 decibels and less are dark, -25 and more are fully lit.
                double light = std::clamp((toDecibel(std::sqrt(spectrum[size_t(bin)])) + 100) / 75, 0.0, 1.0);
                double toA = std::log2(hertz / 55);
                bool line = toA > -0.1 && std::abs(toA - std::round(toA)) < OCTAVES / STRIP_HEIGHT / 2;
                uint8_t* pixel = &rgb[((strip * (STRIP_HEIGHT + GAP) + size_t(y)) * WIDTH + size_t(x)) * 3];
                // Red rises first, then green, then blue, so growing loudness runs from dark over
                // red and yellow to white. The floor under blue keeps the lines visible where the
                // sound is soft.
                pixel[0] = uint8_t(255 * std::min(1.0, light * 1.6));
                pixel[1] = uint8_t(255 * light * light);
                pixel[2] = uint8_t(255 * std::max(line ? 0.35 : 0.12, light * light * light));
            }
        }
    writePng(png, WIDTH, height, rgb);
}
