/*
 * Checks the painted pictures in the build directory: that the palettes have a colour in each cell
 * and keep ore, monsters and players apart from what surrounds them, and that painting again gives
 * the same bytes. Colours loads a PNG, look() averages some cells of one material from it, and
 * Seen turns the bytes into a space where a plain distance can be held against a threshold. The
 * second test runs the painter program through the shell. Both tests use paths relative to the
 * working directory and need the pictures to be painted beforehand.
 */
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <doctest/doctest.h>
#include <filesystem>
#include <fstream>
#include <png.h>
#include <string>
#include <unistd.h>
#include <vector>

// The programs that paint have a class Material of their own, so their header gets a namespace.
namespace painter {
#include "art/Material.h"
}
using namespace painter;
namespace fs = std::filesystem;

namespace {
const fs::path PAINTED = "build/check/art";

struct Colours { // a palette as the game reads it: the colour in the middle of each cell
    std::vector<uint8_t> rgba;
    unsigned width = 0, height = 0;

    // The size is set only after the pixels have been read, so a file that can't be opened or
    // decoded leaves it at 0. The test's REQUIRE then stops before cell() indexes an empty vector.
    explicit Colours(const fs::path& file) {
        png_image image{};
        image.version = PNG_IMAGE_VERSION;
        if (!png_image_begin_read_from_file(&image, file.c_str())) return;
        image.format = PNG_FORMAT_RGBA;
        rgba.resize(PNG_IMAGE_SIZE(image));
        if (png_image_finish_read(&image, nullptr, rgba.data(), 0, nullptr))
            width = image.width, height = image.height;
    }
    // Column 2, row 1 of a palette 320 wide is pixel 15 * 320 + 25 = 4825, which starts at byte
    // 19300. The indices are not checked.
    const uint8_t* cell(int column, int row) const {
        return &rgba[(size_t(row * 10 + 5) * width + size_t(column * 10 + 5)) * 4];
    }
};

// A colour as lightness and two axes of hue, chosen so that distances are as large as they look.
struct Seen {
    double l = 0, a = 0, b = 0;

    // Undoes the sRGB curve, then follows the steps of the Oklab colour space: three mixes, their
    // cube roots, and a second mix. White comes out as l = 1 with a and b at 0.
    static Seen of(const uint8_t* rgb) {
        auto linear = [&](int i) {
            double v = rgb[i] / 255.0;
            return v <= 0.04045 ? v / 12.92 : std::pow((v + 0.055) / 1.055, 2.4);
        };
        double r = linear(0), g = linear(1), b = linear(2);
        double l = std::cbrt(0.4122 * r + 0.5363 * g + 0.0514 * b),
               m = std::cbrt(0.2119 * r + 0.6807 * g + 0.1074 * b);
        double s = std::cbrt(0.0883 * r + 0.2817 * g + 0.6300 * b);
        return {0.2105 * l + 0.7936 * m - 0.0041 * s, 1.9780 * l - 2.4286 * m + 0.4506 * s,
                0.0259 * l + 0.7828 * m - 0.8087 * s};
    }
    double from(const Seen& o) const { return std::hypot(l - o.l, a - o.a, b - o.b); }
};

// The mean of the tones that things painted in this material show most.
Seen look(const Colours& palette, painter::Material material) {
    Seen mean;
    // With 8 tones this takes tones 4 to 6, a third each. Fewer than 3 tones give an empty range,
    // and the mean stays 0.
    int first = material.tones / 2, last = material.tones - 2;
    for (int tone = first; tone <= last; ++tone) {
        Seen seen = Seen::of(palette.cell(material.first + tone, material.row));
        double share = 1.0 / (last - first + 1);
        mean = {mean.l + seen.l * share, mean.a + seen.a * share, mean.b + seen.b * share};
    }
    return mean;
}
} // namespace

TEST_CASE("every palette is complete, and ore, monsters and players stand out in it") {
    // Which of the players' four colours are red, green, blue and yellow in each palette: in 2314 the second
    // one is red, and the third green.
    const std::pair<std::string, int> MAPS[] = {
        {"1_1", 1234}, {"1_2", 1234}, {"1_3", 1234}, {"2_1", 2134}, {"2_2", 2314}, {"2_3", 3214},
        {"3_1", 3214}, {"3_2", 3124}, {"3_3", 1324}, {"4_1", 2134}, {"4_2", 3124}, {"5_1", 2314},
        {"5_2", 1234}, {"6_1", 2134}, {"6_2", 2314}, {"6_3", 2314}, {"6_4", 1234}, {"6_5", 2314},
        {"6_6", 3124}, {"6_7", 1234}, {"7_1", 2431}, {"7_2", 1234}};
    for (const auto& [id, map] : MAPS) {
        CAPTURE(id);
        Colours palette(PAINTED / "systems/style/palettes" / ("palette_" + id + ".png"));
        REQUIRE(palette.width == 320);
        REQUIRE(palette.height == 120);
        for (int row = 0; row < 12; ++row)
            for (int column = 0; column < 32; ++column) {
                const uint8_t* c = palette.cell(column, row);
                CHECK_MESSAGE(c[0] + c[1] + c[2] != 0, column, " ", row);
                CHECK_MESSAGE(c[0] + c[1] + c[2] != 765, column, " ", row);
            }

        Seen sky = look(palette, SKY), rock = look(palette, ROCK);
        for (painter::Material ore : {IRON, WATER, SAND, COBALT}) CHECK(look(palette, ore).from(rock) > 0.15);
        CHECK(look(palette, HIDE).from(sky) > 0.12);
        Seen players[4];
        // The digits come off from the right, so they fill the array from its end. 2314 puts
        // PLAYER[3] last and PLAYER[1], the red one, into players[0].
        for (int i = 0, digits = map; i < 4; ++i, digits /= 10)
            players[3 - i] = look(palette, PLAYER[digits % 10 - 1]);
        for (int i = 0; i < 4; ++i) {
            CHECK(players[i].from(rock) > 0.15);
            CHECK(players[i].from(sky) > 0.12);
            for (int j = 0; j < i; ++j) CHECK(players[i].from(players[j]) > 0.15);
        }
        const double HUES[4] = {0.5, 2.6, -1.7, 1.4}; // radians, for red, green, blue and yellow
        // The remainder takes the shorter way round the circle: a hue of -3.1 is 0.58 away from
        // green's 2.6, not 5.7.
        for (int i = 0; i < 4; ++i)
            CHECK(std::abs(std::remainder(std::atan2(players[i].b, players[i].a) - HUES[i], 2 * M_PI)) < 0.5);
    }
}

TEST_CASE("a second painting gives the same pictures, and restores a lost one") {
    fs::path copy = fs::temp_directory_path() / ("kolv-art-" + std::to_string(getpid()));
    auto paint = [&] {
        std::string command =
            "build/check/painter --into " + copy.string() + " " + (PAINTED / ".objects").string();
        return std::system((command + " >/dev/null").c_str());
    };
    auto read = [](const fs::path& file) {
        // A file that can't be opened reads as an empty string, which is how the check for the
        // lost picture notices that it is still missing.
        std::ifstream in(file, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(in), {});
    };
    REQUIRE(paint() == 0);
    const fs::path lost = "content/tarrow/tarrow1/spriteframes-skin0-color0.png";
    fs::remove(copy / lost);
    REQUIRE(paint() == 0);
    CHECK(!read(copy / lost).empty());
    for (const auto& item : fs::recursive_directory_iterator(copy))
        if (item.is_regular_file()) {
            fs::path name = fs::relative(item.path(), copy);
            CHECK_MESSAGE(read(item.path()) == read(PAINTED / name), name.string());
        }
    fs::remove_all(copy);
}
