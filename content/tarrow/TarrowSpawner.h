// Creates and removes the Tarrows of a stage on every peer. The players' Tarrows are listed in
// `Level->loadout->tarrows`. Each stage has a derived class, which names the connection states of its
// clients.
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
    // In the spawn state a client waits for the list of all Tarrows; in the sync state it takes part.
    virtual ConnectionState get_spawn_connection_state() const = 0;
    virtual ConnectionState get_sync_connection_state() const = 0;
    ConnectionStates get_connection_states() const {
        return {get_spawn_connection_state(), get_sync_connection_state()};
    }

    // ---- on the host, for all peers ----
    void network_spawn(const LoadoutTarrow& record);
    void network_despawn(int peerId, int deviceId);
    // Creates a Tarrow that replaces this player's one, at the same place.
    void network_replace_player_id(const LoadoutTarrow& record, const std::string& old_player_id);
    static Bytes stageSpawnData(); // all Tarrows of the stage, for a client that joins

    // ---- on this peer ----
    void spawn(std::shared_ptr<LoadoutTarrow> record);
    void replace(std::shared_ptr<LoadoutTarrow> record, const std::string& old_player_id);
    void despawn(int peerId, int deviceId);
    void spawn_initial(Bytes data); // calls that came before it are carried out afterwards

    Signal<Tarrow*> spawned, tarrow_removed;
    Signal<Tarrow*, Tarrow*> tarrow_replaced; // the new one, and the old one that is about to be removed
    Signal<> initial_spawned;
    bool hasAll = false; // true on a client once the list has come, or if it needs none

    void physicsStep(double dt) override;

protected:
    virtual void dress(Tarrow*) {} // called after it was registered, and before others are told

private:
    void spawn_from_bytes(Bytes record);
    void replace_player_id(Bytes record, std::string old_player_id);
    Tarrow* create(const LoadoutTarrow& record);
    void remove(int peerId, int deviceId);
    void present(Tarrow* tarrow, std::shared_ptr<LoadoutTarrow> record);

    // A call that has arrived before the list of Tarrows, or before its Tarrow's properties. It has to wait,
    // and so do all calls after it.
    struct Waiting {
        std::string property;
        std::function<void()> call;
    };
    void inTurn(const std::string& property, std::function<void()> call);
    void takeTurns();
    std::deque<Waiting> early;
    // The list has arrived, but not all properties that it needs.
    std::optional<std::vector<std::shared_ptr<LoadoutTarrow>>> set;
};
