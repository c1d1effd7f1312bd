// Everything that lies loose in the mine, the same on every peer. Who wants to change it asks here:
//   Level->drops->network_spawn({.type = "iron", .position = at, .impulse = {0, -40}});
//   Level->drops->network_pickup(drop, playerId);
// The host makes drops, grants who takes them and simulates them; every client hears the actions in the
// host's order. A client that calls an operation of the host changes its own copy alone. The DropSynchronizer
// tells where drops are.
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

    // ---- new ones, in the tree at once; none if it can't be made ----
    Carryable* network_spawn(const DropSpawn& data); // on the host, for all
    Carryable* local_spawn(const DropSpawn& data);   // for this peer alone
    // On the host: into the hands of that Tarrow. If its player has just left, the find lies there for
    // anybody.
    Carryable* handOut(const std::string& type, Vec2 from, Tarrow* tarrow);

    // ---- from any peer that plays the Tarrow ----
    void network_pickup(Carryable* drop, const std::string& playerId); // who is refused gets no answer
    void network_drop(Carryable* drop, const std::string& playerId);
    void network_throw_drop(int uid, Vec2 force);
    void network_use(Carryable* drop, const std::string& playerId, int what); // see SharedUse.h

    // A load flies off by itself, where it is aimed or after its Tarrow. See DropBundles.cpp.
    void network_bundle(const std::vector<Carryable*>& resources, Vec2 aim, bool isLed,
                        const std::string& playerId);

    // ---- on the host ----
    void network_drop_from_all(Carryable* drop); // whoever has it: Tarrows, goblins, drones, carriers
    void network_leave_bundle(Carryable* member);
    void network_free_bundle(DropBundle* bundle);
    void network_set_independent(Carryable* drop, bool value);
    void network_set_drop_target(Carryable* drop, Node* target); // which may be the drop itself
    void network_set_other_peers_team_id(Carryable* drop, const std::string& teamId);
    void network_shred(Carryable* drop, const std::string& teamId);
    void network_shrink(Carryable* drop, const std::string& teamId);
    void network_free_drop(int uid);
    void network_goblin_carry(Carryable* drop, GoblinCarrier* goblin);
    void network_goblin_release(Carryable* drop, GoblinCarrier* goblin);
    void force_visible(int uid, bool visible); // see DropSynchronizer.h

    // ---- what comes home: the team's stock, and what it has gathered in this run ----
    static void credit(const std::string& teamId, const std::string& type, int count = 1); // on the host
    void bookOpenCredits(); // before a save: what is still shrinking has been delivered

    // ---- which there are ----
    using Table = std::map<int, Weak<Carryable>>;
    Table drops;                        // by UID
    Carryable* get_drop(int uid) const; // none if there is no such drop
    bool has_drop(int uid) const { return get_drop(uid); }
    Table get_all_drops() const { return drops; } // a copy, as drops may end while a caller loops over them
    int get_carryable_id();                       // a free one; -1 if all are in use
    void track_drop(Carryable* drop);
    void load_drop(Node* node);                   // of a save
    std::map<uint32_t, Weak<DropBundle>> bundles; // by UID
    void track_bundle(DropBundle* bundle);
    void spawn_bundle(PackedByteStream& in);

    // ---- for one who joins: the Tarrows may come after the drops, and what the host says waits for them ----
    Carryable* spawn(const DropRecord& record);
    void wait() { isWaiting = true; }
    void goOn();

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    std::optional<DropRecord> newRecord(const DropSpawn& data); // with a free number
    void forget(Carryable* drop);

    // ---- actions, on every peer; the class record says who may send them. See DropActions.cpp ----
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
    // on the host alone
    void request_bundle(std::vector<int> uids, Vec2 aim, bool isLed, std::string playerId);
    void request_pickup(int uid, int player);
    void request_drop(int uid, int player);
    void throw_drop(int uid, Vec2 force);
    void request_use(int uid, std::string playerId, int what);

    void hereAndAll(const Call& call) const; // a client changes its own copy alone
    // What the host says first takes effect first, and at once. So nothing that is made or done here may put
    // off a part of itself with `later`: the next call, perhaps of the same frame, counts on it.
    void inOrder(std::function<void()> call);
    void act(int uid, std::function<void(Carryable&)> action);
    void attach(Carryable& drop, int player);
    void tellEvent(Bytes event, Carryable* drop);
    void sendMessage(int peerId, Bytes message, Carryable* drop);

    bool isWaiting = false;
    std::vector<std::function<void()>> waiting;
};
