/*
 * Keeps the mine's state in six small images in memory, each paired with a texture. create has to
 * come first, as it sets the size on which pixelOf relies and makes the textures. Changes to cells
 * are turned into pixels and written through Picture::set, which widens a dirty rectangle; nothing
 * reaches a texture until upload sends that rectangle and empties it. give hands textures to the
 * materials, and is needed again after another create, which replaces them.
 */
#include "content/map/MapPictures.h"
#include "engine/render/Material.h"
#include <span>

namespace {
// How far rock is visible around open cells, at first and with an upgrade.
constexpr int NEAR_CELLS = 1, FAR_CELLS = 2;
const Colour NO_DAMAGE{0, 0, 0, 1};

bool isInside(const Image& image, Vec2i pixel) {
    return pixel.x >= 0 && pixel.y >= 0 && pixel.x < image.width() && pixel.y < image.height();
}
} // namespace

void MapPictures::Picture::set(Vec2i pixel, const Colour& colour) {
    if (!isInside(image, pixel)) return;
    image.setPixel(pixel.x, pixel.y, colour);
    Recti one(pixel, {1, 1});
    // One rectangle spans all changes, so two distant pixels cause everything between them to be
    // sent too.
    dirty = dirty.empty() ? one : dirty.merged(one);
}
void MapPictures::Picture::fill(Vec2i cell, const Colour& colour) {
    // With scale 2, cell (3, 1) covers the pixels from (6, 2) to (7, 3).
    for (int y = 0; y < scale; ++y)
        for (int x = 0; x < scale; ++x) set(cell * scale + Vec2i(x, y), colour);
}
void MapPictures::Picture::upload() {
    if (dirty.empty()) return;
    texture->update(image.part(dirty), dirty.position);
    dirty = {};
}

void MapPictures::create(Vec2i sizeInCells) {
    size = sizeInCells;
    auto make = [&](Picture& picture, int scale, Image::Format format, const Colour& colour) {
        picture.scale = scale;
        picture.image = Image(size.x * scale, size.y * scale, format);
        picture.image.fill(colour);
        picture.texture = Texture::of(picture.image);
        // The texture was just made from the filled image, so nothing is waiting to be sent.
        picture.dirty = {};
    };
    make(hole, edgeScaling, Image::Format::Rgb, Colour::BLACK);
    make(falloff, 1, Image::Format::Rgb, Colour::BLACK);
    make(damage, 2, Image::Format::Rgba, NO_DAMAGE);
    make(cave, 1, Image::Format::Rgb, Colour::BLACK);
    make(noise, 1, Image::Format::Rgb, Colour::WHITE);
    make(biome, 1, Image::Format::Rgb, Colour::BLACK);
}

void MapPictures::removeCell(Vec2i cell, int revealDistance) {
    Vec2i pixel = pixelOf(cell);
    hole.fill(pixel, Colour::WHITE);
    // Red and green are set independently, so each write keeps the other channel as it was.
    falloff.set(pixel, {1, falloff.image.pixel(pixel.x, pixel.y).g, 0});
    int far = revealDistance > 1 ? FAR_CELLS : NEAR_CELLS;
    for (int y = -far; y <= far; ++y)
        for (int x = -far; x <= far; ++x) {
            Vec2i beside = pixel + Vec2i(x, y);
            // The + 1 rounds the area off: distance 1 takes all 9 cells with the diagonals,
            // distance 2 takes 21 of 25, without the corners, as 4 + 4 > 5.
            if (x * x + y * y <= far * far + 1)
                falloff.set(beside, {falloff.image.pixel(beside.x, beside.y).r, 1, 0});
        }
    if (!isInside(falloff.image, pixel)) return;

    // The cell's cracks are removed with it, also those on the sides that it shared with its neighbours.
    damage.fill(pixel, NO_DAMAGE);
    for (int i = 0; i < 2; ++i) {
        // For pixel (5, 4) these are (12, 8) and (12, 9) on the right, (10, 10) and (11, 10)
        // below. Only the shared side's channel is cleared; the neighbours keep their other
        // cracks.
        Vec2i right = pixel * 2 + Vec2i(2, i), below = pixel * 2 + Vec2i(i, 2);
        Colour r = damage.image.pixel(right.x, right.y), b = damage.image.pixel(below.x, below.y);
        damage.set(right, {0, r.g, r.b});
        damage.set(below, {b.r, 0, b.b});
    }
}

bool MapPictures::showCell(Vec2i cell) {
    if (cell.y < -1) return false;
    Vec2i pixel = pixelOf(cell);
    falloff.set(pixel, {1, falloff.image.pixel(pixel.x, pixel.y).g, 0});
    return true;
}

void MapPictures::crack(Vec2i cell, double share, Vec2 direction) {
    // The slightest damage already shows at about 0.33, half gives about 0.65 and full damage 1.
    // Zero is handled apart, so that an unhurt tile shows none.
    double value = share == 0 ? 0 : std::pow(clamp(0.4 + 0.6 * share, 0, 1), 1.2);
    Vec2i origin = pixelOf(cell) * 2, side;
    // The longer axis decides the side; a tie counts as vertical. Without a direction only the
    // cell's blue changes. A direction of (1, 0.2) gives the right side, which is written as red
    // two pixels further on.
    if (direction != Vec2())
        side = std::fabs(direction.x) > std::fabs(direction.y) ? Vec2i(int(sign(direction.x)), 0)
                                                               : Vec2i(0, int(sign(direction.y)));
    for (int y = 0; y < 2; ++y)
        for (int x = 0; x < 2; ++x) {
            Vec2i own = origin + Vec2i(x, y);
            Colour colour = damage.image.pixel(own.x, own.y);
            damage.set(own, {colour.r, colour.g, value});
            if (side == Vec2i()) continue;
            // A cell's right and lower sides are stored as the left and upper sides of its neighbours.
            Vec2i edge = own + Vec2i(side.x > 0 ? 2 : 0, side.y > 0 ? 2 : 0);
            Colour there = damage.image.pixel(edge.x, edge.y);
            damage.set(edge, side.x != 0 ? Colour(value, there.g, there.b) : Colour(there.r, value, there.b));
        }
}

void MapPictures::upload() {
    for (Picture* picture : {&hole, &falloff, &damage, &cave, &noise, &biome}) picture->upload();
}

void MapPictures::give(Material& foreground, Material& background) const {
    for (Material* material : {&foreground, &background}) material->set("base_scale", Vec2(size * 24) / 3768);
    foreground.set("damage_map", damage.texture);
    background.set("cave_map", cave.texture);
}
