// The goblins' friend: neither jets nor drill, but four long arms. It clings to what is in reach and swings
// through the mine; where nothing can be held it falls. Who leans against rock has two fists strike it in
// turn.
//
// Its player's peer moves it and decides what it works on. The others are told by its synchroniser and only
// show it: their arms grip and strike by themselves.
#pragma once
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow4/Tarrow4Controls.h"
#include "systems/data/Data.h"

class Tentacles;
class Tile;
class TileHitSounds;

class Tarrow4 : public Tarrow, public Tarrow4Controls {
    NODE(Tarrow4, Tarrow)
public:
    enum class Work : uint8_t {
        None,
        Approach, // to the cell in front of its tile
        Strike,
        Search // the tile has broken: on to the next one
    };
    struct Task {
        Work work = Work::None;
        Vec2i cell;                // of the tile
        Vec2 way;                  // one of the four directions
        double tilePunchCount = 0; // blows that count for its speed
        bool isSameJob(const Task& other) const {
            return work == other.work && cell == other.cell && way == other.way;
        }
    };
    const Task& getTask() const { return task; }
    void setTask(const Task& next); // on all peers
    Tentacles* tentacles = nullptr;
    Signal<> tileHit;

    double currentSpeed() const override;

    // ---- digging: see Tarrow4Mining.cpp ----
    void networkStartMining(Vec2 direction) override;
    void networkStopMining() override;
    void networkStartHolePunch() override {} // there are no goblins yet
    void networkStopHolePunch() override {}
    Node* _get_tile_in_direction_for_start(Vec2 direction) const override;
    void playSoundsAndSparks(Vec2 point, Vec2i cell, double health, double maxHealth, const std::string& type,
                             int hardness);

    // ---- carrying: one arm takes it all ----
    bool dropHit() override;
    bool dropHold() override { return dropHit(); }

    void setSkin(const std::string& skinId, const std::string& colorId) override;
    void init() override;
    void onBuilt() override;
    void physicsStep(double dt) override;

protected:
    void onAttached(Carryable* carryable) override;
    void onDetached(Carryable* carryable) override;
    void disableEffects() override;
    void enableEffects() override;

private:
    double setting(std::string_view name) const { return Data->real(playerId, name); }
    double bonus(std::string_view name) const { return Data->ofOr(playerId, name, 0).real(); }

    // ---- moving ----
    void steer(double dt);
    void climb(Vec2 way, double speed, double dt, bool holdsBack = true);
    void fall(Vec2 way, double dt);
    double climbingSpeed() const;

    // ---- digging ----
    Tile* tileInWork() const;
    void approach(const Tile& tile, Vec2 way);
    void moveToWork(double dt);
    void holdPosition(double dt);
    void dig();
    void search();
    void strikeInTurn(Tile& tile);
    void land(Tile& tile);
    void loseSpeedup(double dt);
    double speedup(double power) const; // 0 to 1
    double blowDuration() const;

    // ---- what one sees and hears ----
    void showArms(double opacity, double seconds);
    void showBody();
    std::string look();
    void soundMove();
    void soundWork();
    void claw(Vec2 at, Node* surface, bool grips);
    void setPace(std::string owner, double speed);
    struct DigSound {
        Sound *loop = nullptr, *end = nullptr;
        double loudest = 0;
        int level = 0;
    };
    DigSound digSound() const;

    Task task;
    DigSound digging; // chosen as it begins to dig
    Vec2 miningPosition, lastPlace;
    double recoil = 0, timeSinceLastPunch = 0, age = 0;
    size_t turn = 0; // of its fists
    bool looksSideways = true;
    int64_t lastDrop = 0; // milliseconds

    AnimatedSprite* drillHit = nullptr;
    Particles* drillHitParticles = nullptr;
    RayNode* startRay = nullptr;
    TileHitSounds* tileHitSounds = nullptr;
    Sound *moveSound = nullptr, *stillSound = nullptr, *rageLoop = nullptr;
};
