// Changes a Kolv's health. A Kolv that would be destroyed may be rescued, or repaired automatically.
#include "content/kolv/Kolv.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

namespace {
void showHealing(const std::string& teamId) { // called on the host; all peers show it
    if (Kolv* kolv = Level->getKolv(teamId))
        Network->rpcIfState(remote(kolv, &Kolv::autoheal), LEVEL_STAGE_SYNC, HERE_TOO);
}

bool resurrect(const std::string& teamId) {
    if (Data->ofOr(teamId, ".kolv.resurrectcharges", 0).real() <= 0) return false;
    Data->apply(teamId, ".kolv.health", Data->of(teamId, ".kolv.maxhealth"));
    Data->changeByInt(teamId + ".kolv.resurrectcharges", -1);
    showHealing(teamId);
    Value protection = Data->ofOr(teamId, ".kolv.resurrectinvulnerability", 0);
    if (protection.real() > 0) Data->apply(teamId, ".kolv.invulnerabletime", protection);
    return true;
}

// Buys an automatic repair. False if the team doesn't have these or can't pay, or if the health hasn't risen.
bool repair(const std::string& teamId) {
    if (!Data->ofOr(teamId, ".kolv.autorepair", false)) return false;
    auto& upgrades = GameWorld->upgrades;
    UpgradeRecord* record = upgrades.find(teamId, ".kolvsandrepair");
    if (!record) record = upgrades.find(teamId, ".kolvsandrepairstrong");
    if (!record) {
        Logger->error("tried auto heal but no healing ability available", "Data.changeKolvHealth");
        return false;
    }
    double before = Data->real(teamId, ".kolv.health");
    if (!GameWorld->pay((*record)->cost, teamId)) return false;
    GameWorld->addUpgrade((*record)->id, teamId);
    showHealing(teamId);
    return Data->real(teamId, ".kolv.health") > before;
}
} // namespace

void StoreTools::changeKolvHealth(double amount, const std::string& teamId) const {
    auto isProtected = [&] {
        return Data->flag(teamId, ".kolv.healthlocked") || Data->real(teamId, ".kolv.invulnerabletime") > 0;
    };
    auto healthAfter = [&] {
        return std::min(Data->real(teamId, ".kolv.health") + amount, Data->real(teamId, ".kolv.maxhealth"));
    };
    if (!Network->isServer() || isProtected()) return;
    while (healthAfter() <= 0) {
        if (resurrect(teamId)) return;
        if (!repair(teamId)) break;
        if (isProtected()) return;
    }
    Data->apply(teamId, ".kolv.health", healthAfter());
}
