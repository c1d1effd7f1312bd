// The fourth Tarrow, which has goblins as helpers. It has four long arms, with which it clings to rock and
// swings through the mine; without anything to hold it falls. When its player steers against rock, two fists
// hit it in turn.
//
// The machine of its player moves it and decides what it works on. The others get this from its synchroniser;
// the arms of their copies move by themselves.
#pragma once
#include "content/tarrow/HandleHolder.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow4/Tarrow4Controls.h"
#include "systems/data/Data.h"

class Tentacle;
class Tentacles;
class Tile;
class TileHitSounds;
struct GoblinCaller;

class Tarrow4 : public Tarrow, public Tarrow4Controls, public HandleHolder {
    NODE(Tarrow4, Tarrow)
public:
    enum class Work : uint8_t {
        None,
        Approach, // moves to the cell in front of its tile
        Strike,
        Search, // the tile is broken; looks for the next one
        Punch,  // punches a new hole for goblins
        Knock   // knocks on a finished hole
    };
    struct Task {
        Work work = Work::None;
        Vec2i cell;                // of the tile or hole
        Vec2 way;                  // one of the four directions; zero for a hole
        double tilePunchCount = 0; // hits that have made the digging faster, up to a limit
        bool isSameJob(const Task& other) const {
            return work == other.work && cell == other.cell && way == other.way;
        }
    };
    const Task& getTask() const { return task; }
    void setTask(const Task& next); // called on all peers
    Tentacles* tentacles = nullptr;
    Signal<> tileHit;

    double currentSpeed() const override;

    // ---- digging: see Tarrow4Mining.cpp ----
    void networkStartMining(Vec2 direction) override;
    void networkStopMining() override;
    Node* getTileInDirectionForStart(Vec2 direction) const override;
    void playSoundsAndSparks(Vec2 point, Vec2i cell, double health, double maxHealth, const std::string& type,
                             int hardness);

    // ---- holes for goblins: see Tarrow4Holes.cpp ----
    void networkStartHolePunch() override;
    void networkStopHolePunch() override;
    Node2D* findOverlappingHole(Vec2 place) const; // an unfinished hole to continue
    Node2D* findHoleInRange(Vec2 place) const;     // a finished hole to knock on
    void soundHorn(); // called on the host when a squad comes; all players hear it
    Signal<> squadTriggered;

    // ---- carrying: one arm carries everything ----
    bool dropHit() override;
    bool dropHold() override { return dropHit(); }
    void holdHandle(Node2D* handle) override;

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
    void beginDigging();
    void endDigging();
    void approach(const Tile& tile, Vec2 way);
    void moveToWork(double dt);
    void holdPosition(double dt);
    void dig();
    void search();
    void strikeInTurn(Tile& tile);
    void hitTile(Tile& tile);
    void loseSpeedup(double dt);
    double speedup(double power) const; // how much hits have sped up the digging, 0 to 1, raised to `power`
    double blowDuration() const;

    // ---- holes ----
    struct Punching {
        Tentacle* arm = nullptr;
        // Seconds left to step back from the hole, until the next punch, and until the present punch hits.
        double retreat = 0, pause = 0, landsIn = 0;
        int count = 0; // knocks, or punches that wait for the new hole to come from the host
        bool isBegun = false, hasAsked = false;
        Weak<Node2D> hole;
    };
    GoblinCaller* goblins() const; // nullptr until the Kolv has its goblins
    void meetGoblins();
    void beginPunching();
    void endPunching();
    Vec2 punchingWay() const;
    void punchHole(double dt);
    void punchLands();
    void knockLands();
    void callSquad();

    // ---- pictures and sounds ----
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

    void rest();

    Task task;
    Punching punching;
    bool knowsGoblins = false;
    DigSound digging; // chosen when it begins to dig
    Vec2 miningPosition, lastPlace;
    Vec2 lastDigWay; // digging in another direction may reset the speed, even after a rest
    double recoil = 0, timeSinceLastPunch = 0, age = 0;
    size_t turn = 0; // number of the fist that strikes next
    bool looksSideways = true;
    int64_t lastDrop = 0; // time in milliseconds

    AnimatedSprite* drillHit = nullptr;
    Particles* drillHitParticles = nullptr;
    RayNode* startRay = nullptr;
    TileHitSounds* tileHitSounds = nullptr;
    Sound *moveSound = nullptr, *stillSound = nullptr, *rageLoop = nullptr;
};
