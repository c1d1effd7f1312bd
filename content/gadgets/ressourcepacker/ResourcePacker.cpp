/*
 * Spends and restores the charges of a packer and starts its effect. The charges live in Data
 * under the player's id, while the recharge timer is a field that the host counts down in frame. A
 * press passes through executeSpecial1 to setOff, which takes a charge and has the peers spawn an
 * effect under a shared id. When the host's effect has packed, it calls tellPacked, and showPacked
 * finds each peer's copy again by that id.
 */
#include "content/gadgets/ressourcepacker/ResourcePacker.h"
#include "content/gadgets/ressourcepacker/ResourcePackerEffect.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Audio.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Synchronizer.h"

REGISTER(ResourcePacker, c) {
    c.remote("spawnResourcePackerEffect", &ResourcePacker::spawnResourcePackerEffect, FromHost)
        .remote("showPacked", &ResourcePacker::showPacked, FromHost);
}

static const std::string CHARGES_KEY = ".resourcepacker.chargesremaining";

int ResourcePacker::charges() const { return int(Data->ofOr(playerId, CHARGES_KEY, 0).whole()); }
int ResourcePacker::mostCharges() const {
    return int(Data->ofOr(teamId, ".resourcepacker.charges", 0).whole());
}

void ResourcePacker::onReady() {
    // Set before following the value, so that setMostCharges sees no change if it is called with
    // the same number. Otherwise it would refill the charges of a player who returns.
    most = mostCharges();
    // A player who returns keeps the remaining charges.
    if (Network->isServer() && !Data->has(playerId, CHARGES_KEY)) Data->apply(playerId, CHARGES_KEY, most);
    // A recharge that is already running, such as one restored by `keep`, goes on instead of
    // starting over.
    if (Network->isServer() && totalRechargeTime <= 0) checkStartRecharge();
    Data->follow(this, teamId + ".resourcepacker.charges", &ResourcePacker::setMostCharges);
    for (std::string key : {".resourcepacker.packscale", ".resourcepacker.rechargetime"})
        Data->follow(this, teamId + key, &ResourcePacker::onlyFalls, key);
    Data->follow(this, teamId + ".resourcepacker.rechargetime", &ResourcePacker::setRechargeTime);
    Level->addTutorial(this, "resourcepacker", playerId);
}

// ---- charges, on the host ----

void ResourcePacker::setMostCharges(int now) {
    // Every peer stores the new number, but the host alone refills. Any change sets the charges to
    // the new maximum: with 0 of 2 left, a rise to 3 gives 3.
    if (std::exchange(most, now) == now || !Network->isServer()) return;
    Data->apply(playerId, CHARGES_KEY, now);
    checkStartRecharge();
}
// Some properties of the packer may only fall. If one rises, the host restores the lower value.
void ResourcePacker::onlyFalls(std::string key, double now, double before) {
    // A first value, coming from 0, passes. A recharge time that goes from 20 to 25 is put back to
    // 20; that is a fall, so it doesn't set off another correction.
    if (Network->isServer() && before > 0 && now > before)
        later([=, this] { Data->apply(teamId, key, before); });
}
// Starts the full time again whenever a charge is missing, so a press also restarts a recharge
// that is half done. A total of 0 stops the countdown in `frame`.
void ResourcePacker::checkStartRecharge() {
    bool lacksSome = charges() < mostCharges();
    totalRechargeTime = lacksSome ? Data->ofOr(teamId, ".resourcepacker.rechargetime", 0).real() : 0;
    remainingRechargeTime = totalRechargeTime;
}
// A shorter time also counts for the charge that is loading.
void ResourcePacker::setRechargeTime(double seconds) {
    // With 12 seconds left, a new time of 8 leaves 8, while 15 changes nothing. The total stays as
    // it was until the next recharge starts.
    remainingRechargeTime = std::min(remainingRechargeTime, seconds);
}
void ResourcePacker::frame(double dt) {
    if (useCooldown > 0) useCooldown -= dt;
    // The order of the tests matters: the time is taken off in the last one, so it runs on the
    // host alone and just while something recharges.
    if (!Network->isServer() || totalRechargeTime <= 0 || (remainingRechargeTime -= dt) > 0) return;
    Data->changeByInt(playerId + CHARGES_KEY, 1);
    checkStartRecharge();
}

// ---- a press ----

bool ResourcePacker::executeSpecial1(Tarrow* tarrow) {
    if (tarrow == parent() && charges() == 0) Audio->sound("gui_err");
    return Super::executeSpecial1(tarrow);
}
void ResourcePacker::pressed() { child<Sound>("PackingSound")->startSound(); }
void ResourcePacker::setOff(Tarrow&) {
    // The charge has to be gone before checkStartRecharge compares the charges with the maximum,
    // or a full packer wouldn't begin to recharge.
    Data->changeByInt(playerId + CHARGES_KEY, -1);
    checkStartRecharge();
    int uid = Program::current->random.whole(1, 0xffff);
    child<Synchronizer>()->networkRpc(
        remote(this, &ResourcePacker::spawnResourcePackerEffect, uid, globalPosition()), HERE_TOO);
}

void ResourcePacker::spawnResourcePackerEffect(int uid, Vec2 place) {
    // The cooldown is set before the test for a map, so it also runs on a peer that can't show the
    // effect.
    useCooldown = Data->ofOr(teamId, ".resourcepacker.cooldown", 0).real();
    if (!Level->map) return;
    soundPress();
    auto effect = makeScene<ResourcePackerEffect>("content/gadgets/ressourcepacker/ResourcePackerEffect");
    effect->UID = uid;
    // Needed before the effect joins the map: its onReady takes a missing packer to mean that it
    // is merely there to load pictures.
    effect->packer = this;
    effect->setPosition(place);
    effect->setName("Packing" + std::to_string(uid));
    Level->map->add(effect);
}

void ResourcePacker::tellPacked(int uid) {
    child<Synchronizer>()->networkRpc(remote(this, &ResourcePacker::showPacked, uid), HERE_TOO);
}
void ResourcePacker::showPacked(int uid) {
    auto effect =
        Level->map ? Level->map->child<ResourcePackerEffect>("Packing" + std::to_string(uid)) : nullptr;
    if (effect) effect->succeed();
}

void ResourcePacker::keep(SaveRecord& save) {
    save.as("station", 200)
        .forSaves("remainingRechargeTime", remainingRechargeTime)
        .forSaves("totalRechargeTime", totalRechargeTime);
}
