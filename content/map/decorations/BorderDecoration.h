// One plant on a wall of the mine. It comes hidden and shows itself some waves later, while nobody looks.
//   class: BorderDecoration
//   frames: content/map/decorations/grass/floor1     # side by side, one of them is drawn by lot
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

    const DecorPattern* pattern = nullptr; // that it was placed by, and the corner at its upper left
    Vec2i corner;
    Vec2i root; // the corner that it was drawn for, and which way to stand over it was taken of all in its
                // biome
    int way = 0;
    std::string biome;
    int waves = 0; // that have passed

    void init(Random& dice);
    void flipH();
    void progress() { ++waves; }
    bool isGrown() const;
    void makeVisible();
    void dissolve();

private:
    double visibleAt = 0;
};
