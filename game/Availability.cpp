// Which upgrades a run offers: limits, slots, locks, and the list that is updated after each addition.
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"

void RunUpgrades::clearUpgrades() {
    upgrades.clear();
    for (auto ids : {&boughtUpgrades, &lockedUpgrades, &upgradeLimits, &availableTechSlots}) ids->clear();
    addedGadgetIds.clear();
    clientUpgradePending = false;
}

// ---- limits and slots ----

void RunUpgrades::setUpgradeLimitAvailable(const std::string& limit) {
    if (isUpgradeLimitAvailable(limit))
        return Logger->error("trying to add a tech limit that's already available",
                             "GameWorld.setUpgradeLimitAvailable", limit);
    upgradeLimits.push_back(limit);
}
void RunUpgrades::removeAvailableUpgradeLimit(const std::string& limit) {
    if (!dropOne(upgradeLimits, limit))
        Logger->error("trying to remove a tech limit that's not available",
                      "GameWorld.removeAvailableUpgradeLimit", limit);
}
bool RunUpgrades::isUpgradeLimitedBy(const Upgrade& record, const Ids& limits, bool ignoreSelf) const {
    auto counts = [&](auto& limit) { return !ignoreSelf || limit != record.id; };
    return std::ranges::any_of(record.limit, [&](auto& id) { return counts(id) && !holds(limits, id); }) ||
           std::ranges::any_of(record.excludelimit,
                               [&](auto& id) { return counts(id) && holds(limits, id); });
}
bool RunUpgrades::areUpgradeSlotsAvailable(const Upgrade& record) const {
    return std::ranges::all_of(record.takeslots, [&](auto& slot) { return holds(availableTechSlots, slot); });
}

bool RunUpgrades::isTarrowGadgetSupplement(const Upgrade& record) {
    return record.type == "supplement" && std::ranges::any_of(record.takeslots, [](auto& slot) {
               return !ownerOf(slot).empty() && holds(Data->tarrowSupplementSlots, plainOf(slot));
           });
}
bool RunUpgrades::isTarrowsuitSupplement(const Upgrade& record) {
    return record.type == "supplement" && holds(record.takeslots, "tarrowsupplement");
}

// ---- what can be bought ----

// A plain id with a team stands for the team's gadget: "shield" for "team1.shield". For gadgets that a Tarrow
// wears, it stands for that of the first player.
bool RunUpgrades::isUpgradeAddable(Text id, const std::string& team) const {
    auto known = upgrades.find(id);
    auto record = known ? *known : Data->find(Data->gadgets, id);
    std::string own(id);
    if (!team.empty() && ownerOf(id).empty())
        own = (record && isWorn(*record) ? "player1" : team) + "." + own;
    if (holds(lockedUpgrades, own)) return false;
    if (holds(boughtUpgrades, own) && (!record || record->repeatable.empty())) return false;
    if (!record) return true;

    bool slotsFree = team.empty()
                         ? areUpgradeSlotsAvailable(*record)
                         : std::ranges::all_of(record->takeslots, [&](auto& slot) {
                               bool suit = slot == SUIT || slot == "tarrowsupplement";
                               return holds(availableTechSlots, (suit ? "player1" : team) + "." + slot);
                           });
    if (!slotsFree) return false;

    // A repeatable upgrade opens its successors as soon as it can be bought.
    auto counts = [&](const std::string& before) {
        if (holds(boughtUpgrades, before)) return true;
        auto other = upgrades.find(before);
        return other && !(*other)->repeatable.empty() && isUpgradeAddable(before);
    };
    return record->predecessorsany && !record->predecessors.empty()
               ? std::ranges::any_of(record->predecessors, counts)
               : std::ranges::all_of(record->predecessors, counts);
}

// ---- what is available ----

void RunUpgrades::updateAvailableUpgrades(const std::string& owner) {
    if (!owner.empty()) addAvailableUpgrades(owner);
    dropUnreachable(owner);
    for (auto [id, record] : upgrades) record->successors.clear();
    for (auto [id, record] : upgrades)
        for (auto& before : record->predecessors)
            if (auto found = upgrades.find(before)) (*found)->successors.push_back(id);
}

// Repeats until nothing changes, as each upgrade that becomes available may open its successors.
void RunUpgrades::addAvailableUpgrades(const std::string& owner) {
    std::vector<UpgradeRecord> candidates;
    for (auto [id, plain] : Data->upgrades) {
        if (upgrades.find(owner + ".", id)) continue;
        auto record = Data->deepDuplicateUpgrade(*plain);
        // Also gives the owner a copy of the properties that the upgrade changes. The game reads them even if
        // the upgrade never becomes available.
        Data->makeInstancedUpgrade(*record, owner);
        Data->asTarrowGadgetUpgrade(*record, owner);
        bool followsNobody = record->followstarrowgadget && record->predecessors.empty();
        if (!followsNobody && !isUpgradeLimited(*record)) candidates.push_back(record);
    }
    auto mustWait = [&](const UpgradeRecord& record) {
        if (record->tier == 0) return !holds(boughtUpgrades, record->id);
        auto isPresent = [&](auto& before) { return upgrades.find(before); };
        return !record->predecessors.empty() &&
               !(record->predecessorsany ? std::ranges::any_of(record->predecessors, isPresent)
                                         : std::ranges::all_of(record->predecessors, isPresent));
    };
    for (int pass = 0; !candidates.empty(); ++pass) {
        auto ready = std::ranges::stable_partition(candidates, mustWait);
        if (ready.empty()) break;
        if (pass == 999)
            return Logger->error("Safeguard for upgrade calculation triggered. Something is wrong.",
                                 "GameWorld.updateAvailableUpgrades");
        for (auto& record : ready) upgrades.set(record->id, record);
        candidates.erase(ready.begin(), ready.end());
    }
}

// Removes from the upgrades the predecessors that this run lacks, unless a record keeps them. If none is
// left, the upgrade itself is removed, unless it was bought. A gadget worn by any player of the team counts
// as present.
void RunUpgrades::dropUnreachable(const std::string& owner) {
    auto& team = Tarrows->getAllOfTeam(owner);
    auto isMissing = [&](const std::string& before) {
        return !upgrades.find(before) && std::ranges::none_of(team, [&](Tarrow* tarrow) {
            return upgrades.find(tarrow->playerId + ".", plainOf(before));
        });
    };
    for (auto [id, record] : upgrades) {
        if (record->predecessors.empty() || record->keepunavailablepredecessors) continue;
        std::erase_if(record->predecessors, isMissing);
        if (record->predecessors.empty() && record->tier > 0 && !holds(boughtUpgrades, id))
            upgrades.erase(id);
    }
}

// ---- rewards ----

void RunUpgrades::addAssignmentRewardUpgrades() {
    for (auto [rewardId, reward] : Data->rewards) {
        if (GameWorld->unlocks->getRewardStatus(rewardId) != Unlocks::ENABLED) continue;
        for (auto& id : reward->more.get("upgrades").as<Ids>())
            for (auto& team : Level->teams) {
                auto plain = Data->find(Data->upgrades, id);
                if (!plain) continue;
                auto record = Data->deepDuplicateUpgrade(*plain);
                Data->makeInstancedUpgrade(*record, team);
                if (!isUpgradeLimited(*record)) addUpgrade(id, team);
            }
    }
}
