#include "art/Contact.h"
#include <algorithm>
#include <fstream>

namespace {
constexpr int WIDTH = 480, GAP = 4, LINE = 8; // in sprite pixels: a screen's width

struct Strip {
    std::string title;
    std::vector<std::vector<Pixel>> frames;
    int width, height; // of a frame
    int x = 0, y = 0;  // of the title; the frames follow below
    int across = 1;    // frames in a line, when the strip is too long for one

    int wide() const { return std::max(across * (width + 1), int(title.size()) * 4); }
    int high() const { return LINE + (int(frames.size()) + across - 1) / across * (height + 1); }
};
} // namespace

void writeContactSheet(const std::string& file, const Mood& mood, const std::vector<std::string>& words,
                       int zoom) {
    std::vector<Strip> strips;
    for (const Recipe* recipe : Recipe::all())
        for (const Album& album : {recipe->album()})
            for (const Sheet& sheet : album.sheets) {
                auto named = [&](const std::string& word) {
                    return sheet.path.find(word) != std::string::npos;
                };
                if (!words.empty() && std::ranges::none_of(words, named)) continue;
                std::string name = sheet.path.substr(sheet.path.rfind('/') + 1);
                auto add = [&](const std::string& title, int first, int count) {
                    Strip& strip = strips.emplace_back(Strip{title, {}, sheet.width, sheet.height});
                    for (int i = 0; i < count; ++i) strip.frames.push_back(sheet.frame(first + i));
                    strip.across = std::clamp((WIDTH - GAP) / (sheet.width + 1), 1,
                                              sheet.columns ? sheet.columns : count);
                };
                if (sheet.columns) add(name, 0, sheet.frames());
                for (const auto& a : sheet.animations)
                    add(a.name == "default" && a.count == 1 ? name : name + " " + a.name, a.first, a.count);
            }

    int x = GAP, y = GAP, line = 0, width = WIDTH;
    for (Strip& strip : strips) {
        if (x > GAP && x + strip.wide() > WIDTH) x = GAP, y += line + GAP, line = 0;
        strip.x = x, strip.y = y;
        x += strip.wide() + GAP, line = std::max(line, strip.high()), width = std::max(width, x);
    }
    int height = y + line + GAP;

    // Behind the sprites lies what they must stand out from: the sky, and the rock of the mine.
    Drawing letters(width, height);
    Palette palette(mood);
    std::vector<Rgb> sheet(size_t(width * height));
    for (int py = 0; py < height; ++py)
        for (int px = 0; px < width; ++px) sheet[size_t(py * width + px)] = palette(pixel(SKY, 2));
    for (const Strip& strip : strips) {
        letters.write(strip.x, strip.y, strip.title, TEXT, 5);
        for (int i = 0; i < int(strip.frames.size()); ++i) {
            int left = strip.x + i % strip.across * (strip.width + 1);
            int top = strip.y + LINE - 1 + i / strip.across * (strip.height + 1);
            for (int fy = 0; fy < strip.height; ++fy)
                for (int fx = 0; fx < strip.width; ++fx) {
                    Pixel p = strip.frames[size_t(i)][size_t(fy * strip.width + fx)];
                    Rgb& to = sheet[size_t((top + fy) * width + left + fx)];
                    Rgb over = palette(p), under = palette(pixel(i % 2 ? SKY : ROCK, i % 2 ? 4 : 2));
                    auto mix = [&](int a, int b) {
                        return uint8_t((a * p.alpha + b * (255 - p.alpha)) / 255);
                    };
                    to = {mix(over.r, under.r), mix(over.g, under.g), mix(over.b, under.b)};
                }
        }
    }
    std::vector<Pixel> written = letters.develop();
    std::vector<uint8_t> rgba;
    for (int py = 0; py < height * zoom; ++py)
        for (int px = 0; px < width * zoom; ++px) {
            size_t at = size_t(py / zoom * width + px / zoom);
            Rgb c = written[at].alpha ? palette(written[at]) : sheet[at];
            rgba.insert(rgba.end(), {c.r, c.g, c.b, 255});
        }
    Bytes bytes = png(rgba, width * zoom, height * zoom);
    std::ofstream(file, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
}
