// A picture in memory: 8 bits a channel, or four reals a pixel for what is data and no picture.
#pragma once
#include "engine/core/Value.h"
#include "engine/math/Rect.h"
#include <optional>

class Image {
public:
    enum class Format : uint8_t { Rgb, Rgba, Real };

    Image() = default;
    Image(int width, int height, Format format = Format::Rgba);
    static std::optional<Image> fromPng(const Bytes& png);
    Bytes toPng() const;

    int width() const { return w; }
    int height() const { return h; }
    Vec2i size() const { return {w, h}; }
    Format format() const { return kind; }
    bool empty() const { return w == 0 || h == 0; }

    Colour pixel(int x, int y) const; // outside it is clear
    void setPixel(int x, int y, const Colour& colour);
    void fill(const Colour& colour);
    void fill(const Recti& area, const Colour& colour);
    void copyFrom(const Image& other, const Recti& from, Vec2i to, bool onlyVisible = false);
    Image part(const Recti& area) const;
    const void* pixels() const;

private:
    int w = 0, h = 0;
    Format kind = Format::Rgba;
    Bytes bytes;
    std::vector<float> reals;
};
