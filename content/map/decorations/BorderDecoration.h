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
    // From these two, a loaded save finds the same plant again. `root`: the corner that was to get a plant.
    // `way`: the number of the attempt that succeeded, as several plants and positions are tried there.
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
