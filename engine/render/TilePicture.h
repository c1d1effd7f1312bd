// Draws a TileLayers, the first layer lowest. A square of 16 x 16 cells is prepared once and kept until one
// of its tiles changes, so large maps cost little time.
//   rocks->layers.set(0, {3, -2}, {5});
#pragma once
#include "engine/render/Drawn.h"
#include "engine/render/TileLayers.h"
#include "engine/render/TileSet.h"

class TilePicture : public Drawn {
    NODE(TilePicture, Drawn)
public:
    TileLayers layers; // may be changed at any time
    Shared<TileSet> tiles;

    Vec2i cellAt(Vec2 own) const { return Vec2i((own / side()).floor()); }
    Vec2 centreOf(Vec2i cell) const { return (Vec2(cell) + Vec2(0.5, 0.5)) * side(); }

    std::optional<Rect> extent() const override;
    void draw(Canvas& canvas) const override;

private:
    struct Place {
        Rect to, uv;
    };
    struct Patch { // all tiles of a square that come from one sheet
        Shared<Texture> texture;
        std::vector<Place> tiles;
    };
    struct Picture {
        uint64_t print = 0; // hash of the tiles that the picture shows
        std::vector<Patch> patches;
    };
    double side() const { return tiles ? tiles->cell : 24; }
    Picture paint(int layer, Vec2i square) const;

    mutable std::vector<std::unordered_map<Vec2i, Picture>> pictures; // kept for each layer and square
    mutable Shared<TileSet> painted;                                  // the `tiles` used for `pictures`
};
