// Leads the waves against one team. The host's copy counts down to the next wave and creates its monsters. If
// nobody does damage for a while, the battle has stalled: the next wave then comes early, and more monsters
// are sent. Every peer's copy adds the monsters to the world and knows which ones are alive.
#pragma once
#include "content/kolv/Foes.h"
#include "content/monster/waves/Wave.h"
#include "engine/scene/Node2D.h"
#include "game/Listeners.h"
#include "systems/data/Data.h"
#include <optional>

class Tween;
class Monster;
class MonsterSynchronizer;
class WaveGenerator;

class Monsters : public Node2D, public WaveDirector, public PropertyListener, public LossListener {
    NODE(Monsters, Node2D)
public:
    static Monsters* of(std::string_view teamId) { return as<Monsters>(WaveDirector::of(teamId)); }
    std::string teamId;
    MonsterSynchronizer* monsterSynchronizer = nullptr;
    bool disabled = false; // true: no waves come
    void init();           // called just before the level starts
    void startFinalAct();  // starts the last wave at once
    void instantlyKillWave();
    Dict serialize() const;
    void deserialize(const Dict& data); // takes effect once the whole save has been read
    void networkSpawnMonster(const std::string& breed, const std::string& variant);
    // Creates a monster that comes out of another one; called on the host. Does nothing if `start` is empty,
    // because no path was found.
    void letOut(std::string_view breed, const Bytes& start);

    Monster* monsterByUid(int64_t uid) const;
    Hittable* getMonster(int64_t uid) const override;
    bool hasMonster(int64_t uid) const { return monsterByUid(uid); }
    void monsterLostHealth(double damage) { battleIntensity += damage; }
    void kolvLostHealth(double damage) override { battleIntensity += damage; }

    // ---- the running wave ----
    std::optional<Wave> currentWave;
    std::vector<TimedSpawn> spawnPlan;
    std::vector<Weak<Monster>> monstersInWave;
    double waveTime = 0, waveDamageCounter = 0, battleIntensity = 0, timeBattleStalled = 0;
    int monsterIndex = 0; // index of the last entry of the plan that was carried out
    // forceCountdown: the countdown to the next wave runs although this one isn't over
    bool finale = false, forceCountdown = false;

    void onGameLost() override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onReady() override;
    void frame(double dt) override;

private:
    void restore(const Dict& data);
    void spawnOne(const std::string& breed, const std::string& variant, int groupSize = 1);
    void spawnGroup(const std::string& breed, const std::string& variant);
    void stopGroups();
    void registerMonster(Monster* monster);
    void monsterDied(Monster* monster);

    void linger(double dt, bool allSeated);
    void punishStall();
    void battle(double dt);
    void spawnNext();
    void watchIntensity(double dt);
    void sendPunishers();
    void declareStall();
    void spawnWave();
    void startPlan(double delay, double strength, double modifier);
    void finishWave();
    void adaptStrength();
    void countWaveUp();
    void doWaveCountdown(double dt);
    void applyTimeBetweenWaves();
    double countdown() const;
    double runWeight() const;
    // True if no monster or shot of the wave is left, and none is still to come from a group.
    bool isFree() const;

    WaveGenerator* generator = nullptr;
    std::vector<Weak<Tween>> groups; // each one creates the remaining monsters of a group
    int monsterCount = 0, spawnEscalation = 0;
    double battleIntensityStallThreshold = 0, softRestartWave = 0;
    bool spawnPunishers = true, tarrowInKolvDuringWave = false, forceCountdownWavePunishment = false;
};
