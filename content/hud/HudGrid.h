// Which cells of a HUD are taken, and the frame around them. (0, 0) is the corner; columns count to the
// right, rows above it are negative.
#pragma once
#include "engine/render/Drawn.h"
#include <set>

class HudGrid : public Drawn {
    NODE(HudGrid, Drawn)
public:
    static constexpr int COLUMNS = 20, ROWS = 20;
    static constexpr double CELL = 6; // pixels

    void clear();
    // The lower left cell for an element of that size, near the corner as its weights want it.
    Vec2i placeFor(Vec2i size, Vec2 weights) const;
    void take(Vec2i at, Vec2i size);
    void drawFrame();   // after the last one was placed
    int height() const; // in rows, with the one below the corner
    int width() const;  // in columns

    void draw(Canvas& canvas) const override;

private:
    bool isFree(Vec2i at, Vec2i size) const;
    struct Corner {
        Vec2i at;  // the cell up left of it
        int frame; // by which of its four cells are taken
    };
    std::set<Vec2i> taken;
    std::vector<Corner> corners;
};
