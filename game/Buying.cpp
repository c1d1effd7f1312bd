// Purchases: the host takes the price and adds the upgrade on all peers; a client asks and waits for the
// answer.
#include "engine/net/Call.h"
#include "engine/net/Limits.h"
#include "engine/net/Net.h"
#include "engine/net/Questions.h"
#include "game/GameWorld.h"
#include "game/RepeatRules.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/data/DataSynchronizer.h"
#include "systems/network/Chunker.h"
#include "systems/network/Network.h"

REGISTER(RunUpgrades, c) {
    c.remote("remoteBuyUpgrade", &RunUpgrades::remoteBuyUpgrade, FromMember)
        .accepts(longest(100), longest(50), longest(50))
        .remote("remoteUpgradeBought", &RunUpgrades::remoteUpgradeBought, FromHost)
        .remote("remoteUpgradeError", &RunUpgrades::remoteUpgradeError, FromHost)
        .remote("remoteAddUpgrade", &RunUpgrades::remoteAddUpgrade, FromHost);
}

namespace {
// Ends `clientUpgradePending` if the host doesn't answer a purchase.
struct Purchase : Room {
    Questions<> question;
};
Questions<>& purchase() { return Program::current->room<Purchase>().question; }

// True for a repair of an undamaged Kolv, which would cost sand and change nothing.
bool isIdleRepair(const std::string& id, const std::string& teamId) {
    return id.find("kolvsandrepair") != id.npos &&
           Data->real(teamId, ".kolv.health") >= Data->real(teamId, ".kolv.maxhealth");
}
} // namespace

void RunUpgrades::buyUpgrade(const std::string& id, const std::string& teamId, const std::string& playerId) {
    if (isIdleRepair(id, teamId)) return;
    if (Network->isClient()) {
        if (std::exchange(clientUpgradePending, true)) return;
        purchase().end(); // left over if the run or the session ended before the answer
        purchase().ask(*this, {}, [=, this] {
            if (clientUpgradePending) remoteUpgradeError(id, teamId, playerId);
        });
        return remote(this, &RunUpgrades::remoteBuyUpgrade, id, teamId, playerId).toHost();
    }
    if (!requestUpgrade(id, teamId)) return upgradeError(id, teamId, playerId);
    serverAddUpgrade(id, teamId);
    upgradeBought(id, teamId, playerId);
}

// Two players may ask for the same upgrade at the same time, so the host checks again.
void RunUpgrades::remoteBuyUpgrade(std::string id, std::string teamId, std::string playerId) {
    int sender = net().sender();
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    bool isTheirs = tarrow && Network->senderControls(playerId) && tarrow->teamId == teamId &&
                    (ownerOf(id) == teamId || ownerOf(id) == playerId);
    if (!isTheirs) net().refuse("a purchase", "for somebody else"); // the sender gets its answer below
    auto record = upgrades.find(id);
    bool isForSale = record && !(*record)->cost.empty(); // gadgets that are found have no price
    if (isTheirs && isForSale && isUpgradeAddable(id) && !isSoldOut(**record) && !isIdleRepair(id, teamId) &&
        requestUpgrade(id, teamId)) {
        serverAddUpgrade(id, teamId);
        remote(this, &RunUpgrades::remoteUpgradeBought, id, teamId, playerId).to(sender);
    } else
        remote(this, &RunUpgrades::remoteUpgradeError, id, teamId, playerId).to(sender);
}
void RunUpgrades::remoteUpgradeBought(std::string id, std::string teamId, std::string playerId) {
    clientUpgradePending = false;
    purchase().end();
    upgradeBought(id, teamId, playerId);
}
void RunUpgrades::remoteUpgradeError(std::string id, std::string teamId, std::string playerId) {
    clientUpgradePending = false;
    purchase().end();
    upgradeError(id, teamId, playerId);
}

bool RunUpgrades::requestUpgrade(const std::string& id, const std::string& teamId) {
    auto record = upgrades.find(id);
    return record && pay((*record)->cost, teamId);
}
bool RunUpgrades::canAfford(const Costs& costs, Text teamId) const {
    return std::ranges::all_of(
        costs, [&](auto& cost) { return Data->getInventory(cost.first, teamId) >= cost.second; });
}
bool RunUpgrades::pay(const Costs& costs, const std::string& teamId) {
    if (!canAfford(costs, teamId)) return false;
    for (auto& [resource, amount] : costs) Data->changeByInt(teamId + ".inventory." + resource, -amount);
    return true;
}

// Clients get the changed properties first, then the upgrade. The buyer gets its answer last.
void RunUpgrades::serverAddUpgrade(const std::string& id, const std::string& teamId) {
    addUpgrade(id, teamId);
    upgradeAdded(id, teamId);
    Data->synchronizer->manualTick();
    Network->rpcForStates(remote(this, &RunUpgrades::remoteAddUpgrade, id, teamId),
                          {LOADOUT_STAGE_SYNC, LEVEL_STAGE_SYNC});
    // A client whose upgrade data is still on its way would miss this purchase, so that data is sent again.
    for (auto& client : Network->clients)
        if (Network->chunker->isSending(client->peerId, {Chunker::SET_UPGRADE_DATA}))
            client->setUpgradeData(GameWorld->getUpgradeData());
}
void RunUpgrades::remoteAddUpgrade(std::string id, std::string teamId) {
    addUpgrade(id, teamId);
    upgradeAdded(id, teamId);
}
