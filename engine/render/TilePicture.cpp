/*
 * Draws the tile grid from prepared squares. `draw` goes through the filled squares of each layer,
 * skips those out of sight, and lets `paint` prepare a square again when its print no longer
 * matches. A prepared square holds its quads grouped by texture, so drawing it needs no lookup of
 * tiles or sheets.
 */
#include "engine/render/TilePicture.h"
#include "engine/render/Canvas.h"

REGISTER(TilePicture, c) { c.field("tiles", &TilePicture::tiles); }

std::optional<Rect> TilePicture::extent() const {
    Recti used = layers.usedRect();
    double over = 0; // pixels by which the largest tiles reach beyond their cells
    // Frames of 32 pixels on cells of 24 reach (32 - 24) / 2 = 4 pixels beyond them on each side.
    if (tiles)
        for (auto& [number, sheet] : tiles->sources)
            over = std::max(over, (std::max(sheet->frameSize.x, sheet->frameSize.y) - side()) / 2);
    return Rect(Vec2(used.position) * side(), Vec2(used.size) * side()).grown(over);
}

// Needs `tiles`; `draw` returns early without it.
TilePicture::Picture TilePicture::paint(int layer, Vec2i square) const {
    Picture picture{layers.print(layer, square), {}};
    for (int i = 0; i < TileLayers::SQUARE_SIDE * TileLayers::SQUARE_SIDE; ++i) {
        Vec2i cell = square * TileLayers::SQUARE_SIDE +
                     Vec2i(i % TileLayers::SQUARE_SIDE, i / TileLayers::SQUARE_SIDE);
        auto tile = layers.at(layer, cell);
        auto source = tiles->sources.find(tile.source);
        if (source == tiles->sources.end()) continue;
        const Sheet& sheet = *source->second;
        Vec2 size(sheet.frameSize), whole(sheet.texture->size());
        Rect from(Vec2(tile.atlas) * size, size);
        // Skips tiles whose frame would lie outside the sheet.
        if (size.x <= 0 || size.y <= 0 || !Rect({}, whole).contains(from)) continue;

        auto patch = std::ranges::find(picture.patches, sheet.texture, &Patch::texture);
        if (patch == picture.patches.end()) patch = picture.patches.insert(patch, {sheet.texture, {}});
        // The second rectangle is in fractions of the sheet: column 2 of 24 pixel frames in a
        // sheet 96 wide starts at 48 / 96 = 0.5.
        patch->tiles.push_back({{centreOf(cell) - size / 2, size}, {from.position / whole, size / whole}});
    }
    return picture;
}

void TilePicture::draw(Canvas& canvas) const {
    if (!tiles) return;
    if (painted != tiles) pictures.clear();
    painted = tiles;
    pictures.resize(size_t(layers.layerCount()));

    for (int layer = 0; layer < layers.layerCount(); ++layer) {
        auto& kept = pictures[size_t(layer)];
        auto squares = layers.squares(layer);
        // More pictures than filled squares means that some squares were emptied; their print is
        // now 0.
        if (kept.size() > squares.size())
            std::erase_if(kept, [&](auto& entry) { return !layers.print(layer, entry.first); });
        for (Vec2i square : squares) {
            double reach = TileLayers::SQUARE_SIDE * side();
            // Grown by one cell, so that large tiles reaching out of a square just off the edge
            // still appear.
            if (!canvas.shows(Rect(Vec2(square) * reach, Vec2(reach, reach)).grown(side()))) continue;
            Picture& picture = kept[square];
            // A new picture has print 0, which no listed square has, so it is painted at once.
            if (picture.print != layers.print(layer, square)) picture = paint(layer, square);
            for (auto& patch : picture.patches)
                for (auto& tile : patch.tiles) canvas.quad(patch.texture, tile.to, tile.uv, {});
        }
    }
}
