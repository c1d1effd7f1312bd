#include "systems/data/OwnedRecords.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include <algorithm>
#include <cmath>

namespace {
void own(Ids& ids, const std::string& prefix) {
    for (auto& id : ids)
        if (id.find('.') == id.npos) id = prefix + "." + id;
}
std::string teamOf(const std::string& playerId) {
    if (Tarrow* tarrow = Tarrows->getTarrow(playerId)) return tarrow->teamId;
    bool mayHaveLeft = !playerId.empty() && Level->loadout;
    return mayHaveLeft ? Level->loadout->getLoadoutTarrowByPlayerId(playerId)->teamId : "";
}
} // namespace

// Rules that change the prices of team1 also count for team2.
UpgradeRecord OwnedRecords::deepDuplicateUpgrade(const Upgrade& record) const {
    auto copy = std::make_shared<Upgrade>(record);
    if (!record.more.empty()) copy->more = record.more.deepCopy();
    if (record.type != "reward")
        for (auto& [resource, amount] : copy->cost)
            amount =
                int(std::round(amount * Data->ofOr("team1.upgrademodifiers.cost.", resource, 1.0).real()));
    return copy;
}

void OwnedRecords::makeInstancedUpgrade(Upgrade& record, const std::string& prefix) const {
    record.trId = plainOf(record.id);
    if (record.id.find('.') == record.id.npos) record.id = prefix + "." + record.id;
    for (auto ids : {&record.limit, &record.unlockslimits, &record.excludelimit, &record.addslots,
                     &record.takeslots, &record.predecessors, &record.locks})
        own(*ids, prefix);
    // The owner gets properties of its own, which begin with the common values. Each machine makes them
    // itself, so nothing is sent.
    for (auto& change : record.propertychanges) {
        if (change.keyClass == "times" || change.keyClass == "cost") continue;
        std::string key = prefix + "." + change.key;
        if (!Data->has(key)) Data->copyQuietly(key, change.key);
        change.key = key;
    }
}

void OwnedRecords::asTarrowGadget(Upgrade& record, const std::string& playerId) const {
    if (playerId.empty()) return;
    std::string plainId(plainOf(record.id));
    record.id = playerId + "." + plainId;
    for (auto& slot : record.takeslots)
        if (plainOf(slot) == SUIT)
            slot = playerId + "." + std::string(SUIT);
        else if (holds(Data->tarrowSupplementSlots, slot))
            slot = playerId + "." + slot;
    for (auto& slot : record.addslots) slot = playerId + "." + slot;
    for (auto& id : record.predecessors) id = playerId + "." + std::string(plainOf(id));

    // The team has only one station for a worn gadget, in one slot, however many players wear the gadget. The
    // station stays when the first of them leaves.
    auto isMates = [&](const std::string& id) { return id != record.id && plainOf(id) == plainId; };
    auto& added = GameWorld->addedGadgetIds;
    if (auto team = added.find(teamOf(playerId));
        team != added.end() && std::ranges::any_of(team->second, isMates)) {
        std::erase_if(record.scenes, [](auto& scene) { return isAtKolv(scene.first); });
        std::erase_if(record.takeslots, isAtKolv);
    }

    // A worn gadget opens a slot for one supplement of the team. If the slot is already filled, the gadgets
    // of further players open none.
    if (record.type != "gadget" || record.addslots.empty()) return;
    std::string place(plainOf(record.addslots[0]));
    for (auto& id : GameWorld->boughtUpgrades) {
        auto bought = ownerOf(id).empty() ? nullptr : Data->find(Data->upgrades, plainOf(id));
        if (bought && !bought->takeslots.empty() && bought->takeslots[0] == place)
            return record.addslots.clear();
    }
}

// The limit "gadgetsupplements" belongs to the team, not to the player.
void OwnedRecords::asTarrowGadgetSupplement(Upgrade& record, const std::string& playerId) const {
    for (auto& limit : record.limit)
        if (limit != "gadgetsupplements") limit = playerId + "." + limit;
}

// Once a player has chosen a supplement, closes its slot for the whole team, also for players who return.
void OwnedRecords::removeAvailableTechSlotsForSupplement(const Upgrade& record,
                                                         const std::string& playerId) const {
    if (record.takeslots.empty()) return;
    std::string place(plainOf(record.takeslots[0])), team = teamOf(playerId);
    std::erase_if(GameWorld->availableTechSlots, [&](auto& slot) {
        return plainOf(slot) == place && ownerOf(slot).starts_with("player") &&
               teamOf(std::string(ownerOf(slot))) == team;
    });
}

void OwnedRecords::asTarrowGadgetUpgrade(Upgrade& record, const std::string& teamId) const {
    if (!record.followstarrowgadget) return;
    record.predecessors.clear();
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId))
        record.predecessors.push_back(tarrow->playerId + "." + record.root);
    record.predecessorsany = record.keepunavailablepredecessors = true;
}
