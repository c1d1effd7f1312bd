// A larva that falls out of a larger monster, crawls toward the Kolv, digs itself in and pupates. A walker
// hatches from its egg, unless the larva or the egg is destroyed before.
#pragma once
#include "content/monster/GroundMonster.h"
#include "content/monster/Leap.h"

class BloaterEgg;

class Burrower : public GroundMonster {
    NODE(Burrower, GroundMonster)
public:
    enum class Phase : uint8_t { DROP, MOVE, BURROW, PUPATE, DIE };
    Phase phase = Phase::DROP;

    // Writes the packet for a new larva, which starts at the monster that throws it. `spawnPosition` is
    // relative to that monster. `monsterWithin` and `thrower` are numbers of kinds (see MonsterKind.h): what
    // will hatch, and which monster throws the larva.
    static Bytes getSpawnData(const std::string& variant, const std::string& teamId, int monsterWithin,
                              int thrower, Vec2 spawnFromMonsterPosition, Vec2 spawnPosition, int zIndex);
    bool setSpawnData(PackedByteStream& in) override;

    void init() override;
    void subProcess(double dt) override;
    void startLeaving() override;
    void animationEnded() override;
    void animateDeath() override;
    void onBuilt() override;

protected:
    void record(Record& r) override;

private:
    void fall(double dt);
    void land();
    void crawl(double dt);
    void grow(double dt);
    void hatch();
    void vanish(std::string_view sound);
    void spawnMonster();
    BloaterEgg* egg = nullptr;
    Leap leap;
    int monsterWithin = 0, thrower = 0; // numbers of kinds: see getSpawnData
    // It digs itself in after crawling for so many seconds, or at this distance from the Kolv.
    double moveBeforeBurrowDuration = 0, minDistanceToKolv = 0;
    double eggGrowth = 0, eggGrowthSpeed = 0;
    double untilDrip = 0; // pixels until the next drop of slime
};
