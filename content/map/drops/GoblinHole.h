// Where goblins come out of the rock. Who makes holes and calls them needs no more of them than this.
#pragma once
#include "engine/scene/Node.h"

class Tarrow;

// A Node2D in the groups "goblin_holes" and, of a team, "team1-goblin_holes".
struct GoblinHole {
    enum HoleState : uint8_t { INCOMPLETE, DUG_OUT };
    virtual ~GoblinHole() = default;
    bool is_entrance_hole = false;
    bool _dig_animation_pending = false; // it has had its last punch
    HoleState hole_state = INCOMPLETE;
    int punch_count = 0;

    virtual void receive_punch() = 0; // by its player's peer; the others are told
    virtual void pulse() {}           // it shakes
};

// Also the GoblinManager below a team's Kolv.
struct GoblinCaller {
    virtual ~GoblinCaller() = default;
    virtual void spawn_hole(const std::string& playerId, Vec2 position) = 0; // on all peers, perhaps later
    struct SquadContext {
        Weak<Node> hole;
        int remaining = 0; // goblins that are still to come out of it
    };
    virtual std::vector<SquadContext> get_squad_data(const std::string& playerId) const = 0;
    virtual void network_trigger_squad(Tarrow* tarrow, Node* hole) = 0; // the host checks it again
};
