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
    // In the spawn state a client waits for the list of all Tarrows. In the sync state it has them, and takes
    // part.
    virtual ConnectionState getSpawnConnectionState() const = 0;
    virtual ConnectionState getSyncConnectionState() const = 0;
    ConnectionStates getConnectionStates() const {
        return {getSpawnConnectionState(), getSyncConnectionState()};
    }

    // ---- on the host, for all peers ----
    void networkSpawn(const LoadoutTarrow& record);
    void networkDespawn(int peerId, int deviceId);
    // Replaces this player's Tarrow by a new one at the same place.
    void networkReplacePlayerId(const LoadoutTarrow& record, const std::string& oldPlayerId);
    static Bytes stageSpawnData(); // all Tarrows of the stage, for a client that joins

    // ---- on this peer ----
    void spawn(std::shared_ptr<LoadoutTarrow> record);
    void replace(std::shared_ptr<LoadoutTarrow> record, const std::string& oldPlayerId);
    void despawn(int peerId, int deviceId);
    void spawnInitial(Bytes data); // also carries out the calls that came before the list

    Signal<Tarrow*> spawned, tarrowRemoved;
    Signal<Tarrow*, Tarrow*> tarrowReplaced; // the new Tarrow, and the old one, which is about to be removed
    Signal<> initialSpawned;
    bool hasAll = false; // true once a client has the list of all Tarrows, or if it needs none

    void physicsStep(double dt) override;

protected:
    virtual void dress(Tarrow*) {} // called between the Tarrow's registration and the signal `spawned`

private:
    void spawnFromBytes(Bytes record);
    void replacePlayerId(Bytes record, std::string oldPlayerId);
    Tarrow* create(const LoadoutTarrow& record);
    void remove(int peerId, int deviceId);
    void present(Tarrow* tarrow, std::shared_ptr<LoadoutTarrow> record);

    // A call that arrived too early: before the list of Tarrows, or before the properties of its Tarrow. It
    // has to wait, and so do all calls after it.
    struct Waiting {
        std::string property;
        std::function<void()> call;
    };
    void inTurn(const std::string& property, std::function<void()> call);
    void takeTurns();
    std::deque<Waiting> early;
    // The list of Tarrows, from its arrival until all properties that it needs have arrived, too.
    std::optional<std::vector<std::shared_ptr<LoadoutTarrow>>> set;
};
