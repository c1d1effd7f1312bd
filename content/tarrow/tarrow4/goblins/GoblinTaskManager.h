// Who does what, on the host. No two goblins of a team are after the same thing: what each of them is after
// stands in itself, so whoever drops a task has given it free.
#pragma once
#include "content/tarrow/tarrow4/goblins/SurfacePathfinding.h"
#include <optional>

class Carryable;
class Goblin;
class GoblinBurrow;
class Goblins;

class GoblinTaskManager {
public:
    explicit GoblinTaskManager(Goblins& goblins) : goblins(goblins) {}

    void match_pending_tasks(); // for those who are idle in the cellar
    // For one in the mine; false if there is nothing. A tile that it was sent for comes first.
    bool request_task(Goblin& goblin, std::optional<Vec2i> pinned);
    bool sendHome(Goblin& goblin);
    void sendForAWalk(Goblin& goblin);
    bool isOccupied(Vec2i cell, const Goblin* asking) const;
    static bool isFree(const Carryable& drop); // nobody has it, and it is on no way of its own

private:
    using Ways = SurfacePathfinding::Ways;
    struct Ore {
        Vec2i tile;
        GoblinBurrow* hole;
        double way; // from the hole
    };
    bool isWanted(int drop, const Goblin* asking) const;
    const Goblin* digger(Vec2i tile, const Goblin* asking) const; // none: nobody
    std::vector<Carryable*> looseDrops(const Goblin* asking) const;
    std::vector<Carryable*> floatingInCellar() const;
    GoblinBurrow* holeNear(const Carryable& drop) const;
    std::vector<Ore> oreNear(GoblinBurrow& hole, const Goblin* asking) const;
    std::vector<Ore> oreInReach(const Goblin* asking = nullptr) const; // of any hole, perhaps of several
    int besideDrop(const Carryable& drop) const;
    bool fetch(Goblin& goblin, const Ways& ways);
    bool dig(Goblin& goblin, Vec2i tile, const Ways& ways);
    bool digNearest(Goblin& goblin, const Ways& ways);
    bool digForSquad(Goblin& goblin, const Ways& ways);
    int rank(Vec2i tile, const Goblin& goblin) const;

    Goblins& goblins;
};
