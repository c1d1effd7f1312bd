#include "art/Contact.h"
#include <algorithm>
#include <fstream>

namespace {
constexpr int WIDTH = 960, GAP = 4, LINE = 8; // in sprite pixels

struct Strip {
    std::string title;
    int width, height, across; // of a frame; frames in a line
    int gap = 1;               // tiles touch, as they do in the game
    std::vector<std::vector<Pixel>> frames{};
    int x = 0, y = 0; // of the title; the frames follow below

    int wide() const { return std::max(across * (width + gap), int(title.size()) * 4); }
    int high() const { return LINE + (int(frames.size()) + across - 1) / across * (height + gap); }
};

// The same figure in another dress: named alike up to the dash, with the same poses.
bool twins(const Sheet& a, const Sheet& b) {
    size_t dash = a.path.find('-');
    return dash != std::string::npos && a.path.compare(0, dash, b.path, 0, dash) == 0 &&
           std::ranges::equal(a.animations, b.animations, {}, &Sheet::Animation::name,
                              &Sheet::Animation::name);
}

void addStrips(std::vector<Strip>& strips, const Sheet& sheet, bool twin) {
    std::string name = sheet.path.substr(sheet.path.rfind('/') + 1);
    if (sheet.columns) {
        Strip& strip = strips.emplace_back(Strip{name, sheet.width, sheet.height, sheet.columns, 0});
        for (int i = 0; i < sheet.frames(); ++i) strip.frames.push_back(sheet.frame(i));
    } else if (twin) { // one frame of each pose will do
        Strip& strip =
            strips.emplace_back(Strip{name, sheet.width, sheet.height, int(sheet.animations.size())});
        for (const auto& animation : sheet.animations) strip.frames.push_back(sheet.frame(animation.first));
    } else {
        for (const auto& animation : sheet.animations) {
            std::string title = animation.count == 1 ? name : name + " " + animation.name;
            Strip& strip = strips.emplace_back(Strip{title, sheet.width, sheet.height, animation.count});
            for (int i = 0; i < animation.count; ++i)
                strip.frames.push_back(sheet.frame(animation.first + i));
        }
    }
}

std::vector<Strip> collect(const std::vector<std::string>& words) {
    std::vector<Strip> strips;
    for (const Recipe* recipe : Recipe::all()) {
        const Album album = recipe->album();
        const Sheet* last = nullptr;
        for (const Sheet& sheet : album.sheets) {
            auto named = [&](const std::string& word) { return sheet.path.find(word) != std::string::npos; };
            if (!words.empty() && std::ranges::none_of(words, named)) continue;
            addStrips(strips, sheet, last && twins(sheet, *last));
            last = &sheet;
        }
    }
    return strips;
}

// Line by line, as words are set. Returns the size of the whole.
std::pair<int, int> arrange(std::vector<Strip>& strips) {
    int x = GAP, y = GAP, line = 0, width = 0;
    for (Strip& strip : strips) {
        if (x > GAP && x + strip.wide() > WIDTH) x = GAP, y += line + GAP, line = 0;
        strip.x = x, strip.y = y;
        x += strip.wide() + GAP, line = std::max(line, strip.high()), width = std::max(width, x);
    }
    return {width, y + line + GAP};
}
} // namespace

void writeContactSheet(const std::string& file, const Mood& mood, const std::vector<std::string>& words,
                       int zoom) {
    std::vector<Strip> strips = collect(words);
    auto [width, height] = arrange(strips);

    const Palette palette(mood);
    Drawing titles(width, height);
    std::vector<Rgb> page(size_t(width * height), palette(pixel(SKY, 2)));
    for (const Strip& strip : strips) {
        titles.write(strip.x, strip.y, strip.title, TEXT, 5);
        for (int i = 0; i < int(strip.frames.size()); ++i) {
            int left = strip.x + i % strip.across * (strip.width + strip.gap);
            int top = strip.y + LINE - 1 + i / strip.across * (strip.height + strip.gap);
            // Behind a sprite lies what it must stand out from: the rock of the mine and the sky, in turn.
            Rgb under = palette(i % 2 ? pixel(SKY, 4) : pixel(ROCK, 2));
            for (int j = 0; j < strip.width * strip.height; ++j) {
                Pixel p = strip.frames[size_t(i)][size_t(j)];
                Rgb over = palette(p);
                auto mix = [&](int a, int b) { return uint8_t((a * p.alpha + b * (255 - p.alpha)) / 255); };
                page[size_t((top + j / strip.width) * width + left + j % strip.width)] = {
                    mix(over.r, under.r), mix(over.g, under.g), mix(over.b, under.b)};
            }
        }
    }
    std::vector<Pixel> written = titles.develop();
    std::vector<uint8_t> rgba;
    for (int y = 0; y < height * zoom; ++y)
        for (int x = 0; x < width * zoom; ++x) {
            size_t at = size_t(y / zoom * width + x / zoom);
            Rgb c = written[at].alpha ? palette(written[at]) : page[at];
            rgba.insert(rgba.end(), {c.r, c.g, c.b, 255});
        }
    Bytes bytes = png(rgba, width * zoom, height * zoom);
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    if (!out.flush()) throw std::runtime_error("cannot write " + file);
}
