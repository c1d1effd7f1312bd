// Everything that lies loose in the mine, the same on every peer. All changes go through this class:
//   Level->drops->network_spawn({.type = "iron", .position = at, .impulse = {0, -40}});
//   Level->drops->network_pickup(drop, playerId);
// The host creates and simulates drops, and decides who gets them. Clients carry out all actions in the
// host's order. If a client calls an operation that belongs to the host, only its own copy changes. The
// DropSynchronizer sends the positions of drops.
#pragma once
#include "content/map/drops/DropSpawn.h"
#include "engine/scene/Node2D.h"
#include "systems/network/PackedByteStream.h"
#include <map>

class Call;
class Carryable;
class DropBundle;
class DropSynchronizer;
class Tarrow;
struct DropRecord;
struct GoblinCarrier;

class Drops : public Node2D {
    NODE(Drops, Node2D)
public:
    DropSynchronizer* synchronizer = nullptr;
    Signal<Carryable*, Tarrow*> drop_picked_up;

    // ---- new drops; they are in the tree at once. The result is none if the drop can't be created ----
    Carryable* network_spawn(const DropSpawn& data); // on the host, for all peers
    Carryable* local_spawn(const DropSpawn& data);   // for this peer only
    // Creates a drop on the host and gives it to that Tarrow. If the player has just left, the drop stays
    // there for anybody.
    Carryable* handOut(const std::string& type, Vec2 from, Tarrow* tarrow);

    // ---- called on the peer that plays the Tarrow ----
    void network_pickup(Carryable* drop, const std::string& playerId); // a refusal gets no answer
    void network_drop(Carryable* drop, const std::string& playerId);
    void network_throw_drop(int uid, Vec2 force);
    void network_use(Carryable* drop, const std::string& playerId, int what); // see SharedUse.h

    // Lets several drops fly off together, in a direction or behind their Tarrow. See DropBundles.cpp.
    void network_bundle(const std::vector<Carryable*>& resources, Vec2 aim, bool isLed,
                        const std::string& playerId);

    // ---- on the host ----
    void network_drop_from_all(Carryable* drop); // from all carriers: Tarrows, goblins, drones and others
    void network_leave_bundle(Carryable* member);
    void network_free_bundle(DropBundle* bundle);
    void network_set_independent(Carryable* drop, bool value);
    void network_set_drop_target(Carryable* drop, Node* target); // the target may be the drop itself
    void network_set_other_peers_team_id(Carryable* drop, const std::string& teamId);
    void network_shred(Carryable* drop, const std::string& teamId);
    void network_shrink(Carryable* drop, const std::string& teamId);
    void network_free_drop(int uid);
    void network_goblin_carry(Carryable* drop, GoblinCarrier* goblin);
    void network_goblin_release(Carryable* drop, GoblinCarrier* goblin);
    void force_visible(int uid, bool visible); // see DropSynchronizer.h

    // ---- delivery: the team's stock, and the sums of this run ----
    // Called on the host.
    static void credit(const std::string& teamId, const std::string& type, int count = 1);
    void bookOpenCredits(); // called before a save, which counts drops that are still shrinking as delivered

    // ---- the list of drops ----
    using Table = std::map<int, Weak<Carryable>>;
    Table drops;                        // by UID
    Carryable* get_drop(int uid) const; // none if there is no such drop
    bool has_drop(int uid) const { return get_drop(uid); }
    // A copy, as drops may disappear while a caller loops over them.
    Table get_all_drops() const { return drops; }
    int get_carryable_id(); // a free UID, or -1 if all are in use
    void track_drop(Carryable* drop);
    void load_drop(Node* node);                   // adds a drop from a save
    std::map<uint32_t, Weak<DropBundle>> bundles; // by UID
    void track_bundle(DropBundle* bundle);
    void spawn_bundle(PackedByteStream& in);

    // ---- for a peer that joins: Tarrows may arrive after the drops, and the host's calls wait for them ----
    Carryable* spawn(const DropRecord& record);
    void wait() { isWaiting = true; }
    void goOn();

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    std::optional<DropRecord> newRecord(const DropSpawn& data); // with a free UID
    void forget(Carryable* drop);

    // ---- actions on every peer; the class record says who may send them. See DropActions.cpp ----
    void spawn_from_bytes(Bytes bytes);
    void pickup(int uid, int player);
    void drop(int uid, int player);
    void drop_from_all(int uid);
    void shred(int uid, std::string teamId);
    void shrink(int uid, std::string teamId);
    void set_independent(int uid, bool value);
    void free_drop(int uid);
    void set_drop_team(int uid, std::string teamId);
    void set_drop_target(int uid, std::string path);
    void float_drop_target_as_self(int uid);
    void goblin_carry(int uid, std::string teamId, int64_t goblin);
    void goblin_release(int uid, int64_t layers, int64_t mask, bool frozen, std::string teamId,
                        int64_t goblin);
    void remote_drop_event(int uid, Bytes event);
    void answer_use(int uid, std::string playerId, int what, bool isGranted);
    void on_drop_message(int uid, Bytes message);
    void bundle(Bytes bytes);
    void leave_bundle(int uid);
    void free_bundle(int64_t uid);
    // Requests of players, which only the host carries out.
    void request_bundle(std::vector<int> uids, Vec2 aim, bool isLed, std::string playerId);
    void request_pickup(int uid, int player);
    void request_drop(int uid, int player);
    void throw_drop(int uid, Vec2 force);
    void request_use(int uid, std::string playerId, int what);

    void hereAndAll(const Call& call) const; // on a client it only changes the client's own copy
    // Carries out the host's calls in their order. Each one has to take full effect at once, without `later`,
    // because the next call, perhaps in the same frame, relies on it.
    void inOrder(std::function<void()> call);
    void act(int uid, std::function<void(Carryable&)> action);
    void attach(Carryable& drop, int player);
    void tellEvent(Bytes event, Carryable* drop);
    void sendMessage(int peerId, Bytes message, Carryable* drop);

    bool isWaiting = false;
    std::vector<std::function<void()>> waiting;
};
