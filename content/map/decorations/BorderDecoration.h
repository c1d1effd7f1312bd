// A plant on a wall of the mine. All start hidden; with each wave more of them appear, while no player sees
// their place.
//   class: BorderDecoration
//   frames: content/map/decorations/grass/floor1     # frames side by side; one is chosen at random
//   randomFlipH: true
//   randX: [-3, 6]                                   # random shift in pixels: lowest value and range
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Sprite.h"

struct DecorPattern;

class BorderDecoration : public Sprite {
    NODE(BorderDecoration, Sprite)
public:
    bool randomFlipH = false;
    Vec2 randX, randY;

    // The piece of wall that the plant fits, and the upper left corner of that piece.
    const DecorPattern* pattern = nullptr;
    Vec2i corner;
    // `root`: the corner for which the plant was chosen. `way`: the number of the choice that was made there,
    // among all plants and positions that cover this corner. With both, a loaded save places the same plant.
    Vec2i root;
    int way = 0;
    std::string biome;
    int waves = 0; // number of waves since it was planted

    void init(Random& dice);
    void flipH();
    void progress() { ++waves; }
    bool isGrown() const;
    void makeVisible();
    void dissolve();

private:
    double visibleAt = 0;
};
