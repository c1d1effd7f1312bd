// Tells clients where the drops are: on each tick those that move near the client's Tarrows, and all of them
// once as it joins.
#pragma once
#include "content/map/drops/Drops.h"
#include "systems/network/Synchronizer.h"

class DropSynchronizer : public Synchronizer {
    NODE(DropSynchronizer, Synchronizer)
public:
    static constexpr int SYNC_DROP_COUNT_PER_FRAME = 32, DELTA_STREAM_SIZE = 15;

    void watch(Carryable* drop); // on the host
    void forget(int uid);
    void force_visible(int uid,
                       bool visible); // sends its place to distant clients too; each `true` needs a `false`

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
    Drops::Table awake;                 // on the host: all drops that don't sleep
    std::vector<Carryable*> inQuestion; // on this tick: those, and a part of the sleeping ones
    int lastLookedAt = -1;
    std::map<int, std::vector<Watcher>> drops_visible_by_tarrow; // players near the drop
    std::map<int, int>
        current_drop_index_by_peer; // the next drop to send, if more move than fit into a packet
    std::map<int, int> forced_visible_drops;
};
