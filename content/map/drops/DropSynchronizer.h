// Keeps the drops of all peers the same. The host makes them, grants who takes them and simulates them; each
// client hears the actions in the host's order and gets the places of what moves near its Tarrows.
#pragma once
#include "content/map/drops/DropRecord.h"
#include "content/map/drops/Drops.h"
#include "systems/network/Synchronizer.h"

class Tarrow;

class DropSynchronizer : public Synchronizer {
    NODE(DropSynchronizer, Synchronizer)
public:
    static constexpr int SYNC_DROP_COUNT_PER_FRAME = 32, DELTA_STREAM_SIZE = 15;

    Drops::Table drops; // by UID
    Signal<Carryable*> drop_spawned;
    Signal<Carryable*, Tarrow*> drop_picked_up;

    Carryable* find(int uid) const;
    int get_carryable_id(); // a free one; -1 if all are in use
    Carryable* network_spawn(const DropSpawn& data);
    Carryable* local_spawn(const DropSpawn& data);
    void track_drop(Carryable* drop);
    void force_visible(int uid, bool visible);

    // ---- the stream, see DropStream.cpp ----
    void prepare_data() override;
    void get_delta_data(int peerId, PackedByteStream& out) override;
    void set_delta_data(PackedByteStream& in) override;
    void get_initial_data(int peerId, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;

private:
    friend class Drops;
    // ---- actions, on every peer; the class record says who may send them ----
    void pickup(int uid, int player);
    void drop(int uid, int player);
    void drop_from_all(int uid);
    void shred(int uid, std::string teamId);
    void shrink(int uid, std::string teamId);
    void set_independent(int uid, bool value);
    void free_drop(int uid);
    void hide_drop(int uid);
    void show_drop(int uid);
    void set_drop_team(int uid, std::string teamId);
    void set_drop_target(int uid, std::string path);
    void float_drop_target_as_self(int uid);
    void goblin_carry(int uid, std::string teamId, int64_t goblin);
    void goblin_release(int uid, int64_t layers, int64_t mask, bool frozen, std::string teamId,
                        int64_t goblin);
    void remote_drop_event(int uid, Bytes event);
    void on_drop_message(int uid, Bytes message);
    // on the host alone
    void request_pickup(int uid, int player);
    void throw_drop(int uid, Vec2 force);
    void hereAndAll(const Call& call) const; // a client changes its own copy alone

    std::optional<DropRecord> newRecord(const DropSpawn& data); // with a free number
    void spawn_from_bytes(Bytes bytes);
    Carryable* spawn(const DropRecord& record);
    void forget(Carryable* drop);
    void attach(Carryable& drop, int player);
    void act(int uid, std::function<void(Carryable&)> action);
    void tellEvent(Bytes event, Carryable* drop);
    void sendMessage(int peerId, Bytes message, Carryable* drop);

    std::vector<Carryable*> activeDrops(int peerId);
    void applyInitialData(PackedByteStream in);

    struct Watcher {
        int player, timesToTell;
    };
    Drops::Table awake;                 // on the host: all that may move
    std::vector<Carryable*> inQuestion; // on this tick: those, and some of those that lie still
    int lastLookedAt = -1;
    std::map<int, std::vector<Watcher>> drops_visible_by_tarrow; // near whom it is
    std::map<int, int> current_drop_index_by_peer;               // whose turn it is when there are too many
    std::map<int, int> forced_visible_drops;
    bool waitsForTarrows = false; // a client has its drops, but not yet those who carry them
    std::vector<std::function<void()>> waitingActions;
};
