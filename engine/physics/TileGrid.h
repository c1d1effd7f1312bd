// Thousands of fixed square bodies in a grid: the walls of a mine. Other bodies roll along them as along one
// smooth wall; contacts, hits and areas still name the single tile.
//   class Tile : public TileBody { ... };        below a TileGrid it takes the cell at its position
//   if (auto tile = as<Tile>(grid->tile(cell))) tile->hit(dir, damage);
#pragma once
#include "engine/physics/Body.h"
#include "engine/physics/Convex.h"
#include "engine/physics/Ray.h"

class b2Fixture;
class Solver;
class Space;
class TileBody;

class TileGrid : public Node2D {
    NODE(TileGrid, Node2D)
public:
    double tileSize = 24; // pixels; set it before the first tile is added

    TileBody* tile(Vec2i cell) const; // nullptr where the cell is open
    TileBody* tileAt(Vec2 global) const { return tile(cellAt(global)); }
    Vec2i cellAt(Vec2 global) const;
    Vec2 centreOf(Vec2i cell) const; // place in the world
    // A short move toward the nearest open cell, for a body stuck in the rock; zero in the open.
    Vec2 wayOut(Vec2 from, uint32_t mask = ALL_LAYERS) const;

protected:
    void onPlaced() override;
    void onPresence() override;

private:
    friend class Physics;
    friend class Space;
    friend class TileBody;

    bool put(TileBody& tile);
    void take(TileBody& tile);
    TileBody*& slot(Vec2i cell);
    bool raiseWalls(Solver& solver); // false if nothing has changed
    void raiseWall(TileBody& tile, Solver& solver);
    void cast(const Ray& ray, Hit& nearest) const;
    template <class Call> void within(const Rect& box, Call call) const;

    Vec2 origin; // the middle of cell (0, 0) in the world
    Recti area;  // the cells that `cells` has room for
    std::vector<TileBody*> cells;
    std::vector<Vec2i> changed; // cells whose walls have to be rebuilt
};

// One tile of the grid; its position is the middle of its square. It needs no Shape.
class TileBody : public Body {
    NODE(TileBody, Body)
public:
    Kind kind() const override { return Kind::Tile; }

    Vec2i cell() const { return ownCell; }
    bool isOff() const { return off; } // true: nothing collides with it
    void setOff(bool off);

protected:
    void onPlaced() override;
    void onPresence() override;
    void onLayersChanged() override;
    void onSurfaceChanged() override;

private:
    friend class TileGrid;
    void update();

    TileGrid* grid = nullptr; // nullptr outside a grid
    Vec2i ownCell;
    b2Fixture* sides[4] = {}; // its sides toward open cells, in the solver
    uint16_t neighbours = 0;  // the neighbours for which `sides` were made, to notice changes
    bool off = false;
};

template <class Call> void TileGrid::within(const Rect& box, Call call) const {
    Vec2i from = cellAt(box.position).max(area.position), to = cellAt(box.end()).min(area.end() - Vec2i::ONE);
    Vec2 size(tileSize, tileSize);
    for (int y = from.y; y <= to.y; ++y)
        for (int x = from.x; x <= to.x; ++x)
            if (TileBody* found = tile({x, y}))
                call(*found, Convex::box({centreOf({x, y}) - size / 2, size}));
}
