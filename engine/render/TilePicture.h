// Shows cells in layers, the first one lowest. What has not changed since the last picture costs next to
// nothing, however many cells there are.
//   rocks->layers.set(0, {3, -2}, {5});
#pragma once
#include "engine/render/Drawn.h"
#include "engine/render/TileLayers.h"
#include "engine/render/TileSet.h"

class TilePicture : public Drawn {
    NODE(TilePicture, Drawn)
public:
    TileLayers layers; // write to it at will
    Shared<TileSet> tiles;

    Vec2i cellAt(Vec2 own) const { return Vec2i((own / side()).floor()); }
    Vec2 centreOf(Vec2i cell) const { return (Vec2(cell) + Vec2(0.5, 0.5)) * side(); }

    std::optional<Rect> extent() const override;
    void draw(Canvas& canvas) const override;

private:
    struct Place {
        Rect to, uv;
    };
    struct Patch { // all tiles of one sheet in a square of cells
        Shared<Texture> texture;
        std::vector<Place> tiles;
    };
    struct Picture {
        uint64_t print = 0; // of the square as it was then
        std::vector<Patch> patches;
    };
    double side() const { return tiles ? tiles->cell : 24; }
    Picture paint(int layer, Vec2i square) const;

    mutable std::vector<std::unordered_map<Vec2i, Picture>> pictures; // by layer and square
    mutable Shared<TileSet> painted;                                  // with these tiles
};
