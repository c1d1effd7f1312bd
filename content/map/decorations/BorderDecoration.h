// A plant on a wall of the mine. It starts hidden and appears some waves later, while no player sees its
// place.
//   class: BorderDecoration
//   frames: content/map/decorations/grass/floor1     # frames side by side; one is chosen at random
//   randomFlipH: true
//   randX: [-3, 6]                                   # moved by -3 and up to 6 pixels more
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Sprite.h"

struct DecorPattern;

class BorderDecoration : public Sprite {
    NODE(BorderDecoration, Sprite)
public:
    bool randomFlipH = false;
    Vec2 randX, randY;

    // The pattern by which it was placed, and the corner at its upper left.
    const DecorPattern* pattern = nullptr;
    Vec2i corner;
    // The corner for which it was chosen, and the number of the placement over it that was used, counted over
    // all patterns of the biome.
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
