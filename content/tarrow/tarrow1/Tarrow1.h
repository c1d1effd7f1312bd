// The first Tarrow, a flying driller. It flies freely, drills rock that it flies against, and tows drops on
// elastic lines. Each further load slows it down more than the one before.
//
// Its player's peer flies and drills. The host checks the length of the lines, and the peer that simulates a
// load pulls it.
#pragma once
#include "content/tarrow/Tarrow.h"
#include "systems/data/Data.h"

class CarryLine;
class Tile;
class TileHitSounds;

class Tarrow1 : public Tarrow {
    NODE(Tarrow1, Tarrow)
public:
    static constexpr double maxCarryLineLength = 150; // pixels; longer lines break

    double moveSlowdown = 0;  // share of its acceleration that a blow of the drill takes away for a moment
    double carrySlowdown = 0; // share of its speed that the number of its loads takes away
    double hitCooldown = 0;   // seconds until it may drill again
    double spriteLockDuration = 0; // seconds until the drilling pose ends
    Signal<> tileHit;

    double currentSpeed() const override;
    double getCarrySlowdown() const { return carrySlowdown; }

    // ---- drilling: see Tarrow1Drilling.cpp ----
    void drillCheck();
    void playDrillAnim(double rotation, Vec2i tileCoord);
    void emitSparks(Vec2 hitPosition, Vec2i tileCoord, double hitsNeeded, double rotation);

    // ---- carrying: see Tarrow1Carrying.cpp ----
    std::vector<Weak<CarryLine>> carryLines;
    bool dropHit() override;  // drops the farthest load
    bool dropHold() override; // drops the load that it took first

    // ---- jets ----
    void setJetpackStage(int stage);
    void updateJetpackThrusterVisuals(Vec2 move, bool moving, double delta);

    void init() override;
    void kill() override;
    void asMovementDummy() override;
    void onBuilt() override;
    void onEnter() override;
    void physicsStep(double dt) override;

protected:
    void onAttached(Carryable* carryable) override;
    void onDetached(Carryable* carryable) override;
    void tellOfLoss() const;
    void disableEffects() override;
    void enableEffects() override;

private:
    void jetpackBought(std::string owner, int stage);
    double setting(std::string_view name) const { return Data->real(playerId, name); }
    double bonus(std::string_view name) const { return Data->ofOr(playerId, name, 0).real(); }
    bool isSteered() const { return moveDirectionInput != Vec2(); }

    void rest();
    double accelerate(double dt);
    Vec2 fly(double maxSpeed, double dt);
    void showBuff();
    void showTrail();
    void animate(Vec2 travelled, double dt);
    void soundMove(double dt);

    bool canDrill(const Tile& tile) const;
    void bounceOff(Vec2 way, double buff);
    Tile* tileAt(Vec2i coord) const;

    double carryLoad() const;
    double speedUnderLoad() const;
    void updateCarryLines();
    void checkCarryLines();
    void pullCarryables() const;

    AnimatedSprite *drillSprite = nullptr, *drillHit = nullptr;
    AnimatedSprite *thrusterLeftBoost = nullptr, *thrusterRightBoost = nullptr;
    Particles *drillHitParticles = nullptr, *thrusterLeft = nullptr, *thrusterRight = nullptr;
    TileHitSounds* tileHitSounds = nullptr;
    Sound *carryLineSound = nullptr, *carryLoadSound = nullptr, *carryLineBreak = nullptr,
          *carryLineStretch = nullptr, *carryLineGroan = nullptr, *moveSound = nullptr,
          *moveStartSound = nullptr, *moveStopSound = nullptr, *stillSound = nullptr, *pickupSound = nullptr,
          *dropSound = nullptr;
    double moveStopSoundPlayBuffer = 0, moveStartSoundPlayBuffer = 0;
};
