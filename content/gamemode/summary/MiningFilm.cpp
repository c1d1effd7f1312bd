/*
 * Turns a mine and the list of its dug cells into an animated GIF. Pictures are kept as numbers
 * into one shared colour table, and numbered adds the colours of the land, the caption and the
 * frame to it. make draws the whole mine once, enlarges it, adds the caption and the frame, and
 * then writes small pictures that cover just the newly dug cells. The table must hold the entries
 * of ColorIdx, in their order, before a picture is numbered.
 */
#include "content/gamemode/summary/MiningFilm.h"
#include "engine/render/Gif.h"
#include <algorithm>
#include <cmath>

namespace {
// Pixels are stored as uint8_t, so a number above 255 wouldn't fit.
constexpr size_t MOST_COLOURS = 256;
// The squared distance, without alpha. The limit of 1e-4 in numberOf thus means a distance of
// 0.01.
double apart(const Colour& a, const Colour& b) {
    Colour way = a - b;
    return double(way.r) * way.r + double(way.g) * way.g + double(way.b) * way.b;
}
} // namespace

// ---- pictures whose pixels are numbers of colours ----

void Cells::put(const Cells& picture, Vec2i place) {
    // The bounds clip the picture on all sides, as at doesn't check its arguments. A picture 321
    // wide, put at x = -100 into one 40 wide, is read from column 100 to 139.
    for (int y = std::max(0, -place.y); y < std::min(picture.height(), height() - place.y); ++y)
        for (int x = std::max(0, -place.x); x < std::min(picture.width, width - place.x); ++x)
            if (auto colour = picture.at(x, y); colour != MiningFilm::Transparent)
                at(place.x + x, place.y + y) = colour;
}
Cells Cells::enlarged(int by) const {
    Cells large{width * by, std::vector<uint8_t>(colours.size() * size_t(by * by))};
    for (int y = 0; y < large.height(); ++y)
        for (int x = 0; x < large.width; ++x) large.at(x, y) = at(x / by, y / by);
    return large;
}

MiningFilm::ColorIdx MiningFilm::numberOf(int resource) {
    switch (resource) {
    case TILE_EMPTY: return Background;
    case TILE_BORDER: return Border;
    case TILE_RELIC:
    case TILE_RELIC_SWITCH: return Relic;
    case TILE_GADGET:
    case TILE_SUPPLEMENT: return Gadget;
    case TILE_IRON: return Iron;
    case TILE_SAND: return Kobalt;
    case TILE_WATER: return Water;
    case TILE_NEST:
    case TILE_CAVE: return Hole;
    default: return Stone;
    }
}

// The number of a colour. A new colour is added to the table; once that is full, the nearest one is used.
uint8_t MiningFilm::numberOf(const Colour& colour) {
    constexpr double SAME_COLOUR_DISTANCE = 1e-4;
    // The entry for Transparent is never chosen by its colour, or solid pixels of a similar colour
    // would vanish from the film.
    auto nearest = std::ranges::min_element(colours, {}, [&](const Colour& each) {
        return &each == &colours[Transparent] ? INFINITY : apart(each, colour);
    });
    if (apart(*nearest, colour) < SAME_COLOUR_DISTANCE || colours.size() >= MOST_COLOURS)
        return uint8_t(nearest - colours.begin());
    colours.push_back(colour);
    return uint8_t(colours.size() - 1);
}
Cells MiningFilm::numbered(const Image& image) {
    Cells cells{image.width(), {}};
    cells.addRows(image.height(), Transparent);
    // Pixels that are at most half opaque stay Transparent, as a pixel here is either drawn or
    // left out.
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (Colour colour = image.pixel(x, y); colour.a > 0.5) cells.at(x, y) = numberOf(colour);
    return cells;
}

// ---- the mine ----

Cells MiningFilm::mineBelowSurface(const MapData& shown) {
    // The area comes from the original mine and not from the map to be shown, so pictures of both
    // maps have the same size and fit placeOf.
    Recti area = mine.getUsedRect();
    Cells cells{area.size.x, {}};
    cells.addRows(HEADER_DRAW_OFFSET + area.size.y, Background);
    constexpr int KOLV_COLUMN = 1;
    // Puts the middle of the land above column 1 of the map. If the area starts at x = -20, the
    // land is put at 1 + 20 - 160 = -139, so its pixel 160 lands on column 21, just where placeOf
    // puts map column 1.
    cells.put(numbered(surface), {KOLV_COLUMN - area.position.x - surface.width() / 2, 0});
    for (Vec2i cell : shown.getUsedHardnessCells())
        if (area.contains(cell)) {
            Vec2i place = placeOf(Vec2(cell));
            cells.at(place.x, place.y) = numberOf(shown.getResourcev(cell));
        }
    return cells;
}
Vec2i MiningFilm::placeOf(Vec2 cell) const {
    return Vec2i(cell) - mine.getUsedRect().position + Vec2i(0, HEADER_DRAW_OFFSET);
}

// Puts a frame around a picture. The frame's corners stay as they are; the middle of each edge is repeated.
Cells MiningFilm::framed(const Cells& picture) {
    Cells edge = numbered(frame), whole{picture.width + 2 * BORDER_SIZE, {}};
    whole.addRows(picture.height() + 2 * BORDER_SIZE, Background);
    // Finds the frame's pixel for a position. With a frame 96 wide and a result 384 wide, 10 stays
    // 10, 200 becomes 48 and 383 becomes 95. The frame must measure at least BORDER_SIZE each way.
    auto from = [](int at, int length, int source) {
        return at < BORDER_SIZE ? at : at >= length - BORDER_SIZE ? source - (length - at) : source / 2;
    };
    for (int y = 0; y < whole.height(); ++y)
        for (int x = 0; x < whole.width; ++x)
            whole.at(x, y) =
                edge.at(from(x, whole.width, edge.width), from(y, whole.height(), edge.height()));
    whole.put(picture, {BORDER_SIZE, BORDER_SIZE});
    return whole;
}

// ---- the film ----

Bytes MiningFilm::make(std::atomic<double>& progress, const std::atomic<bool>& aborted) {
    Recti area = mine.getUsedRect();
    // Cells outside the area have no place in the picture. This changes the film's own list, so a
    // caller who still needs all events must pass a copy.
    std::erase_if(events, [&](auto& event) { return !area.contains(Vec2i(event.coord)); });
    if (events.empty()) return {};
    progress = 0.01;
    // The mine is enlarged before the caption and the frame are added, so those two keep their own
    // size in pixels.
    Cells first = mineBelowSurface(mine).enlarged(UPSCALE_FACTOR);
    int below = first.height();
    first.addRows(caption.height(), Background);
    first.put(numbered(caption), {first.width - caption.width(), below});
    first = framed(first);
    if (aborted) return {};

    // The colour table is complete only now, after the land, caption and frame were numbered.
    // Later frames need just Mined and Transparent.
    GifWriter film({first.width, first.height()}, colours, Transparent);
    film.add(first.colours, {0, 0, first.width, first.height()}, FIRST_FRAME_SECONDS);
    std::vector<Vec2i> dug; // cells that were dug since the film's last frame
    // Needs at least one dug cell. The frame covers the smallest rectangle around them, and its
    // Transparent pixels let the earlier picture show through.
    auto addFrame = [&](double shown) {
        Recti part(dug[0], Vec2i(1, 1));
        for (Vec2i cell : dug) part = part.merged({cell, Vec2i(1, 1)});
        Cells cells{part.size.x, {}};
        cells.addRows(part.size.y, Transparent);
        for (Vec2i cell : dug) cells.at(cell.x - part.position.x, cell.y - part.position.y) = Mined;
        // Cell (25, 11) of the picture starts at pixel (232, 120): eight pixels for each cell,
        // plus 32 for the frame.
        film.add(
            cells.enlarged(UPSCALE_FACTOR).colours,
            {part.position * UPSCALE_FACTOR + Vec2i(BORDER_SIZE, BORDER_SIZE), part.size * UPSCALE_FACTOR},
            shown);
        dug.clear();
    };
    double end = events[0].time + RUN_SECONDS_PER_FRAME;
    for (size_t i = 0; i < events.size(); ++i) {
        if (aborted) return {};
        // Expects events in order of time. With events at 0, 2, 4 and 9 seconds, the first frame
        // gets 0 and 2, and the new limit is 7. The event at 9 is the last, so it joins 4 in the
        // closing frame instead of starting its own.
        if (events[i].time > end && i + 1 < events.size()) {
            addFrame(FRAME_DELAY);
            end = events[i].time + RUN_SECONDS_PER_FRAME;
        }
        dug.push_back(placeOf(events[i].coord));
        progress = std::min(0.99, double(i + 1) / double(events.size()));
    }
    addFrame(LAST_FRAME_SECONDS);
    return film.finish();
}
