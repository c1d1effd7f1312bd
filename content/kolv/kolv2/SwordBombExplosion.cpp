/*
 * Builds the blast for a sword's bomb from its team's data and passes its hits on to the sword. It
 * joins the battlefield last, when place, damage and direction are set.
 */
#include "content/kolv/kolv2/SwordBombExplosion.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/scene/Scene.h"
#include "systems/data/Data.h"

REGISTER(SwordBombExplosion, c) {}

void SwordBombExplosion::at(Vec2 place, double bladeAngle, PrimaryWeapon& sword) {
    // The level becomes part of the scene's name, so it must be 1 or 2; a stored 5 counts as 2.
    int level = clamp(int(Data->ofOr(sword.teamId, ".sword.stabexplosive", 1).whole()), 1, 2);
    auto blast = makeScene<SwordBombExplosion>("content/kolv/kolv2/SwordBombDirectionalExplosion" +
                                               std::to_string(level));
    blast->teamId = sword.teamId;
    blast->damage = Data->ofOr(sword.teamId, ".sword.stabexplosivedamage", 0).real();
    blast->setPosition(place);
    blast->setRotation(bladeAngle - PI / 2);
    blast->hitMonster.connect(&sword, &PrimaryWeapon::hitMonster);
    Battlefield::addEffect(blast);
}
