// A monster that attacks a team's Kolv. Every peer runs a copy, made from the same packet; the host's decides about
// stun and health. A kind adds how it moves and attacks:
//
//   void init() override          // in the tree: stand at the start
//   void subProcess(double dt)    // a step in which nothing holds it
//   void animateDeath() override  // plays its last animation and "DieSound"; with their ends it is freed
//
// All that takes time runs in steps (see Leap.h and Flight.h) or hangs on frames of the sprite: so a stun
// slows it, a pause holds it, and `record` brings a late copy into the middle of it. Shapes named "Hitbox..."
// hold for the animation behind that name, "HitboxDefault" for those without their own.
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
    // ---- who it is ----
    std::string techId, teamId;
    AnimatedSprite* sprite = nullptr;
    bool autoAimShouldLeadShot = false;
    int slime = 0; // drops that fly off when it dies
    int64_t UID = 0;
    Random dice;  // seeded with it: they fall alike on all peers
    int type = 0; // see MonsterKind
    Weak<Worldd> world;
    int tier = 0, stunPriority = 0, counter = 0;
    std::string size;
    double headCount = 1;
    bool inOriginalSpawnPlan = false;
    int64_t monsterId() const override { return UID; }

    // ---- hits ----
    static constexpr double STUN_LVL = 10000; // a sustained stun that no other replaces
    double damageTaken = 1;                   // a factor for all hits; that of the host's copy counts
    void hit(const std::string& source, double damage, double stun, bool immediateStun = false) override;
    void sustainStun(double level, double time);
    void clearStun() { goalStunIntensity = stunSustainSeconds = stunSustainLevel = 0; }
    void sustainIntervalDamage(const std::string& source, double damage, double stun, double interval,
                               int times, double delay = 0);
    bool canBeHit() const override { return hittable; }
    bool alive() const { return currentHealth > 0; }
    double stunLevel() const; // 1 free, 0 stunned wholly
    void loseHealth(double damage);
    void die();
    void perish() { die(), animateDeath(); }
    bool invulnerable = false, dead = false, leaving = false, stunned = false;
    float currentHealth = 0, maxHealth = 0; // as wide as in packets: what comes back is no hit
    double receiveDamage = 0, timeSinceLastShotAt = 0;
    double stunIntensity = 0, goalStunIntensity = 0, fullStunAt = 1, minStunLevel = 0, currentStunLevel = 1;

    // ---- where it is and how it looks ----
    Vec2 getCenter() const override { return centerPosition + globalPosition(); }
    Vec2 getHitboxCenter() const;
    Vec2 linear_velocity;
    void aim(bool force = false); // outlines it for two steps
    void animation(std::string_view name);
    void setHittable(bool flag);
    virtual void setFlip(bool flip, bool force = false);

    // ---- what a kind does ----
    virtual void init() {}
    virtual void subProcess(double) {}
    // Outside the tree; false: it makes no sense.
    virtual bool set_spawn_data(PackedByteStream&) { return true; }
    virtual void animateDeath() {}
    virtual void startLeaving() {}   // the game is lost, and it lives
    virtual void leave(double) {}    // each step from then on
    virtual void handleFullStun() {} // it begins
    virtual void stagger() {}        // each step of it and half a second more
    virtual void resumeAfterStagger() {}
    virtual void handleDamage() {}
    virtual void hearHealth(float health); // a copy, in each tick: the host's
    // Of its sprite, while it lives and isn't stunned: what a kind does at a frame of its own can't come from "hit".
    virtual void frameShown(int) {}
    virtual void animationEnded() {} // or began anew
    void removeFreeBlocker() { --remainingFreeBlockers; }

    // ---- steps that the host decides ----
    // They wait in line until a copy has ended what it does, and it makes up for that time. One that is far
    // behind breaks off and takes the newest.
    Signal<int, Bytes> networkPhaseChanged; // the step, and all that a copy needs for it
    void hearPhase(int phase, Bytes buffer, double age) { told.push_back({phase, std::move(buffer), age}); }
    virtual bool awaitsPhase() const { return true; }
    // A kind that has such steps takes one wholly, or logs why not and stays as it is.
    virtual void remote_set_phase(int phase, PackedByteStream& in);

    // ---- for copies that came late, or in mid-wave ----
    double born = 0, lived = 0; // seconds: by the clock of its synchroniser, and since then
    void makeUp(double time);   // does at once what it missed
    bool supports_full_sync = false;
    Bytes get_full_sync_data();
    bool set_full_sync_data(PackedByteStream& in); // false: it makes no sense

    void kolvReflectsDamage(double returnedDamage = 0, double returnedSpeed = 1, double damageModifier = 1,
                            double duration = 0) override;
    void onGameLost() final; // each kind says in startLeaving how it goes
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    virtual void record(Record& r); // all that a late copy needs to know; a kind adds its own
    void updateHitboxState();
    virtual std::string_view hitArea() const;                      // whose shapes hold now
    void forgetSteps() { told.clear(); }                           // those in line hold no longer
    void jumpTo(Vec2 place) { setPosition(lastPosition = place); } // which is no speed
    void playSound(std::string_view name) const;
    // Of a blow or shot, in whole points as a Kolv takes them. What its modifier leaves over goes into the next one.
    int harm(std::string_view rule = ".damage");
    double pace() const { return currentStunLevel * speedModifier; }
    bool _createdDueToFullSync = false;
    double speedModifier = 1, damageModifier = 1;

private:
    bool isHeld() const { return currentStaggerDuration > 0; } // by a full stun, and for a moment after it
    void readRules();
    void collectParts();
    void switchHitboxes();
    void holdPictures();
    void followHost(bool atOnce); // or once it awaits its next step
    void feelStun(double dt);
    bool sufferDamage(double dt); // false: that was the end
    void flash(double rate, double magnitude);
    void setLook(std::string_view input, double value);

    std::map<std::string, std::vector<Shape*>> hitBoxes; // by animation
    std::vector<Shape*> toSwitchOn, toSwitchOff;
    Vec2 centerPosition, lastPosition;
    bool hittable = true, shouldUpdateHitbox = true, hitSoundPlayed = false;
    int outline_frames = 0, remainingFreeBlockers = 2;
    double damageSustainPerSecond = 0, damageSustainSeconds = 0, stunSustainSeconds = 0, stunSustainLevel = 0;
    double currentStaggerDuration = 0;
    double harmLeft = 0.5; // so that a single blow is rounded
    Timer* intervalTimer = nullptr;
    std::vector<Drawn*> pictures; // the sprite and all else that moves on it
    struct Told {
        int phase;
        Bytes buffer;
        double age; // seconds since the host said so
    };
    std::vector<Told> told;
};
