// Brings the Tarrows of a stage into being on every peer, and takes them away again. Those that play stand in
// `Level->loadout->tarrows`. Each stage has a kind of its own, which says where its clients are.
#pragma once
#include "engine/core/Value.h"
#include "engine/scene/Node.h"
#include "systems/network/ConnectionState.h"
#include <deque>
#include <optional>

class Tarrow;
struct LoadoutTarrow;

class TarrowSpawner : public Node {
    NODE(TarrowSpawner, Node)
public:
    // In the first a client waits for all that play, in the second it takes part.
    virtual ConnectionState get_spawn_connection_state() const = 0;
    virtual ConnectionState get_sync_connection_state() const = 0;
    ConnectionStates get_connection_states() const {
        return {get_spawn_connection_state(), get_sync_connection_state()};
    }

    // ---- on the host, for all peers ----
    void network_spawn(const LoadoutTarrow& record);
    void network_despawn(int peerId, int deviceId);
    // In place of that player's Tarrow, and where it stands.
    void network_replace_player_id(const LoadoutTarrow& record, const std::string& old_player_id);
    static Bytes stageSpawnData(); // all that play, for a client that comes

    // ---- on this peer ----
    void spawn(std::shared_ptr<LoadoutTarrow> record);
    void replace(std::shared_ptr<LoadoutTarrow> record, const std::string& old_player_id);
    void despawn(int peerId, int deviceId);
    void spawn_initial(Bytes data); // what came before waits behind it

    Signal<Tarrow*> spawned, tarrow_removed;
    Signal<Tarrow*, Tarrow*> tarrow_replaced; // the new one, and the old one that has to go
    Signal<> initial_spawned;
    bool hasAll = false; // on a client: the set has come, or it asks nobody

    void physicsStep(double dt) override;

protected:
    virtual void dress(Tarrow*) {} // it is registered, but nobody has been told yet

private:
    void spawn_from_bytes(Bytes record);
    void replace_player_id(Bytes record, std::string old_player_id);
    Tarrow* create(const LoadoutTarrow& record);
    void remove(int peerId, int deviceId);
    void present(Tarrow* tarrow, std::shared_ptr<LoadoutTarrow> record);

    // Small calls overtake the set, and the properties of their Tarrow: they wait, and so do those behind
    // them.
    struct Waiting {
        std::string property;
        std::function<void()> call;
    };
    void inTurn(const std::string& property, std::function<void()> call);
    void takeTurns();
    std::deque<Waiting> early;
    std::optional<std::vector<std::shared_ptr<LoadoutTarrow>>> set; // has come, but not all that it needs
};
