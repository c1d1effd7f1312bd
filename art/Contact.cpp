#include "art/Contact.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <numeric>

namespace {
constexpr int LEAST_PAGE_WIDTH = 960, LONGEST_ROW = 1800, GAP = 4, TITLE_HEIGHT = 8; // sprite pixels
constexpr int LARGEST_PAGE_WIDTH = 8000; // many viewers don't open larger pictures

struct Strip {
    std::string title;
    const Sheet* sheet;
    std::vector<int> numbers; // the frames that are shown
    int gap = 1;              // pixels between frames; 0 for tiles, which touch in the game
    // Frames in a row; a long animation goes on in the next row.
    int across = std::clamp(LONGEST_ROW / (sheet->width + gap), 1, int(numbers.size()));
    std::vector<std::vector<Pixel>> frames{};
    int x = 0, y = 0; // place of the title; the frames follow below

    // Wide pictures, such as landscapes, aren't enlarged.
    bool enlarged() const { return sheet->width < 300; }
    int wide(int zoom) const {
        int all = across * (sheet->width + gap);
        return std::max(enlarged() ? all : all / zoom + 1, int(title.size()) * 4);
    }
    int high(int zoom) const {
        int all = (int(numbers.size()) + across - 1) / across * (sheet->height + gap);
        return TITLE_HEIGHT + (enlarged() ? all : all / zoom + 1);
    }
};

// True for variants of one figure: their file names are equal up to the dash, and so are their animations.
bool twins(const Sheet& a, const Sheet& b) {
    size_t dash = a.path.find('-');
    return dash != std::string::npos && a.path.compare(0, dash, b.path, 0, dash) == 0 &&
           std::ranges::equal(a.animations, b.animations, {}, &Sheet::Animation::name,
                              &Sheet::Animation::name);
}

void addStrips(std::vector<Strip>& strips, const Sheet& sheet, bool twin) {
    std::string name = sheet.path.substr(sheet.path.rfind('/') + 1);
    auto range = [](int first, int count) {
        std::vector<int> numbers(static_cast<size_t>(count));
        std::iota(numbers.begin(), numbers.end(), first);
        return numbers;
    };
    if (sheet.columns)
        strips.push_back({name, &sheet, range(0, sheet.frames()), 0, sheet.columns});
    else if (twin) { // a variant only shows one frame of each animation
        std::vector<int> poses;
        for (const auto& animation : sheet.animations) poses.push_back(animation.first);
        strips.push_back({name, &sheet, poses});
    } else
        for (const auto& animation : sheet.animations) {
            std::string title = animation.count == 1 ? name : name + " " + animation.name;
            strips.push_back({title, &sheet, range(animation.first, animation.count)});
        }
}

std::vector<Strip> collect(const std::deque<Album>& albums, const std::vector<std::string>& words) {
    std::vector<Strip> strips;
    for (const Album& album : albums) {
        const Sheet* last = nullptr;
        for (const Sheet& sheet : album.sheets) {
            auto named = [&](const std::string& word) { return sheet.path.find(word) != std::string::npos; };
            if (!words.empty() && std::ranges::none_of(words, named)) continue;
            addStrips(strips, sheet, last && twins(sheet, *last));
            last = &sheet;
        }
    }
    // Strips of similar height come together, as a tall one beside low ones leaves most of its row empty.
    std::ranges::stable_sort(strips, {}, [](const Strip& strip) { return strip.sheet->height / 48; });
    inParallel(strips.size(), [&](size_t i) {
        for (int number : strips[i].numbers) strips[i].frames.push_back(strips[i].sheet->frame(number));
    });
    return strips;
}

// Makes the page about square, but never narrower than LEAST_PAGE_WIDTH.
int pageWidth(const std::vector<Strip>& strips, int zoom) {
    double area = 0;
    for (const Strip& strip : strips) area += double(strip.wide(zoom) + GAP) * (strip.high(zoom) + GAP);
    return std::max(LEAST_PAGE_WIDTH, int(std::sqrt(area) * 1.1));
}

// Places the strips row by row, like the words of a text. Returns the size of the page.
std::pair<int, int> arrange(std::vector<Strip>& strips, int zoom) {
    int x = GAP, y = GAP, line = 0, width = 0, most = pageWidth(strips, zoom);
    for (Strip& strip : strips) {
        if (x > GAP && x + strip.wide(zoom) > most) x = GAP, y += line + GAP, line = 0;
        strip.x = x, strip.y = y;
        x += strip.wide(zoom) + GAP, line = std::max(line, strip.high(zoom)), width = std::max(width, x);
    }
    return {width, y + line + GAP};
}
} // namespace

void writeContactSheet(const std::string& file, const Mood& mood, const std::vector<std::string>& words,
                       int zoom) {
    std::deque<Album> albums;
    for (const Recipe* recipe : Recipe::all()) albums.push_back(recipe->album());
    std::vector<Strip> strips = collect(albums, words);
    while (zoom > 1 && pageWidth(strips, zoom) * zoom > LARGEST_PAGE_WIDTH) --zoom;
    auto [width, height] = arrange(strips, zoom);

    const Palette palette(mood);
    const int across = width * zoom, down = height * zoom;
    std::vector<uint8_t> page(size_t(across) * size_t(down) * 4, 255);
    auto lay = [&](int left, int top, int size, Rgb c) {
        for (int y = top; y < top + size; ++y)
            for (int x = left; x < left + size; ++x)
                std::ranges::copy(std::array{c.r, c.g, c.b},
                                  &page[(size_t(y) * size_t(across) + size_t(x)) * 4]);
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) lay(x * zoom, y * zoom, zoom, palette(pixel(SKY, 2)));

    Drawing titles(width, height);
    for (const Strip& strip : strips) {
        titles.write(strip.x, strip.y, strip.title, TEXT, 5);
        const int wide = strip.sheet->width, high = strip.sheet->height, size = strip.enlarged() ? zoom : 1;
        for (int i = 0; i < int(strip.frames.size()); ++i) {
            int left = strip.x * zoom + i % strip.across * (wide + strip.gap) * size;
            int top = (strip.y + TITLE_HEIGHT - 1) * zoom + i / strip.across * (high + strip.gap) * size;
            // Frames lie in turn on the colours of rock and sky, as sprites must stand out from both.
            Rgb under = palette(i % 2 ? pixel(SKY, 4) : pixel(ROCK, 2));
            for (int j = 0; j < wide * high; ++j) {
                Pixel p = strip.frames[size_t(i)][size_t(j)];
                Rgb over = palette(p);
                auto mix = [&](int a, int b) { return uint8_t((a * p.alpha + b * (255 - p.alpha)) / 255); };
                lay(left + j % wide * size, top + j / wide * size, size,
                    {mix(over.r, under.r), mix(over.g, under.g), mix(over.b, under.b)});
            }
        }
    }
    std::vector<Pixel> written = titles.develop();
    for (int i = 0; i < width * height; ++i)
        if (written[size_t(i)].alpha)
            lay(i % width * zoom, i / width * zoom, zoom, palette(written[size_t(i)]));

    Bytes bytes = png(page, across, down);
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    if (!out.flush()) throw std::runtime_error("cannot write " + file);
}
