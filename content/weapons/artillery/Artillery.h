// The third Kolv's main weapon: a turret that rises out of the roof. One trigger is held and released to fire
// grenades along the shown arc; the other one fires one or two machine guns.
//
// All peers run the same turret. The peer with authority reads the input and sends it to the others, which
// fire the same shots. Only the hits on the peer with authority count.
#pragma once
#include "content/weapons/PrimaryWeapon.h"
#include "engine/scene/Tween.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

class GunBarrel;
class Line;
class MortarBarrel;
class Path;
class RayNode;
class Sound;

class Artillery : public PrimaryWeapon, public PaletteListener {
    NODE(Artillery, PrimaryWeapon)
public:
    Colour gunAimLineColor = Colour::fromHex("#0891B4"); // colour of the arc and the sight

    // ---- functions of all main weapons ----
    void init(CupolaPath* cupolaPath) override;
    void start() override;
    void stop() override;
    void inputs(Vec2 moveValue, double fireValue, double specialValue, Vec2 mouseGlobal) override;
    Bytes getDeltaData() override;
    void setDeltaData(const Bytes& buffer) override;
    std::string getFireName() const override { return "level.station.battle.navbar.artilleryshoot"; }
    std::string getSpecialName() const override { return "level.station.battle.navbar.artilleryflak"; }

    // ---- the mortar ----
    double getGrenadeVelocity() const;
    void fireGrenade(bool isMultishot = false, bool isFirstShot = true);
    double mortarPressedValue = 0, gunPressedValue = 0; // how far the triggers are pressed, 0 to 1
    double mortarChargeProgression = 0;                 // charge of the next grenade, 0 to 1
    int mortarShotsLeft = 0;                            // shots left in the present volley
    double mortarCooldown = 0;

    // ---- the joint that carries all barrels ----
    Node2D* joint = nullptr;
    double currentSpeed = 0;

    // ---- the empty cases of the guns ----
    bool isFirstFlakInUse() const;
    bool isSecondFlakInUse() const;
    Vec2 getFirstBarrelSpawnPosition() const;
    Vec2 getSecondBarrelSpawnPosition() const;
    Vec2 getFirstFlakNormal() const;
    Vec2 getSecondFlakNormal() const { return -getFirstFlakNormal(); }

    void updateStyleColor() override;
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void setMortarSize(int size);
    void setGunSize(int size);
    void setGuns(int count);
    double value(std::string_view key) const { return Data->real(teamId, key); }
    bool has(std::string_view upgrade) const { return Data->flag(teamId, upgrade); }
    bool isMoving() const { return station && station->isRunning(); }
    Sound* sound(const std::string& name) const;
    Sound* soundOfSize(const char* name, int count) const; // the variant for the mortar's present size

    void runVolley(double dt);
    void turn(double dt);
    double steer(double maxSpeed);
    void fireGuns(double dt);
    void reload(double dt);
    void charge(double dt);
    void startReloadSound();
    void stunAround();

    void setAmmoSize(int frame);
    void showBand(double reloadSeconds);
    void showVolleyBand(int64_t grenades);

    // These functions are in ArtilleryAim.cpp.
    void hideAimLines();
    void updateMortarAimLine();
    std::vector<Vec2> predictShot() const;
    void updateGunAimLine();

    Node2D *ball = nullptr, *cog = nullptr, *band = nullptr, *bandMulti = nullptr, *target = nullptr;
    MortarBarrel* mortar = nullptr;
    GunBarrel *gun1 = nullptr, *gun2 = nullptr;
    Path* prediction = nullptr;
    Line *mortarAimLine = nullptr, *gunAimLine = nullptr;
    RayNode* gunRay = nullptr;
    Weak<Tween> station; // moves the turret out of the roof or back

    double remoteRotation = 0, lastRotation = 0;
    double mortarLastFullCooldown = 1, mortarChargeDuration = 0, mortarInterShotCooldown = 0;
    double bandStep = -24;
    int shotSoundId = 0;
};
