/*
 * Turns a grid into a picture with one square of pixels per cell and draws it as a single quad
 * over the mine's area. showMap() stores a finished texture, so it has to be called again when the
 * grid has changed.
 */
#include "content/map/MapDataView.h"
#include "engine/render/Canvas.h"

REGISTER(MapDataView, c) {}

namespace {
constexpr const char* LAYER_COLOURS[] = {"#7d8799", "#5c9a6c", "#b08a45", "#a85a66", "#5577b5"};

Colour colourOf(const MapData& map, Vec2i cell, MineLayers shown) {
    int resource = map.getResourcev(cell);
    // Without ore, chambers and caves are also painted as plain rock; open cells and the border
    // keep their colours.
    if (!shown.ore && resource != TILE_EMPTY && resource != TILE_BORDER) resource = TILE_DIRT_START;
    switch (resource) {
    case TILE_EMPTY:
        return map.getHardnessv(cell) < 0 ? Colour::fromHex("#20242c") : Colour::fromHex("#000000");
    case TILE_IRON: return Colour::fromHex("#ff7a3c");
    case TILE_WATER: return Colour::fromHex("#4fd4ff");
    case TILE_SAND: return Colour::fromHex("#ffe66d");
    case TILE_BORDER: return Colour::fromHex("#3a3f4a");
    case TILE_DIRT_START: break;
    default: // chambers and caves
        return Colour::fromHex("#ff4fd8");
    }
    size_t biome = shown.biomes ? size_t(map.getBiomev(cell)) : 0;
    // The colours repeat after five layers: layer 6 looks like layer 1.
    Colour layer = Colour::fromHex(LAYER_COLOURS[biome % std::size(LAYER_COLOURS)]);
    // Hardness 2 darkens the colour by 0.34.
    return shown.hardness ? layer.darkened(0.17 * map.getHardnessv(cell)) : layer;
}
} // namespace

Image pictureOf(const MapData& map, int pixelsPerCell, MineLayers shown) {
    // The used area may start at negative cells, so its position is added to each lookup while the
    // picture counts from 0.
    Recti area = map.getUsedRect();
    Image image(area.size.x * pixelsPerCell, area.size.y * pixelsPerCell, Image::Format::Rgb);
    for (int y = 0; y < area.size.y; ++y)
        for (int x = 0; x < area.size.x; ++x)
            image.fill({x * pixelsPerCell, y * pixelsPerCell, pixelsPerCell, pixelsPerCell},
                       colourOf(map, area.position + Vec2i(x, y), shown));
    return image;
}

void MapDataView::showMap(const MapData& map) {
    Recti used = map.getUsedRect();
    picture = Texture::of(pictureOf(map));
    area = {Vec2(used.position * TILE_SIZE), Vec2(used.size * TILE_SIZE)};
}

void MapDataView::draw(Canvas& canvas) const { canvas.quad(picture, area, {0, 0, 1, 1}, Colour::WHITE); }
