// A picture in memory, with 8 bits for each channel, or with four floats for each pixel if it holds data.
#pragma once
#include "engine/core/Value.h"
#include "engine/math/Rect.h"
#include <optional>

class Image {
public:
    enum class Format : uint8_t { Rgb, Rgba, Real };

    Image() = default;
    // A transparent picture, or a black one if the format has no opacity.
    Image(int width, int height, Format format = Format::Rgba);
    static std::optional<Image> fromPng(const Bytes& png);
    Bytes toPng() const; // floats are limited to 0 to 1

    int width() const { return w; }
    int height() const { return h; }
    Vec2i size() const { return {w, h}; }
    Format format() const { return kind; }
    bool empty() const { return w == 0 || h == 0; }

    Colour pixel(int x, int y) const; // transparent outside the picture
    void setPixel(int x, int y, const Colour& colour);
    void fill(const Colour& colour);
    void fill(const Recti& area, const Colour& colour);
    void copyFrom(const Image& other, const Recti& from, Vec2i to, bool onlyVisible = false);
    Image part(const Recti& area) const;

    // The pixels row by row from the top; bytes or floats, as the format says.
    const void* pixels() const {
        return kind == Format::Real ? static_cast<const void*>(reals.data()) : bytes.data();
    }
    void* pixels() { return const_cast<void*>(std::as_const(*this).pixels()); }
    int channels() const { return kind == Format::Rgb ? 3 : 4; }

private:
    size_t offset(int x, int y) const { return (size_t(y) * size_t(w) + size_t(x)) * size_t(channels()); }
    void copyRow(const Image& other, Vec2i from, Vec2i to, int count); // both need the same format
    Recti whole() const { return {0, 0, w, h}; }

    int w = 0, h = 0;
    Format kind = Format::Rgba;
    Bytes bytes;
    std::vector<float> reals;
};
