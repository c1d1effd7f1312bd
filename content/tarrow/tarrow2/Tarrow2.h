// The second Tarrow, a sphere shooter. It shoots spheres that bounce through the mine and break rock, pulls
// ore near, and sends its load up the shaft as one bundle.
//
// The machine of its player flies it, decides about its spheres, and asks the host for ore that is near
// enough. Its pull on ore grows and fades on all machines alike.
#pragma once
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow2/SteadyDamage.h"
#include "content/tarrow/tarrow2/Tarrow2Controls.h"
#include "systems/data/Data.h"

class AmmoPath;
class BallExplodeArea;
class BallReflectArea;
class BallSplitArea;
class Line;
class Pinball;
class Shape;
class Tile;

class Tarrow2 : public Tarrow, public Tarrow2Controls {
    NODE(Tarrow2, Tarrow)
public:
    double setting(std::string_view name) const { return Data->real(playerId, name); }
    double bonus(std::string_view name) const { return Data->ofOr(playerId, name, 0).real(); }
    bool has(std::string_view name) const { return bool(Data->ofOr(playerId, name, false)); }

    Vec2 lastFrameVel;    // how fast it really moved in the last step
    bool pushing = false; // its hand is digging into a tile
    double currentSpeed() const override;
    bool canEnterRemoteStation() const override { return carriedCarryables.empty(); }

    // ---- spheres: see Tarrow2Spheres.cpp ----
    int remainingSpheres = 0;
    double currentSphereReload = 0; // seconds toward the next sphere, counted from 1 instead of 0
    std::vector<Weak<Pinball>> pinballs;
    void ballHit() override;
    void ballHold() override;
    void ballRelease() override { collectRelease(); }
    // Creates a sphere; called on every peer. Spheres from a split have a higher generation.
    void networkShootPinball(Vec2 place, double size, double extraSpeed, Vec2 startingForce, int generation,
                             int64_t UID);
    Pinball* makePinball(int64_t UID); // outside the tree; none if there is already a sphere with that UID

    // ---- its ability for spheres in flight: it has at most one of three ----
    bool reflects() const { return has(".tarrow2.reflectsphere"); }
    bool splits() const { return has(".tarrow2.spheresplit"); }
    bool implodes() const { return has(".tarrow2.explodespheres"); }
    double ballActionCooldown = 0; // seconds, counted down on all peers
    Weak<BallReflectArea> ballReflectArea;
    BallSplitArea* ballSplitArea = nullptr;
    BallExplodeArea* ballExplodeArea = nullptr;
    void beginCooldown() { ballActionCooldown = setting(".tarrow2.actioncooldown"); }
    void startAction(std::string_view sound); // plays the sound for the ability's present level
    void putReflectArea(Vec2 place, double lifetime);
    void putImplosion(int64_t UID, Vec2 place, double time); // `time`: seconds since the implosion began

    // ---- pulling and carrying: see Tarrow2Pulling.cpp ----
    double collectCharge = 0; // strength of its pull, 0 to 1
    bool chargingCollect = false;
    void collectHit() override;
    void collectHold() override;
    void collectRelease() override;
    bool wasHolding() const override { return collectCharge > 0; }

    void init() override;
    void enterStation(Seat* station, bool dropResources = true) override;
    void exitStation() override;
    void onShowTarrowAimIndicatorChanged() override;
    Dict serialize() const override;
    void deserialize(const Dict& data) override;
    void onBuilt() override;
    void physicsStep(double dt) override;

protected:
    bool canCarry(const Carryable& carryable) const override; // false for ore, which is pulled
    void onAttached(Carryable* carryable) override;
    void disableEffects() override;
    void enableEffects() override;

private:
    // ---- flying ----
    void steer(double dt);
    double topSpeed() const;
    double loadSlowdown() const;
    void rest();

    // ---- its hand against the rock ----
    void drill(double dt);
    Tile* tileAhead(Vec2* touch = nullptr) const;
    double directDamage(const Tile& tile) const; // damage a second
    void playBallDrillAnim(const std::string& tileType);
    void stopBallDrillAnim();
    void showDrilling();

    // ---- spheres ----
    void reload(double dt);
    void refill();
    void waveChanged(bool isPresent, bool wasPresent);
    void shootPinball();
    void actOnSpheres();
    void coolDown(double dt);
    void reflectBought(std::string owner, bool isOwned);
    void createBallReflectArea(Vec2 place);
    void ballSplitAreaCatch();
    void ballExplodeAreaExplode();
    Vec2 towardTileCentre(double share) const; // its own place, moved by this share of the way

    // ---- loads ----
    bool isAboveEntrance() const;
    void updateCollectCharge(double dt);
    void soundPull();
    void draw(Carryable& ore, double dt);
    void take(Carryable& ore);
    void pullLoads();
    bool letGoOfFind();
    void shootBundle(const std::vector<Carryable*>& loads);
    void playBundleSound(int groupSize);

    // ---- pictures and sounds: see Tarrow2Looks.cpp ----
    void animate(double dt);
    void soundMove(double dt);
    void showPull();
    void showAim(double dt);

    SteadyDamage grinding;
    double pushTime = 0; // seconds for which it has pushed against a tile
    bool reloadOnNextConsoleExit = false, hasBegunToPull = false;
    double moveStartSoundPlayBuffer = 0, moveStopSoundPlayBuffer = 0;

    Particles *drillParticles = nullptr, *stoppedParticles = nullptr, *collectSpriteParticles = nullptr;
    AnimatedSprite *drillSprite = nullptr, *reflectCooldownSprite = nullptr;
    AmmoPath* ammoPath = nullptr;
    Line* collectSprite = nullptr;
    Node2D* aimIndicator = nullptr;
    Shape *carryDropsArea = nullptr, *carryNotDropsArea = nullptr;
    Sound *chargeCollectAmbience = nullptr, *moveSound = nullptr, *moveFastSound = nullptr;
};
