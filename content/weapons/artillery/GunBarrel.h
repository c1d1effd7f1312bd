// One machine gun of the turret. It counts the time between its shots itself; the turret tells it how far the
// trigger is pressed.
#pragma once
#include "content/kolv/Foes.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Tween.h"

class MuzzleFlash;
class Sprite;

class GunBarrel : public Node2D {
    NODE(GunBarrel, Node2D)
public:
    bool flipH = false; // true for the gun on the right
    std::string teamId;
    Signal<Hittable*, std::string, double, double> hitMonster; // emitted for hits of its bullets

    // Runs one step. Returns the seconds until the next shot if the gun has just fired, otherwise 0. A
    // `delay` above 0 replaces the time until the next shot.
    double proc(double delta, double gunPressedValue, double delay = 0);
    void setBarrelSize(int64_t index);
    Vec2 getSpawnPoint() const;         // where bullets appear in the world
    Vec2 getShellSpawnPosition() const; // where empty cases appear in the world
    bool isFiring() const { return firing; }
    bool isRight() const { return flipH; }
    static double getMachineGunReloadSpeedForTeam(std::string_view teamId);

    int shotsFired = 0;
    // By how many decibels the sound of a long burst is lowered, so that two guns don't drown out everything
    // else.
    double fastFireVolume = 0;

    void onBuilt() override;

private:
    void fireGunBullet();

    Sprite* top = nullptr;
    Node2D *muzzle = nullptr, *ejector = nullptr;
    MuzzleFlash* flash = nullptr;
    Weak<Tween> recoil;
    double gunCooldown = 0;
    int size = 0;
    bool firing = false;
};
