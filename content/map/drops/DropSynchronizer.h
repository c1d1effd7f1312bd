// Where the drops are: for each client, on each tick, those that move near its Tarrows; all of them for one
// who joins.
#pragma once
#include "content/map/drops/Drops.h"
#include "systems/network/Synchronizer.h"

class DropSynchronizer : public Synchronizer {
    NODE(DropSynchronizer, Synchronizer)
public:
    static constexpr int SYNC_DROP_COUNT_PER_FRAME = 32, DELTA_STREAM_SIZE = 15;

    void watch(Carryable* drop); // on the host
    void forget(int uid);
    void force_visible(int uid, bool visible); // keeps clients up to date however far it is; counts its calls

    void prepare_data() override;
    void get_delta_data(int peerId, PackedByteStream& out) override;
    void set_delta_data(PackedByteStream& in) override;
    void get_initial_data(int peerId, PackedByteStream& out) override;
    void set_initial_data(PackedByteStream& in) override;
    void onEnter() override;

private:
    std::vector<Carryable*> activeDrops(int peerId);
    void applyInitialData(PackedByteStream in);

    struct Watcher {
        int player, timesToTell;
    };
    Drops* drops = nullptr;
    Drops::Table awake;                 // on the host: all that may move
    std::vector<Carryable*> inQuestion; // on this tick: those, and some of those that lie still
    int lastLookedAt = -1;
    std::map<int, std::vector<Watcher>> drops_visible_by_tarrow; // near whom it is
    std::map<int, int> current_drop_index_by_peer;               // whose turn it is when there are too many
    std::map<int, int> forced_visible_drops;
};
