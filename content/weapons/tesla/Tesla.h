// The fourth Kolv's main weapon. A crystal rises out of the roof. The player steers a mark over the field,
// holds the trigger until the rings close, and releases it: lightning strikes there, and may leave an orb
// that does more damage.
//
// Every peer simulates the charge. The peer with authority decides about each strike and sends it to the
// others: see `fire`.
#pragma once
#include "content/weapons/PrimaryWeapon.h"
#include "engine/scene/Tween.h"
#include "game/Listeners.h"
#include "systems/data/Data.h"

class Kolv4_3DRing;
class Particles;
class Reticle;
class RingSounds;
class Sprite;
class TeslaArc;
class TeslaPolarFx;
class TeslaThunder;

class Tesla : public PrimaryWeapon, public LossListener {
    NODE(Tesla, PrimaryWeapon)
public:
    enum class Shot : uint8_t { Plain, Perfect, Quick };
    double fireValue = 0, specialValue = 0;
    double maxCharge = 1, shotCharge = 0; // while the trigger is held, shotCharge grows beyond maxCharge
    int remaingingQuickshots = 0;         // 0 or 1
    double clampedShotCharge() const { return clamp(shotCharge, 0, 1); }
    bool perfectTimingEnabled() const { return window > 0; }
    // A shot is perfect if its charge lies between `perfectFrom` and `perfectUntil`.
    double perfectFrom() const { return maxCharge - 0.3 * window; }
    double perfectUntil() const { return maxCharge + 1.3 * window; }
    Reticle* reticle = nullptr;

    void init(CupolaPath*) override;
    void start() override;
    void stop() override;
    void onGameLost() override;
    void inputs(Vec2 moveValue, double fire, double special, Vec2 mouse) override;
    Bytes getDeltaData() override; // 16 bytes
    void setDeltaData(const Bytes& buffer) override;
    Bytes getInitialData() override; // also contains the orbs that this weapon has left
    void setInitialData(const Bytes& buffer) override;
    std::string getFireName() const override { return "level.station.battle.navbar.shoot"; }
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    double value(std::string_view key) const { return Data->ofOr(teamId, key, 0).real(); }
    void play(std::string_view sound) const;
    bool isSecond() const; // true for the second weapon of its seat, which mirrors the first
    std::vector<TeslaThunder*> orbs() const; // all orbs of the team
    void setWindow(double seconds) { window = std::max(0.0, seconds); }
    void setMaxCharge(double charge) { maxCharge = std::max(0.1, charge); }
    void stationHitTop();

    void charge(double dt);
    void release();
    void fire(Shot kind);
    void shootSingle(int kind, Vec2 place, int64_t orb, int64_t fed);
    bool feed(int64_t orb, double strength, Vec2 place); // false if there is no such orb
    void addOrb(int64_t number, Vec2 place, double radius, double strength);
    TeslaThunder* makeStrike(Vec2 place, int64_t number);
    void applyDamageFromOrbs(double dt);

    // ---- the look, see TeslaLook.cpp ----
    void showPerfect();
    void showCharge(double dt);
    void aimArcs();
    void showStrike(Shot kind, Vec2 place);
    void flashTo(Vec2 place, bool perfect);
    void controlShootArc(TeslaArc* arc, double share, double power, bool bends);

    double window = 0;
    Vec2 mouseGlobal;
    bool isCharging = false, reloadedSoundPlayed = false, shotFirstArc = false;
    double chargePulse = 0, oldCharge = 0, chargeBuffer = 0, shiver = 0;
    Node2D *crystalCenter = nullptr, *crystalSprites = nullptr, *crystalLight = nullptr,
           *stationLight = nullptr;
    TeslaPolarFx* crystalField = nullptr;
    Kolv4_3DRing *back = nullptr, *front = nullptr;
    RingSounds* ringSounds = nullptr;
    TeslaArc *arcAim = nullptr, *shootAim = nullptr, *perfectHitArc = nullptr;
    std::vector<TeslaArc*> coilArcs, capArcs; // arcs up to the rings; arcs at both halves of the cap
    std::vector<Sprite*> coils;
    // Sparks at coils and roof; sparks during the perfect moment.
    std::vector<Particles*> chargeSparks, perfectSparks;
    Particles *crystalSparks = nullptr, *ringSparks = nullptr; // visible while the charge is full
};
