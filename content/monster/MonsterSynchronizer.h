// The monsters of one team on all peers. Each peer makes its copy of a monster from the same packet, and then
// runs it by itself. Stuns, health, phases and deaths are sent later.
//   synchronizer->networkSpawn(kind->type, kind->getSpawnData("left", "team1"), "team1");
#pragma once
#include "content/monster/Monster.h"
#include "systems/network/Synchronizer.h"

class MonsterSynchronizer : public Synchronizer {
    NODE(MonsterSynchronizer, Synchronizer)
public:
    // Emitted on every peer for each new monster. A handler adds the monster to the world; if none does, the
    // monster is freed.
    Signal<Monster*> spawned;
    bool networkSpawn(int type, const Bytes& kindData, const std::string& teamId,
                      bool fromSpawnPlan = false); // called on the host
    void spawnFromBytes(Bytes buffer);
    Monster* getMonster(int64_t uid) const; // nullptr if it is dead
    size_t count() const { return monsters.size(); }

    void physicsStep(double dt) override;
    void getDeltaData(int peerId, PackedByteStream& out) override;
    void setDeltaData(PackedByteStream& in) override;
    void getInitialData(int peerId, PackedByteStream& out) override;
    void setInitialData(PackedByteStream& in) override;

private:
    bool spawn(const Bytes& buffer, bool fromSpawnPlan);
    Monster* create(int type, int64_t uid, const std::string& teamId) const;
    bool introduce(Monster* monster);
    void relayPhase(int phase, Bytes buffer, Monster* monster);
    void relayDeath(Monster* monster);
    void remoteSetPhase(int64_t uid, int phase, Bytes buffer, double clock);
    void setClock(double host);
    void catchUp(Monster& monster) const;
    void remoteKillMonster(int64_t uid, bool shot);
    bool isSenderInLevel() const;
    static bool attacksSender(const struct Limit& limit, const Object& target, const Value& uid);
    void forget(int64_t uid);

    std::vector<std::pair<int64_t, Weak<Monster>>> monsters; // in the order in which they were created
    // Seconds of play, without pauses. A client's clock follows the host's, and is late by the delay of the
    // fastest packets.
    double clock = 0;
};
