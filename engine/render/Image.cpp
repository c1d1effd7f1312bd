/*
 * Stores pixels as bytes or floats, converts them to and from PNG with libpng, and copies areas
 * between pictures. Only the vector that fits the format is filled. Access by position is clipped
 * to the picture first: pixel, fill and copyFrom do so, while copyRow relies on them. Pictures of
 * different formats meet through Colour, one pixel at a time.
 */
#include "engine/render/Pixels.h"
#include <algorithm>
#include <png.h>
#include <span>
#include <zlib.h>

namespace {
constexpr int LARGEST_SIDE_PIXELS = 16384;
// Picture files have a smaller limit, as one with the longest sides would need a gigabyte of memory.
constexpr png_uint_32 LARGEST_FILE_SIDE_PIXELS = 4096;

// Rounds to the nearest step: 0.5 gives 127.5 + 0.5 = 128. Without the limits, the conversion to a
// byte would be undefined for numbers outside its range.
uint8_t toByte(float channel) { return uint8_t(clamp(channel, 0, 1) * 255 + 0.5); }
} // namespace

// Sides that are negative or too large are cut without an error, so width() can differ from what
// was asked for.
Image::Image(int width, int height, Format format)
    : w(clamp(width, 0, LARGEST_SIDE_PIXELS)), h(clamp(height, 0, LARGEST_SIDE_PIXELS)), kind(format) {
    size_t count = size_t(w) * size_t(h) * size_t(channels());
    kind == Format::Real ? reals.resize(count) : bytes.resize(count);
}

// The header must be all zero before this call. Its limit is below that of Image, so a picture
// made in this size isn't cut.
static bool readHeader(png_image& header, const Bytes& png) { // call png_image_free afterwards
    header.version = PNG_IMAGE_VERSION;
    return png_image_begin_read_from_memory(&header, png.data(), png.size()) &&
           header.width <= LARGEST_FILE_SIDE_PIXELS && header.height <= LARGEST_FILE_SIDE_PIXELS;
}

std::optional<Vec2i> sizeOfPng(const Bytes& png) {
    png_image header{};
    bool isPicture = readHeader(header, png);
    png_image_free(&header);
    if (!isPicture) return {};
    return Vec2i(int(header.width), int(header.height));
}

// The file consists of blocks, each with its length, type, data and checksum. The last one is empty.
bool isWholePng(const Bytes& png) {
    constexpr size_t SIGNATURE_BYTES = 8, BYTES_BESIDE_DATA = 12;
    if (!sizeOfPng(png)) return false;
    auto number = [&](size_t at) {
        // The highest byte comes first. Without the cast, a byte of 128 or more would be shifted
        // into the sign of an int.
        return uint32_t(png[at]) << 24 | uint32_t(png[at + 1]) << 16 | uint32_t(png[at + 2]) << 8 |
               png[at + 3];
    };
    for (size_t at = SIGNATURE_BYTES; at + BYTES_BESIDE_DATA <= png.size();) {
        size_t length = number(at);
        // The loop's condition keeps this subtraction from going below zero, while a sum with a
        // huge length could overflow where size_t has 32 bits.
        if (length > png.size() - at - BYTES_BESIDE_DATA) return false;
        // The checksum covers type and data but not the length. For the first block, at 8 with 13
        // bytes of data, this is 12 to 28, the checksum starts at 29 and the next block at 33.
        auto typeAndData = std::span(png).subspan(at + 4, length + 4);
        if (crc32_z(0, typeAndData.data(), typeAndData.size()) != number(at + 8 + length)) return false;
        if (std::ranges::equal(typeAndData, std::string_view("IEND"))) return true;
        at += length + BYTES_BESIDE_DATA;
    }
    return false;
}

std::optional<Image> Image::fromPng(const Bytes& png) {
    png_image header{};
    if (!readHeader(header, png)) {
        png_image_free(&header);
        return {};
    }
    bool opaque = !(header.format & PNG_FORMAT_FLAG_ALPHA);
    // Asks libpng to convert grey, palettes and 16-bit channels to plain bytes.
    header.format = opaque ? PNG_FORMAT_RGB : PNG_FORMAT_RGBA;
    Image image(int(header.width), int(header.height), opaque ? Format::Rgb : Format::Rgba);
    // This call frees libpng's data even if it fails, so png_image_free isn't needed here.
    if (!png_image_finish_read(&header, nullptr, image.bytes.data(), 0, nullptr)) return {};
    return image;
}

Bytes Image::toPng() const {
    if (empty()) return {};
    png_image header{};
    header.version = PNG_IMAGE_VERSION;
    header.width = png_uint_32(w), header.height = png_uint_32(h);
    header.format = kind == Format::Rgb ? PNG_FORMAT_RGB : PNG_FORMAT_RGBA;
    Bytes shown;
    for (float channel : reals) shown.push_back(toByte(channel));
    const Bytes& from = kind == Format::Real ? shown : bytes;

    // An upper limit for the file's size, so one attempt is enough; writing then sets `size` to
    // the real length.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(header);
    Bytes png(size);
    if (!png_image_write_to_memory(&header, png.data(), &size, 0, from.data(), 0, nullptr)) return {};
    png.resize(size);
    return png;
}

Colour Image::pixel(int x, int y) const {
    if (!whole().contains({x, y})) return Colour::CLEAR;
    size_t at = offset(x, y);
    if (kind == Format::Real) return {reals[at], reals[at + 1], reals[at + 2], reals[at + 3]};
    return Colour::fromBytes(bytes[at], bytes[at + 1], bytes[at + 2],
                             kind == Format::Rgb ? 255 : bytes[at + 3]);
}

void Image::setPixel(int x, int y, const Colour& c) {
    if (whole().contains({x, y})) fill({x, y, 1, 1}, c);
}

void Image::fill(const Colour& colour) { fill(whole(), colour); }

void Image::fill(const Recti& area, const Colour& colour) {
    Recti inside = area.intersection(whole());
    if (inside.empty()) return;
    const float channel[] = {colour.r, colour.g, colour.b, colour.a};
    for (int x = inside.position.x; x < inside.end().x; ++x)
        for (int i = 0; i < channels(); ++i) {
            size_t at = offset(x, inside.position.y) + size_t(i);
            kind == Format::Real ? void(reals[at] = channel[i]) : void(bytes[at] = toByte(channel[i]));
        }
    for (int y = inside.position.y + 1; y < inside.end().y; ++y) // copies the first row into all others
        copyRow(*this, inside.position, {inside.position.x, y}, inside.size.x);
}

void Image::copyRow(const Image& other, Vec2i from, Vec2i to, int count) {
    size_t length = size_t(count * channels()), source = other.offset(from.x, from.y),
           target = offset(to.x, to.y);
    if (kind == Format::Real)
        std::copy_n(&other.reals[source], length, &reals[target]);
    else
        std::copy_n(&other.bytes[source], length, &bytes[target]);
}

void Image::copyFrom(const Image& other, const Recti& from, Vec2i to, bool onlyVisible) {
    Recti source = from.intersection(other.whole());
    // Clipping on either side keeps each pixel's place: an area of 5 by 5 from (-2, 0), copied to
    // (10, 10), loses two columns, and its first remaining pixel (0, 0) lands on (12, 10).
    Recti target = source.moved(to - from.position).intersection(whole());
    Vec2i back = from.position - to;
    for (int y = target.position.y; y < target.end().y; ++y) {
        if (kind == other.kind && !onlyVisible) {
            copyRow(other, Vec2i(target.position.x, y) + back, {target.position.x, y}, target.size.x);
            continue;
        }
        for (int x = target.position.x; x < target.end().x; ++x) {
            Colour pixel = other.pixel(x + back.x, y + back.y);
            // Visible pixels replace those below, even if half transparent; nothing is blended.
            if (!onlyVisible || pixel.a > 0) setPixel(x, y, pixel);
        }
    }
}

Image Image::part(const Recti& area) const {
    // Places of the area outside this picture keep the zeros of the new one.
    Image part(area.size.x, area.size.y, kind);
    part.copyFrom(*this, area, {});
    return part;
}
