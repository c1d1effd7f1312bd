// Paints one frame of pixel art. Forms are lit solids: the material chooses a ramp of the palette, and the
// light a tone of this ramp. All things share one light from the upper left and one kind of outline, so
// pictures by different people fit together. Flat things, such as letters, tiles and hills, set their pixels
// directly.
#pragma once
#include "art/Material.h"
#include <functional>
#include <string_view>
#include <vector>

// x to the right, y down, z toward the viewer; in pixels.
struct Vec3 {
    double x = 0, y = 0, z = 0;
    Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec3 operator*(double k) const { return {x * k, y * k, z * k}; }
    double dot(Vec3 o) const { return x * o.x + y * o.y + z * o.z; }
    Vec3 unit() const;
};

struct Ink {
    Material material;
    double bright = 0;  // lifts or lowers all tones
    double gloss = 0;   // strength of the highlight
    bool glows = false; // shines by itself: no shade, no outline
};

class Drawing {
public:
    Drawing(int width, int height) : width(width), height(height), flat(size_t(width * height)) {}

    const int width, height;
    double dither = 0; // mixes neighbouring tones; for large smooth forms only, small ones turn to noise
    bool outlined = true;
    double top = 0, bottom = 1e9; // cuts off forms drawn from now on at these heights: half a ball is a dome

    void ball(Vec3 centre, Vec3 radius, Ink ink, double turn = 0);
    void capsule(Vec3 from, Vec3 to, double startRadius, double endRadius, Ink ink);
    // Draws a bent rod: a whole ring, or the part clockwise from one angle to another.
    void ring(Vec3 centre, Vec3 radius, double thick, Ink ink, double from = 0, double to = 6.3);
    // Draws a flat plate with bevelled edges; `facing` tells which way its surface leans.
    void slab(const std::vector<Vec3>& corners, double z, double bevel, Ink ink, Vec3 facing = {0, 0, 1});

    // Flat pixels lie over all forms. `bright` runs from 0 to 1 over the tones between outline and glint.
    void dot(int x, int y, Pixel pixel);
    void dot(int x, int y, Material material, int tone) { dot(x, y, pixel(material, tone)); }
    void shade(int x, int y, Material material, double bright, double mix = 1);
    void fill(const std::function<Pixel(int x, int y)>& paint);
    // Each digit of the rows is the tone of a pixel; any other sign leaves its pixel as it is.
    void stamp(int x, int y, Material material, std::initializer_list<std::string_view> rows);
    // Writes small capitals and digits, three pixels wide and five high. Returns the x behind the last
    // letter.
    int write(int x, int y, std::string_view text, Material material, int tone);

    // Turns the forms into pixels, with light, shadows and outlines.
    std::vector<Pixel> develop() const;

private:
    struct Sample {
        double z = -1e9, light = 0;
        int form = 0;
    };
    struct Spot {
        double z = -1e9, light = 0;
        int form = 0;
    };
    template <class Paint> void cover(Vec3 a, Vec3 b, double reach, Ink ink, Paint paint);
    void lay(Sample& sample, double z, Vec3 normal);
    std::vector<Spot> settle() const;

    std::vector<Sample> samples; // several for each pixel; empty until there is a form
    std::vector<Ink> forms{Ink{}};
    std::vector<Pixel> flat;
};

// Random values for textures, the same on every machine: `grain` differs in each pixel, `noise` is smooth.
double grain(int x, int y, int seed);
double noise(double x, double y, int seed);
// Noise that repeats after `periodX` steps, so that pictures have no seam.
double noise(double x, double y, int seed, int periodX, int periodY = 0);
// Steps of a 4 x 4 dithering pattern, from -0.5 to 0.5.
double weave(int x, int y);
