// The part of the jumper that throws blades. Its player's peer decides about each throw; all peers show the
// same flight.
#include "content/map/Map.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tarrow/tarrow3/Kunai.h"
#include "content/tarrow/tarrow3/KunaiTrajectoryPredictor.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/options/TarrowInputSettings.h"
#include "systems/style/Style.h"
#include <algorithm>

namespace {
constexpr double KUNAI_COOLDOWN_MIN_MULTIPLIER = 0.3; // however strong a buff is
constexpr double SHORTEST_STAR_SECONDS = 0.017;       // between two stars, even with buffs

// The highest level of an upgrade that the player has bought, or 0. The levels are tried from
// `most` downward under keys such as "player1.tarrow3kunaidamage2", so the first hit is the
// highest.
int bought(const std::string& playerId, std::string_view upgrade, int most) {
    for (int level = most; level > 0; --level)
        if (holds(GameWorld->boughtUpgrades, playerId + "." + std::string(upgrade) + std::to_string(level)))
            return level;
    return 0;
}
} // namespace

bool Tarrow3::isReady(std::string_view cooldown) const { return cooldownManager->isReady(cooldown); }
bool Tarrow3::hasStar() const { return bool(Data->ofOr(playerId, ".tarrow3.hasshuriken", false)); }
// Covers only the jumper's own state. Cooldowns and the chain are left to the callers, as the
// star, the kunai and the drawn-back arm each need a different check.
bool Tarrow3::checkGenCanThrow() const {
    return canAct() && !isInsideKolv && !loadoutClimbingMode && !drillClimbActive;
}

// ---- keys ----

// Called when the throw key is pressed. The arm is drawn back at once.
void Tarrow3::onThrowPressed() {
    child<Sound>("FirstClick")->startSound();
    if (checkGenCanThrow() && !chainActive()) looks.startThrow("throw_kunai_");
}

void Tarrow3::startAutoShoot() {
    autoShoot = true;
    handleAutoKunaiReady();
}
// Doesn't look at `autoShoot`, so whoever calls this for a repeated throw has to check it.
void Tarrow3::handleAutoKunaiReady() {
    if (isPlayedHere() && isReady("kunai") && checkGenCanThrow()) throwKunai(false);
}

// One key for two things: a carried gadget goes first, and a star is thrown only if there is none.
// If neither can be thrown, a sound tells the player so. The list of loads can have empty entries,
// hence the test in `isGadget`.
void Tarrow3::throwShuriken() {
    autoShoot = false;
    auto isGadget = [](auto& each) { return each && each->carryableType == "gadget"; };
    auto gadget = std::ranges::find_if(carriedCarryables, isGadget);
    if (gadget != carriedCarryables.end()) return throwCarryable(*gadget);
    if (hasStar() && checkGenCanThrow() && isReady("kunai_special")) return throwKunai(true);
    child<Sound>("EmptyBombsound")->startSound();
}

// ---- a throw ----

void Tarrow3::throwKunai(bool charged) {
    // Without an aim there is no throw. The length is brought to 1 because the blade's velocity is
    // this vector times a fixed speed. The start is sent along, since the jumper may be at a
    // slightly different place on each peer.
    Vec2 aim = getAimDirection("aim1_snap").normalized();
    if (aim == Vec2()) return;
    synchronizer->networkRpc(remote(this, &Tarrow3::networkThrowKunai, charged, aim, globalPosition()), true);
}

void Tarrow3::networkThrowKunai(bool charged, Vec2 aim, Vec2 start) {
    // Only the host checks the upgrade, as a client may hear of it later than of the throw.
    if (charged && net().isHost() && net().sender() != HOST && !hasStar())
        return net().refuse("a throw", "the player has no star");
    constexpr int MOST_IN_FLIGHT = 50; // more than anybody can throw in time
    auto isOwn = [this](auto& node) {
        auto blade = as<Kunai>(node.get());
        return blade && blade->tarrow == this;
    };
    // The blades are children of the jumper's parent, so they are counted among its siblings;
    // stars count too. This comes before the animation and the cooldown, so a refused throw leaves
    // no trace.
    if (std::ranges::count_if(parent()->children(), isOwn) >= MOST_IN_FLIGHT)
        return net().refuse("a throw", "too many");
    handleThrowAnim(aim, charged);
    auto flash = child<AnimatedSprite>("KunaithrowVfx");
    // Mirrors the flash with each throw, so that two in a row don't look the same.
    flash->setScale({1, -flash->scale().y});
    flash->setRotation(aim.angle());
    flash->restart("kunaithrow");
    auto blade = makeScene<Kunai>(Kunai::SCENE);
    if (!blade) return;
    blade->tarrow = this;
    blade->playerId = playerId, blade->teamId = teamId;
    blade->charged = charged;
    blade->damage = setting(".tarrow3.kunaidamage");
    if (charged) blade->radius = setting(".tarrow3.shurikenstrength");
    blade->sharpness = bought(playerId, "tarrow3kunaidamage", Kunai::SHARPEST);
    blade->hasFastThrow = bought(playerId, "tarrow3kunaicooldown", 3) > 0;
    // Ranges from 1 to 3: without the upgrade it is 1, with its second level 3.
    blade->shurikenLevel = 1 + bought(playerId, "tarrow3shurikenstrength", 2);
    blade->flight.velocity = aim * (charged ? Kunai::STAR_SPEED : Kunai::SPEED);
    // `start` is a place in the world, but a blade under a 2D parent is placed in that parent's
    // coordinates.
    blade->setPosition(parent()->as2D() ? parent()->as2D()->toLocal(start) : start);
    parent()->insert(index(), blade);

    double buff = bonus(".tarrow.drillbuff");
    if (charged) {
        // With a rest of 5 seconds, a buff of 0.4 leaves 3 seconds. From a buff of 1 on, the
        // product would be 0 or less, and the shortest time applies instead.
        double rest = Data->ofOr(playerId, ".tarrow3.shurikencooldown", 5).real();
        cooldownManager->setCooldown("kunai_special",
                                     buff > 0 ? std::max(rest * (1 - buff), SHORTEST_STAR_SECONDS) : rest);
    } else
        cooldownManager->setCooldown("kunai", setting(".tarrow3.kunaicooldown") *
                                                  clamp(1 - buff, KUNAI_COOLDOWN_MIN_MULTIPLIER, 1));
    mined(charged ? 0.5 : 1);
}

void Tarrow3::handleThrowAnim(Vec2 aim, bool isStar) {
    looks.applyFacingHint(aim.x);
    // Hanging is asked first, so a star thrown from the chain also shows the hanging throw.
    looks.startThrow(motion.gait == Gait::Hanging ? "shoot_hanging_"
                     : isStar                     ? "throw_shuriken_"
                                                  : "throw_kunai_");
    child<Sound>(isStar ? "ThrowShuriken" : "ThrowBomb")->startSound();
    constexpr double DECIBELS_BY_LEVEL[] = {-10, -6, 0};
    // A star counts as level 0 and so never gets the extra sound. For a kunai, levels 1 to 3 pick
    // the entries 0 to 2, so the table needs as many entries as the highest level asked for here.
    int level = isStar ? 0 : bought(playerId, "tarrow3kunaicooldown", 3);
    if (level == 0) return;
    auto fast = child<Sound>("FastThrowSound");
    fast->setAdditionalVolume(DECIBELS_BY_LEVEL[level - 1]);
    fast->startSound();
}
void Tarrow3::networkThrowAnim(Vec2 aim) { handleThrowAnim(aim, false); }

// ---- sonar ----

void Tarrow3::askForSonar(Vec2i middle) { remote(this, &Tarrow3::revealBySonar, middle).toHost(); }
bool Tarrow3::reachesByBlade(Vec2i cell) const {
    double reach = BladeFlight::KUNAI_MAX_DISTANCE * 2 + FARTHEST_CALL_DISTANCE;
    return Level->map && Level->map->getTilePos(cell).distanceTo(globalPosition()) <= reach;
}
void Tarrow3::revealBySonar(Vec2i middle) {
    constexpr double REVEAL_SECONDS_PER_STEP = 0.12;
    int range = int(bonus(".tarrow3.bouncesonarrange"));
    Map* map = Level->map;
    Random& dice = Program::current->random;
    Kunai::eachInSonar(middle, range, [&](Vec2i cell, int steps) {
        if (map->getTileData().getHardnessv(cell) < 0 || map->isCaveTile(cell)) return;
        // Farther cells appear later, and chance blurs the rings: a cell 5 steps away gets 0.6
        // seconds times 0.6 to 1.4, thus 0.36 to 0.84.
        map->networkRevealTile(cell, steps * REVEAL_SECONDS_PER_STEP * dice.real(0.6, 1.4));
    });
}

// ---- aiming ----

void Tarrow3::updateTrajectoryPrediction() {
    // Stays zero unless the preview may be shown, and zero hides it below. While the throw key is
    // held, the preview remains even during the cooldown.
    Vec2 aim;
    if (isPlayedHere() && bool(Data->ofOr(playerId, ".tarrow3.bouncepreview", false)) && !isInsideKolv &&
        !chainActive() && (isReady("kunai") || pressingThrow))
        aim = getAimDirection("aim1_snap").normalized();
    predictor->setVisible(aim != Vec2());
    if (aim != Vec2()) predictor->updatePrediction(globalPosition(), aim * Kunai::SPEED);
}

void Tarrow3::onShowTarrowAimIndicatorChanged() {
    if (!aimIndicator) return;
    aimIndicator->setVisible(isPlayedHere() && !loadoutClimbingMode && inputSettings->showAimIndicator);
}
// Turns the pointer smoothly to a new aim. If there was no aim before, it appears there at once.
void Tarrow3::updateAimIndicator(double dt) {
    constexpr double SWING_RATE = 30; // how quickly the pointer follows the aim
    if (!aimIndicator->isVisible()) return;
    Vec2 aim = getAimDirection("rope_snap");
    // Reads the opacity that the last step left, so it must come before the line that sets it.
    double share = aimIndicator->opacity() > 0 ? atRate(SWING_RATE, dt) : 1;
    aimIndicator->setOpacity(aim != Vec2());
    if (aim != Vec2()) aimIndicator->setRotation(lerpAngle(aimIndicator->rotation(), aim.angle(), share));
}
