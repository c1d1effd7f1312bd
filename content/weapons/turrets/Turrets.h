// The fifth Kolv's main weapon: up to ten guns on the steps of its hull that shoot by themselves while a wave
// is there. A player in the seat only watches.
#pragma once
#include "content/weapons/PrimaryWeapon.h"
#include <array>

class MachineGunTurret;
class WeaponMountingPoints;

class Turrets : public PrimaryWeapon {
    NODE(Turrets, PrimaryWeapon)
public:
    static constexpr int SLOTS = 5; // each slot has a pair, one gun on each side
    void init(CupolaPath* cupolaPath) override;
    void start() override { started = true; }
    void stop() override { started = false; }
    void addTurret(int slot, const std::string& type); // replaces the guns in that slot
    void onLeave() override;

private:
    WeaponMountingPoints* mountingPoints = nullptr;
    std::array<std::string, SLOTS> types;
    std::array<std::vector<Weak<MachineGunTurret>>, SLOTS> turrets;
};
