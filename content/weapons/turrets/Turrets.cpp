#include "content/weapons/turrets/Turrets.h"
#include "content/kolv/CupolaPath.h"
#include "content/kolv/kolv5/WeaponMountingPoints.h"
#include "content/weapons/turrets/MachineGunTurret.h"
#include "engine/scene/Scene.h"
#include "systems/data/Data.h"

REGISTER(Turrets, c) {}

namespace {
constexpr double OVERLAP = 30; // pixels beyond the Kolv's middle up to which the guns of each side shoot
constexpr Vec2 SECOND_GUN_OFFSET(-8, -10); // for a second gun at the same point on the right
} // namespace

void Turrets::init(CupolaPath* cupolaPath) {
    mountingPoints = cupolaPath->parent()->descendant<WeaponMountingPoints>("WeaponMountingPoints");
    if (!mountingPoints)
        return Program::current->log.warn("Turrets have nowhere to stand: there are no mounting points.");
    for (int slot = 0; slot < SLOTS; ++slot)
        Data->follow(this, teamId + ".turrets.weapon" + std::to_string(slot), &Turrets::addTurret, slot);
}

void Turrets::addTurret(int slot, const std::string& type) {
    if (std::exchange(types[size_t(slot)], type) == type) return;
    auto& pair = turrets[size_t(slot)];
    for (auto& old : pair)
        if (old) old->free();
    pair.clear();
    if (type != "machinegun") return;
    for (bool left : {true, false}) {
        auto turret = makeScene<MachineGunTurret>("content/weapons/turrets/MachineGunTurret");
        turret->teamId = teamId;
        turret->left = left;
        turret->thresholdX = globalPosition().x + (left ? OVERLAP : -OVERLAP);
        Node2D* point = mountingPoints->getMountingPoint(left, slot);
        if (!point->children().empty())
            turret->setPosition({left ? -SECOND_GUN_OFFSET.x : SECOND_GUN_OFFSET.x, SECOND_GUN_OFFSET.y});
        point->add(turret);
        pair.push_back(turret);
    }
}

// The guns are added to the hull, not to this node.
void Turrets::onLeave() {
    for (auto& pair : turrets)
        for (auto& turret : pair)
            if (turret) turret->free();
}
