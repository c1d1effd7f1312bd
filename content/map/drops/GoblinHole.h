// Interfaces of the holes through which goblins come out of the rock, for code that creates holes and calls
// goblins.
#pragma once
#include "engine/scene/Node.h"

class Tarrow;

// A hole: a Node2D in the groups "goblin_holes" and "team1-goblin_holes".
struct GoblinHole {
    enum HoleState : uint8_t { INCOMPLETE, DUG_OUT };
    virtual ~GoblinHole() = default;
    bool isEntranceHole = false;
    bool digAnimationPending = false; // true from the last punch that it needs until it is dug open
    HoleState holeState = INCOMPLETE;
    int punchCount = 0;

    virtual void receivePunch() = 0; // called on the player's peer, and then on the host
    virtual void pulse() {}          // shakes the hole
};

// Creates holes and calls goblins. A team's `Goblins`, a child of its Kolv, implements this.
struct GoblinCaller {
    virtual ~GoblinCaller() = default;
    // Asks the host for a hole, which then appears on all peers.
    virtual void spawnHole(const std::string& playerId, Vec2 position) = 0;
    struct SquadContext {
        Weak<Node> hole;
        int remaining = 0; // goblins that still have to come out of this hole
    };
    // The player's squads. On clients the entries are empty, and only their number counts.
    virtual std::vector<SquadContext> getSquadData(const std::string& playerId) const = 0;
    // Asks the host to call goblins out of the hole. The host may refuse.
    virtual void networkTriggerSquad(Tarrow* tarrow, Node* hole) = 0;
};
