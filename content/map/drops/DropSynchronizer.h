// Sends the positions of drops to clients: all of them once when a client joins, and then those that move
// where one of its players sees them, or have just come there.
#pragma once
#include "content/map/drops/Drops.h"
#include "systems/network/Synchronizer.h"

class DropSynchronizer : public Synchronizer {
    NODE(DropSynchronizer, Synchronizer)
public:
    static constexpr int SYNC_DROP_COUNT_PER_FRAME = 32, DELTA_STREAM_SIZE = 16;

    void watch(Carryable* drop); // called on the host
    void forget(int uid);
    // Also sends the drop's place to distant clients. Each call with `true` needs one with `false`.
    void forceVisible(int uid, bool visible);

    // A player sees what is near the own Tarrow, and also what is near the place at which the camera looks: that
    // may be far away, as at the periscope.
    struct Sight {
        Vec2 tarrow, camera;
        double reach;
        bool holds(Vec2 place, double margin = 0) const; // margin: pixels inside its edge
    };
    Sight sightOf(const Tarrow& tarrow) const;

    void prepareData() override;
    void getDeltaData(int peerId, PackedByteStream& out) override;
    void setDeltaData(PackedByteStream& in) override;
    void getInitialData(int peerId, PackedByteStream& out) override;
    void setInitialData(PackedByteStream& in) override;
    void onEnter() override;
    void frame(double dt) override;

private:
    std::vector<Carryable*> activeDrops(int peerId);
    void applyInitialData(PackedByteStream in);
    void setCamera(std::string playerId, Vec2 place);

    // A player near a drop. The next `timesToTell` packets contain the drop even if it rests.
    struct Watcher {
        int player, timesToTell;
    };
    Drops* drops = nullptr;
    std::map<std::string, Vec2, std::less<>> cameras; // of clients: where each player's camera looks
    std::map<std::string, double> toldZooms;          // on a client: with which the host knows the cameras
    Drops::Table awake;                               // on the host: all drops that aren't at rest
    // Drops to check on this tick: all that aren't at rest, and some of the others.
    std::vector<Carryable*> inQuestion;
    int lastLookedAt = -1;
    std::map<int, std::vector<Watcher>> dropsVisibleByTarrow; // by the drop's UID: players near it
    // By peer: index of the first drop in the next packet, if the drops don't fit into one.
    std::map<int, int> currentDropIndexByPeer;
    std::map<int, int> forcedVisibleDrops;
};
