// One machine gun of the turret. It keeps its own pace: the turret only says how hard the trigger is pressed.
#pragma once
#include "content/kolv/Foes.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Tween.h"

class MuzzleFlash;
class Sprite;

class GunBarrel : public Node2D {
    NODE(GunBarrel, Node2D)
public:
    bool flip_h = false; // the right one
    std::string teamId;
    Signal<Hittable*, std::string, double, double> hit_monster; // by one of its bullets

    // A step. Gives the seconds until the next shot if it fired in this one, else 0; a delay replaces what is left.
    double proc(double delta, double gunPressedValue, double delay = 0);
    void setBarrelSize(int64_t index);
    Vec2 getSpawnPoint() const; // these two in the world
    Vec2 getShellSpawnPosition() const;
    bool isFiring() const { return _is_firing; }
    bool isRight() const { return flip_h; }
    static double getMachineGunReloadSpeedForTeam(std::string_view teamId);

    int shotsFired = 0;
    double fastFireVolume = 0; // decibels that a long burst loses, so that two guns don't drown all else

    void onBuilt() override;

private:
    void fireGunBullet();

    Sprite* top = nullptr;
    Node2D *muzzle = nullptr, *ejector = nullptr;
    MuzzleFlash* flash = nullptr;
    Weak<Tween> recoil;
    double gunCooldown = 0;
    int size = 0;
    bool _is_firing = false;
};
