// Everything that lies loose in the mine, the same on every peer. Who wants to change it asks here:
//   Level->drops->network_spawn({.type = "iron", .position = at, .impulse = {0, -40}});
//   Level->drops->network_pickup(drop, playerId);
// What only the host may do, a client does to its own copy alone.
#pragma once
#include "content/map/drops/DropSpawn.h"
#include "engine/scene/Node2D.h"
#include <map>

class Carryable;
class DropSynchronizer;
struct GoblinCarrier;

class Drops : public Node2D {
    NODE(Drops, Node2D)
public:
    DropSynchronizer* synchronizer = nullptr;

    // ---- new ones, in the tree at the end of the step; none if it can't be made ----
    Carryable* network_spawn(const DropSpawn& data); // on the host, for all
    Carryable* local_spawn(const DropSpawn& data);   // for this peer alone

    // ---- from any peer that plays the Tarrow ----
    void network_pickup(Carryable* drop, const std::string& playerId); // who is refused gets no answer
    void network_drop(Carryable* drop, const std::string& playerId);
    void network_drop_from_all(Carryable* drop);
    void network_throw_drop(int uid, Vec2 force);

    // ---- on the host ----
    void network_set_independent(Carryable* drop, bool value);
    void network_set_drop_target(Carryable* drop, Node* target); // which may be the drop itself
    void network_set_other_peers_team_id(Carryable* drop, const std::string& teamId);
    void network_shred(Carryable* drop, const std::string& teamId);
    void network_shrink(Carryable* drop, const std::string& teamId);
    void network_free_drop(int uid);
    void network_hide_drop(Carryable* drop);
    void network_show_drop(Carryable* drop);
    void network_goblin_carry(Carryable* drop, GoblinCarrier* goblin);
    void network_goblin_release(Carryable* drop, GoblinCarrier* goblin);
    void force_visible(int uid, bool visible); // keeps clients up to date however far it is; counts its calls
    void bookOpenCredits();                    // before a save: what is still shrinking has been delivered

    // ---- which there are ----
    using Table = std::map<int, Weak<Carryable>>;
    Carryable* get_drop(int uid) const; // none if there is no such drop
    bool has_drop(int uid) const { return get_drop(uid); }
    Table get_all_drops() const;
    void track_drop(Carryable* drop);
    void load_drop(Node* node);        // of a save
    void bulk_add(const Table& drops); // from the mine before

    void onBuilt() override;
    void physicsStep(double dt) override;
};
