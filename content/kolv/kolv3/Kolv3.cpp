/*
 * In each frame, once the Kolv has a team, this gathers the position and direction of the flak
 * barrels in use on its started turrets and gives them to one shared emitter, which onBuilt looks
 * up.
 */
#include "content/kolv/kolv3/Kolv3.h"
#include "content/weapons/artillery/Artillery.h"
#include "content/weapons/artillery/GunBarrel.h"
#include "content/weapons/artillery/flakgunparticles/FlakGunParticles.h"

REGISTER(Kolv3, c) {}

void Kolv3::onBuilt() {
    Kolv::onBuilt();
    cases = child<FlakGunParticles>("FlakGunParticles");
}

void Kolv3::frame(double dt) {
    Kolv::frame(dt);
    if (teamId.empty()) return;
    std::vector<FlakGunParticles::Gun> guns;
    for (auto weapon : getWeapons()) {
        auto turret = as<Artillery>(weapon);
        if (!turret || !turret->started) continue;
        if (turret->isFirstFlakInUse())
            guns.push_back({turret->getFirstBarrelSpawnPosition(), turret->getFirstFlakNormal()});
        if (turret->isSecondFlakInUse())
            guns.push_back({turret->getSecondBarrelSpawnPosition(), turret->getSecondFlakNormal()});
    }
    // An empty list is passed on too, with a reload of 0, so the emitter learns that no gun is in
    // use.
    double reload = guns.empty() ? 0 : GunBarrel::getMachineGunReloadSpeedForTeam(teamId);
    cases->updateWeaponParticles(reload, guns);
}
