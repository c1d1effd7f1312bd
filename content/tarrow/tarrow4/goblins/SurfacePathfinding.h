// The faces of the rock on which goblins walk, climb and jump, and the paths over them.
//   auto ways = surfaces.waysFrom(surfaces.getClosestSurface(map, from), 400);
//   if (ways.reach(goal)) path = surfaces.path(ways, goal);
#pragma once
#include "engine/math/Vec2.h"
#include <array>
#include <cstdint>
#include <limits>
#include <vector>

class Map;
class SaveRecord;

enum SurfaceType : uint8_t { FLOOR_TOP, WALL_LEFT, WALL_RIGHT, VINE_CENTER };

struct PathNode {
    Vec2 position;
    Vec2i cell; // the open cell beside the surface
    SurfaceType type = FLOOR_TOP;
    bool isJump = false; // it is reached by a jump from the previous node
    void keep(SaveRecord& save);
    Vec2i support(int down) const; // the rock that supports it; for a vine its own cell
};
using SurfacePath = std::vector<PathNode>;

class SurfacePathfinding {
public:
    static constexpr int NOWHERE = -1;
    static constexpr double JUMP_COST = 72; // added to the length of the jump

    // Reads the mine. `down` is 1, or -1 in worlds with inverse gravity.
    void rebuildFromMap(const Map& map, const std::vector<Vec2i>& vines, int down);
    int size() const { return int(surfaces.size()); }
    const PathNode& operator[](int surface) const { return surfaces[size_t(surface)]; }

    int at(Vec2i cell, SurfaceType type) const;
    int getClosestSurface(const Map& map, Vec2 position) const; // searches the cells around the position
    // Surfaces from which a goblin can dig the tile.
    std::vector<int> findAllSurfacesAdjacentToTile(Vec2i tile) const;
    // Surfaces from which a goblin can enter the hole.
    std::vector<int> getHoleAdjacentSurfaces(Vec2i cell) const;

    // The cheapest paths from one surface to all others, up to a length in pixels. If there is a goal, the
    // search ends there.
    class Ways {
    public:
        bool reach(int surface) const { return surface != NOWHERE && cost(surface) < UNKNOWN; }
        double cost(int surface) const { return steps[size_t(surface)].cost; }

    private:
        friend SurfacePathfinding;
        static constexpr double UNKNOWN = std::numeric_limits<double>::infinity();
        struct Step {
            double cost = UNKNOWN, length = 0;
            int from = NOWHERE;
            bool isJump = false;
        };
        std::vector<Step> steps;
    };
    Ways waysFrom(int start, double longest, int goal = NOWHERE) const;
    SurfacePath path(const Ways& ways, int goal) const; // contains both ends and all corners

private:
    enum Kind : uint8_t { Unknown, Open, Solid };
    struct Edge {
        int to;
        float length;
        bool isJump;
    };
    struct Cell {
        Kind kind = Unknown;
        std::array<int, 4> surfaces{NOWHERE, NOWHERE, NOWHERE, NOWHERE};
    };
    const Cell& look(Vec2i cell) const;
    bool isOpen(Vec2i cell) const { return look(cell).kind == Open; }
    bool isSolid(Vec2i cell) const { return look(cell).kind == Solid; }
    void readMine(const Map& map);
    void add(Vec2i cell, SurfaceType type, Vec2 position);
    void join(int from, Vec2i cell, SurfaceType type, bool isJump);
    void joinWalks(int from);
    void joinJumps(int from);

    int down = 1;
    Vec2i corner, extent; // of the grid
    std::vector<Cell> grid;
    std::vector<PathNode> surfaces;
    std::vector<std::vector<Edge>> edges; // reused, to save memory allocations
};
