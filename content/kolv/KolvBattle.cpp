// The part of a Kolv that handles its weapons, their players and the ability keys.
#include "content/gadgets/PrimaryGadget.h"
#include "content/kolv/CupolaPath.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/SecondaryStation.h"
#include "content/shared/PathProbe.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"

// ---- the Kolv's weapons ----

void Kolv::armStations(int weaponsEach) {
    if (!Network->isServer()) return; // the other peers get the weapons from the host
    for (auto station : stations)
        while (station->isVisible() && int(station->getControlledWeapons().size()) < weaponsEach)
            if (!addWeapon(station)) return;
}

PrimaryWeapon* Kolv::addWeapon(KolvStation* station) {
    return remoteAddWeapon(Program::current->random.whole(), station);
}

// Lets two weapons of one station mirror each other. They start apart, as they would overlap in the middle.
static void mirror(PrimaryWeapon& one, PrimaryWeapon& other) {
    constexpr double STARTING_SHARE = 0.41; // share of the rail between its end and the weapon
    auto first = as<PathRider>(&one), second = as<PathRider>(&other);
    if (!first || !second || !first->pathProbe || !second->pathProbe) return;
    second->inverse = true;
    if (double place = first->pathProbe->share(); place > STARTING_SHARE && place < 1 - STARTING_SHARE)
        first->pathProbe->setShare(first->remotePosition = STARTING_SHARE);
    second->remotePosition = 1 - first->pathProbe->share();
    second->pathProbe->setShare(second->remotePosition);
}
// The weapon of the second seat starts beside that of the first one, or their players would see only one.
static void moveAside(PrimaryWeapon& weapon) {
    constexpr double STARTING_SHARE = 0.25; // of the rail
    if (auto rider = as<PathRider>(&weapon); rider && rider->pathProbe)
        rider->pathProbe->setShare(rider->remotePosition = STARTING_SHARE);
}
// A weapon that is bought during a battle fights at once.
static void joinBattle(PrimaryWeapon& weapon) {
    weapon.start();
    tree().each<BattleListener>(weapon.teamId + "-battle-start-stop-listener", [&](auto& each) {
        if (weapon.isAbove(as<Node>(&each))) each.start();
    });
}

PrimaryWeapon* Kolv::remoteAddWeapon(int64_t uid, KolvStation* station) {
    if (primaryWeapon.empty()) return nullptr;
    std::string name = upperCamel(primaryWeapon);
    auto weapon = makeScene<PrimaryWeapon>("content/weapons/" + primaryWeapon + "/" + name);
    if (!weapon) return nullptr;
    weapon->teamId = teamId;
    weapon->UID = uid;
    weapon->showcaseMode = showcaseMode;
    // Remote calls find the weapon by its name, so the name must be the same on all peers.
    weapon->setName(name + std::to_string(uid));
    child("WeaponContainer")->add(weapon);
    weapon->init(child<CupolaPath>("CupolaPath"));
    station->addControlledWeapon(weapon);
    auto& all = station->getControlledWeapons();
    if (all.size() == 1 && station != stations[0]) moveAside(*weapon);
    if (all.size() == 2) mirror(*all[0], *weapon);
    if (all[0]->started) joinBattle(*weapon);
    return weapon;
}

std::vector<PrimaryWeapon*> Kolv::getWeapons() const {
    std::vector<PrimaryWeapon*> weapons;
    for (auto& each : child("WeaponContainer")->children())
        if (auto weapon = as<PrimaryWeapon>(each.get())) weapons.push_back(weapon);
    return weapons;
}

bool Kolv::weaponsStarted(std::string_view teamId, int count) {
    Kolv* kolv = Level->getKolv(teamId);
    int running = 0;
    if (kolv)
        for (auto station : kolv->stations)
            for (auto weapon : station->getControlledWeapons())
                if ((running += weapon->started) == count) return true;
    return false;
}

bool Kolv::gadgetFights(const std::string& teamId, const std::string& techId) {
    Kolv* kolv = Level->getKolv(teamId);
    if (!kolv || kolv->collapsed || !Data->ofOr(teamId, ".monsters.wavepresent", false)) return false;
    return Tarrows->oneInsideStation(teamId) || Data->ofOr(teamId, "." + techId + ".autonomy", false);
}

// ---- the second station ----

void Kolv::openSecondaryStation(bool open) {
    auto station = stations.size() > 1 ? as<SecondaryStation>(stations[1]) : nullptr;
    if (!station) return;
    if (!open && station->getTarrowInStation()) station->forceTarrowExit();
    open ? station->enable() : station->disable();
    openRoom("Left", "SecondaryStation", open);
    if (open) armStations(int(Data->ofOr(teamId, ".kolv.mainweapons", 0).whole()));
}

// ---- battle: every peer runs these on the orders of the seated player's machine ----

bool Kolv::senderSitsIn(const KolvStation* station) {
    Tarrow* tarrow = station->getTarrowInStation();
    return Network->senderControls(tarrow ? tarrow->playerId : "");
}
bool Kolv::senderSitsHere() const { return std::ranges::any_of(stations, senderSitsIn); }
void Kolv::playForTeam(std::string_view sound) const {
    if (!Tarrows->local.getAllFromTeam(teamId).empty()) child<Sound>(sound)->startSound();
}

void Kolv::startWeapons(int index) {
    playForTeam("ChargeOn");
    for (auto weapon : stations[size_t(index)]->getControlledWeapons()) weapon->start();
    tree().each<BattleListener>(teamId + "-battle-start-stop-listener", [](auto& each) { each.start(); });
}
void Kolv::stopWeapons(int index) {
    playForTeam("ChargeOff");
    for (auto weapon : stations[size_t(index)]->getControlledWeapons()) {
        weapon->inputs({}, 0, 0, {});
        weapon->stop();
    }
    tree().each<BattleListener>(teamId + "-battle-start-stop-listener", [](auto& each) { each.stop(); });
}

// The first gadget that can use the press takes it. The host then tells the other peers, whose copies may
// have refused it.
static void executeAbility(const std::string& group, bool (BattleAbility::*execute)(),
                           void (PrimaryGadget::*tell)()) {
    tree().each<BattleAbility>(group, [=](BattleAbility& each) {
        if (!(each.*execute)()) return false;
        auto gadget = as<PrimaryGadget>(&each);
        if (gadget && Network->isServer()) Network->rpcIfState(remote(gadget, tell), LEVEL_STAGE_SYNC);
        return true;
    });
}
void Kolv::executeBattle1() {
    executeAbility(teamId + "-kolv_ability1", &BattleAbility::executeBattle1,
                   &PrimaryGadget::remoteExecuteBattle1);
}
void Kolv::executeBattle2() {
    executeAbility(teamId + "-kolv_ability2", &BattleAbility::executeBattle2,
                   &PrimaryGadget::remoteExecuteBattle2);
}
