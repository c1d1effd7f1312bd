// Everything that lies loose in the mine, the same on every peer. All changes go through this class:
//   Level->drops->networkSpawn({.type = "iron", .position = at, .impulse = {0, -40}});
//   Level->drops->networkPickup(drop, playerId);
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
    Signal<Carryable*, Tarrow*> dropPickedUp;

    // ---- new drops; they are in the tree at once. The result is none if the drop can't be created ----
    Carryable* networkSpawn(const DropSpawn& data); // on the host, for all peers
    Carryable* localSpawn(const DropSpawn& data);   // for this peer only
    // Creates a drop on the host and gives it to a Tarrow. If the player has just left, the drop stays
    // there for anybody.
    Carryable* handOut(const std::string& type, Vec2 from, Tarrow* tarrow);

    // ---- called on the peer that plays the Tarrow ----
    void networkPickup(Carryable* drop, const std::string& playerId); // a refusal gets no answer
    void networkDrop(Carryable* drop, const std::string& playerId);
    void networkThrowDrop(int uid, Vec2 force);
    void networkUse(Carryable* drop, const std::string& playerId, int what); // see SharedUse.h

    // Lets several drops fly off together, in a direction or behind their Tarrow. See DropBundles.cpp.
    void networkBundle(const std::vector<Carryable*>& resources, Vec2 aim, bool isLed,
                       const std::string& playerId);

    // ---- on the host ----
    void networkDropFromAll(Carryable* drop); // from all carriers: Tarrows, goblins, drones and others
    void networkLeaveBundle(Carryable* member);
    void networkFreeBundle(DropBundle* bundle);
    void networkSetIndependent(Carryable* drop, bool value);
    // Lets the drop float to `target`. With itself as the target it floats in place.
    void networkSetDropTarget(Carryable* drop, Node* target);
    void networkSetOtherPeersTeamId(Carryable* drop, const std::string& teamId);
    void networkShred(Carryable* drop, const std::string& teamId);
    void networkShrink(Carryable* drop, const std::string& teamId);
    void networkFreeDrop(int uid);
    void networkGoblinCarry(Carryable* drop, GoblinCarrier* goblin);
    void networkGoblinRelease(Carryable* drop, GoblinCarrier* goblin);
    void forceVisible(int uid, bool visible); // see DropSynchronizer.h

    // ---- delivery, on the host: the team's stock, and the sums of this run ----
    static void credit(const std::string& teamId, const std::string& type, int count = 1);
    void bookOpenCredits(); // called before a save, which counts drops that are still shrinking as delivered

    // ---- the list of drops ----
    using Table = std::map<int, Weak<Carryable>>;
    Table drops;                       // by UID
    Carryable* getDrop(int uid) const; // none if there is no such drop
    bool hasDrop(int uid) const { return getDrop(uid); }
    // A copy, as drops may disappear while a caller loops over them.
    Table getAllDrops() const { return drops; }
    int getCarryableId(); // a free UID, or -1 if none is found
    void trackDrop(Carryable* drop);
    void loadDrop(Node* node);                    // adds a drop from a save
    std::map<uint32_t, Weak<DropBundle>> bundles; // by UID
    void trackBundle(DropBundle* bundle);
    void spawnBundle(PackedByteStream& in);

    // ---- for a joining peer: the host's calls for drops wait until this peer has all Tarrows ----
    Carryable* spawn(const DropRecord& record);
    void wait() { isWaiting = true; }
    void goOn();

    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    std::optional<DropRecord> newRecord(const DropSpawn& data); // with a free UID
    void forget(Carryable* drop);

    // ---- actions on every peer; the class record says who may send them. See DropActions.cpp ----
    void spawnFromBytes(Bytes bytes);
    void pickup(int uid, int player);
    void drop(int uid, int player);
    void dropFromAll(int uid);
    void shred(int uid, std::string teamId);
    void shrink(int uid, std::string teamId);
    void setIndependent(int uid, bool value);
    void freeDrop(int uid);
    void setDropTeam(int uid, std::string teamId);
    void setDropTarget(int uid, std::string path);
    void floatDropTargetAsSelf(int uid);
    void goblinCarry(int uid, std::string teamId, int64_t goblin);
    void goblinRelease(int uid, int64_t layers, int64_t mask, bool frozen, std::string teamId,
                       int64_t goblin);
    void remoteDropEvent(int uid, Bytes event);
    void answerUse(int uid, std::string playerId, int what, bool isGranted);
    void onDropMessage(int uid, Bytes message);
    void bundle(Bytes bytes);
    void leaveBundle(int uid);
    void freeBundle(int64_t uid);
    // Requests of players, which only the host carries out.
    void requestBundle(std::vector<int> uids, Vec2 aim, bool isLed, std::string playerId);
    void requestPickup(int uid, int player);
    void requestDrop(int uid, int player);
    void throwDrop(int uid, Vec2 force);
    void requestUse(int uid, std::string playerId, int what);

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
