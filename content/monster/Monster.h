// A monster that attacks a team's Kolv. Every peer has a copy, created from the same packet. The host sends
// the stun and the health of its own copy to the others. A derived class adds motion and attacks:
//
//   void init() override          // called in the tree: places the monster at its start
//   void subProcess(double dt)    // called in each step, but not in a pause or full stun, or once it leaves
//   void animateDeath() override  // plays "die" and "DieSound"; the monster is freed when both have ended
//
// Everything that takes time advances in steps (see Leap.h and Flight.h) or depends on frames of the sprite.
// So a stun slows it, a pause stops it, and `record` can send it to players who join late. Shapes named
// "HitboxWalk" are used during the animation "walk", "HitboxDefault" during animations without shapes of
// their own.
#pragma once
#include "content/kolv/Foes.h"
#include "content/worlds/Occupant.h"
#include "engine/math/Random.h"
#include "engine/physics/Area.h"
#include "game/Listeners.h"
#include "systems/network/PackedByteStream.h"
#include <map>

class AnimatedSprite;
class Drawn;
class Record;
class Shape;
class Timer;
class Worldd;

class Monster : public Area, public Occupant, public Hittable, public Attacker, public LossListener {
    NODE(Monster, Area)
public:
    // ---- identity ----
    std::string techId, teamId;
    AnimatedSprite* sprite = nullptr;
    bool autoAimShouldLeadShot = false;
    int slime = 0; // number of slime drops when it dies
    int64_t UID = 0;
    Random dice;  // seeded with the UID, so that it acts alike on all peers
    int type = 0; // the number of its kind: see MonsterKind
    Weak<Worldd> world;
    int tier = 0, stunPriority = 0, counter = 0;
    std::string size;
    double headCount = 1;
    bool inOriginalSpawnPlan = false;
    int64_t monsterId() const override { return UID; }
    bool attacks(std::string_view team) const override { return team == teamId; }

    // ---- hits ----
    static constexpr double STUN_LVL = 10000; // level of a sustained stun that no other one replaces
    double damageTaken = 1; // factor for the damage of all hits; drones change it on the host
    double deadlyDamage() const override;
    void hit(const std::string& source, double damage, double stun, bool immediateStun = false) override;
    void sustainStun(double level, double time);
    void clearStun() { goalStunIntensity = stunSustainSeconds = stunSustainLevel = 0; }
    void sustainIntervalDamage(const std::string& source, double damage, double stun, double interval,
                               int times, double delay = 0);
    bool canBeHit() const override { return hittable; }
    bool alive() const { return currentHealth > 0; }
    double stunLevel() const; // 1: not stunned, 0: fully stunned
    void loseHealth(double damage);
    void die();
    void perish() { die(), animateDeath(); }
    bool invulnerable = false, dead = false, leaving = false, stunned = false;
    // `float`, as in packets: otherwise rounding could make the host's health lower, which would look like a
    // hit.
    float currentHealth = 0, maxHealth = 0;
    double receiveDamage = 0, timeSinceLastShotAt = 0;
    double stunIntensity = 0, goalStunIntensity = 0, fullStunAt = 1, minStunLevel = 0, currentStunLevel = 1;

    // ---- position and look ----
    Vec2 getCenter() const override { return centerPosition + globalPosition(); }
    Vec2 getHitboxCenter() const;
    Vec2 linearVelocity;
    void aim(bool force = false); // shows its outline for two steps
    void animation(std::string_view name);
    void setHittable(bool flag);
    virtual void setFlip(bool flip, bool force = false);

    // ---- for derived classes ----
    virtual void init() {}
    virtual void subProcess(double) {}
    // Reads the packet for a new monster, before it enters the tree. False if the packet is invalid.
    virtual bool setSpawnData(PackedByteStream&) { return true; }
    virtual void animateDeath() {}
    virtual void startLeaving() {}   // called when the game is lost while the monster lives
    virtual void leave(double) {}    // called in each step after `startLeaving`
    virtual void handleFullStun() {} // called when a full stun begins
    virtual void stagger() {}        // called in each step of a full stun and for half a second after it
    virtual void resumeAfterStagger() {}
    virtual void handleDamage() {}
    virtual void hearHealth(float health); // called on clients in each tick, with the host's value
    // Called for each frame of the sprite, except while the monster is fully stunned or dead.
    virtual void frameShown(int) {}
    virtual void animationEnded() {} // also called when a looping animation starts again
    void removeFreeBlocker() { --remainingFreeBlockers; }

    // ---- phases that the host decides ----
    // The host sends each change of phase to all copies. A copy first finishes its present phase, and then
    // makes up for the lost time. If it is more than half a second behind, it breaks off and enters the
    // newest phase.
    Signal<int, Bytes> networkPhaseChanged; // the phase, and all data that a copy needs for it
    void hearPhase(int phase, Bytes buffer, double age) { told.push_back({phase, std::move(buffer), age}); }
    virtual bool awaitsPhase() const { return true; }
    // Enters a phase that the host has sent. Invalid data changes nothing, and is reported in the log.
    virtual void remoteSetPhase(int phase, PackedByteStream& in);

    // ---- for copies on machines that join in the middle of a wave ----
    double born = 0, lived = 0; // seconds: the synchroniser's clock at its creation; its age
    void makeUp(double time);   // simulates the given number of seconds at once
    bool supportsFullSync = false;
    Bytes getFullSyncData();
    bool setFullSyncData(PackedByteStream& in); // false if the packet is invalid

    void kolvReflectsDamage(double returnedDamage = 0, double returnedSpeed = 1, double damageModifier = 1,
                            double duration = 0) override;
    void onGameLost() final; // derived classes override `startLeaving` instead
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    // Writes or reads all that a joining player's copy needs to know; derived classes add their own fields.
    virtual void record(Record& r);
    void updateHitboxState();
    virtual std::string_view hitArea() const; // name of the animation whose hitboxes are active
    void forgetSteps() { told.clear(); }      // drops phases from the host that are still waiting
    void jumpTo(Vec2 place) { setPosition(lastPosition = place); } // doesn't count for `linearVelocity`
    void playSound(std::string_view name) const;
    // The damage of a blow or shot in whole points, as a Kolv needs it. The remaining fraction is added to
    // the next blow or shot.
    int harm(std::string_view rule = ".damage");
    double pace() const { return currentStunLevel * speedModifier; }
    bool createdDueToFullSync = false;
    double speedModifier = 1, damageModifier = 1;

private:
    // True during a full stun and for a moment after it.
    bool isHeld() const { return currentStaggerDuration > 0; }
    void readRules();
    void collectParts();
    void switchHitboxes();
    void holdPictures();
    void followHost(bool atOnce); // atOnce: doesn't wait until the monster is ready for its next phase
    void feelStun(double dt);
    double shareTaken() const;    // of the damage of a hit
    bool sufferDamage(double dt); // false if the monster has died
    void flash(double rate, double magnitude);
    void setLook(std::string_view input, double value);

    std::map<std::string, std::vector<Shape*>> hitBoxes; // by the name of the animation
    std::vector<Shape*> toSwitchOn, toSwitchOff;
    Vec2 centerPosition, lastPosition;
    bool hittable = true, shouldUpdateHitbox = true, hitSoundPlayed = false;
    int outlineFrames = 0, remainingFreeBlockers = 2;
    double damageSustainPerSecond = 0, damageSustainSeconds = 0, stunSustainSeconds = 0, stunSustainLevel = 0;
    double currentStaggerDuration = 0;
    double harmLeft = 0.5; // fraction of damage left over; it starts at 0.5, so that a single blow is rounded
    Timer* intervalTimer = nullptr;
    std::vector<Drawn*> pictures; // the sprite, and all other children that are drawn
    struct Told {
        int phase;
        Bytes buffer;
        double age; // seconds since the host sent it
    };
    std::vector<Told> told;
};
