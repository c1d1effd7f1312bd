// Gives goblins their tasks, on the host. No two goblins of a team get the same drop or the same ore; only
// goblins of squads may share a tile. Each goblin stores its own target, so others can have it as soon as
// that goblin gives it up.
#pragma once
#include "content/tarrow/tarrow4/goblins/SurfacePathfinding.h"
#include <optional>

class Carryable;
class Goblin;
class GoblinBurrow;
class Goblins;
class Tile;

class GoblinTaskManager {
public:
    explicit GoblinTaskManager(Goblins& goblins) : goblins(goblins) {}

    void matchPendingTasks(); // gives tasks to the idle goblins in the Kolv's cellar
    // Gives a goblin in the mine its next task: the ore for which it was sent (`pinned`), else a drop, other
    // ore or the way home. Goblins of squads only dig rock. False if there is no task.
    bool requestTask(Goblin& goblin, std::optional<Vec2i> pinned);
    bool sendHome(Goblin& goblin);
    void sendForAWalk(Goblin& goblin);
    bool isOccupied(Vec2i cell, const Goblin* asking) const;
    static bool isOre(const Tile& tile);
    static bool isFree(const Carryable& drop); // goblins may take it, also from carriers that allow it

private:
    using Ways = SurfacePathfinding::Ways;
    struct Ore {
        Vec2i tile;
        GoblinBurrow* hole;
        double way; // cost of the path from the hole
    };
    bool isWanted(int drop, const Goblin* asking) const;
    const Goblin* digger(Vec2i tile, const Goblin* asking) const; // the goblin that digs this tile, or none
    std::vector<Carryable*> looseDrops(const Goblin* asking) const;
    std::vector<Carryable*> floatingInCellar() const;
    GoblinBurrow* holeNear(const Carryable& drop) const;
    std::vector<Ore> oreNear(GoblinBurrow& hole, const Goblin* asking) const;
    // The ore near all holes; a tile may be listed several times.
    std::vector<Ore> oreInReach(const Goblin* asking = nullptr) const;
    int besideDrop(const Carryable& drop) const;
    bool fetch(Goblin& goblin, const Ways& ways);
    bool dig(Goblin& goblin, Vec2i tile, const Ways& ways);
    bool digNearest(Goblin& goblin, const Ways& ways);
    bool digForSquad(Goblin& goblin, const Ways& ways);
    int rank(Vec2i tile, const Goblin& goblin) const;

    Goblins& goblins;
};
