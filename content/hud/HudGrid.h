// The grid of a HUD: it knows the taken cells and draws the frame around them. (0, 0) is the cell in the
// lower left corner of the view; columns count to the right, and the rows above it are negative.
#pragma once
#include "engine/render/Drawn.h"
#include <set>

class HudGrid : public Drawn {
    NODE(HudGrid, Drawn)
public:
    static constexpr int COLUMNS = 20, ROWS = 20;
    static constexpr double CELL_SIZE = 6; // pixels

    void clear();
    // Finds a place for an element near the corner, and returns its lower left cell. The larger a weight, the
    // less the element moves away from the corner to the right (x) or upward (y).
    Vec2i placeFor(Vec2i size, Vec2 weights) const;
    void take(Vec2i at, Vec2i size);
    void drawFrame();   // call this after the last element was placed
    int height() const; // in rows; also counts the hidden row below the screen's edge
    int width() const;  // in columns

    void draw(Canvas& canvas) const override;

private:
    bool isFree(Vec2i at, Vec2i size) const;
    struct Corner {
        Vec2i at;  // the cell to the upper left of this corner
        int frame; // chooses the picture: a bit for each taken cell of the four around it
    };
    std::set<Vec2i> taken;
    std::vector<Corner> corners;
};
