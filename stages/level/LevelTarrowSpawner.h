// Brings the Tarrows of a level into being on every peer, and takes them away again. Those that play stand in
// `Level->loadout->tarrows`.
#pragma once
#include "engine/core/Value.h"
#include "engine/scene/Node.h"

class Tarrow;
struct LoadoutTarrow;

class LevelTarrowSpawner : public Node {
    NODE(LevelTarrowSpawner, Node)
public:
    // ---- on the host, for all peers ----
    void network_spawn(const LoadoutTarrow& record);
    void network_despawn(int peerId, int deviceId);
    static Bytes stageSpawnData(); // all that play, for a client that comes

    // ---- on this peer ----
    void spawn(std::shared_ptr<LoadoutTarrow> record);
    void spawn_initial(const Bytes& data); // what came before waits behind it

    Signal<Tarrow*> spawned, tarrow_removed;
    Signal<> initial_spawned;

private:
    void spawn_from_bytes(Bytes record);
    void despawn(int peerId, int deviceId);
    static void wearSuits(Tarrow* tarrow);

    bool hasAll = false; // on a client: the set has come
    std::vector<std::function<void()>> early;
};
