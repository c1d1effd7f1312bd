// Adds an upgrade to the run: finds its record, applies its changes, and adds its scenes to the level.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Places.h"
#include "game/RepeatRules.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

namespace {
constexpr std::string_view SOURCE = "GameWorld.addUpgrade";

// True for the Tarrow of a player who returns to the run: its changes were applied the first time.
bool comesBack(const std::string& id, const std::string& owner) {
    return Level->stage && holds(Level->stage->presentPlayerIds, owner) && id.starts_with("tarrow") &&
           owner.starts_with("player") && !Tarrows->hasTarrow(owner) &&
           std::ranges::find(Level->loadout->tarrowTemplates, owner, &LoadoutTarrow::playerId) !=
               Level->loadout->tarrowTemplates.end();
}

// True if a player of the team already wears this gadget. Its changes for the whole team are applied only
// once.
bool hasBeenWorn(const std::string& id, const std::string& team) {
    auto plain = ownerOf(id).starts_with("player") ? Data->find(Data->upgrades, plainOf(id)) : nullptr;
    auto added = GameWorld->addedGadgetIds.find(team);
    return plain && isWorn(*plain) && added != GameWorld->addedGadgetIds.end() &&
           std::ranges::any_of(added->second, [&](auto& other) { return plainOf(other) == plainOf(id); });
}
} // namespace

// ---- finding the record ----

// Looks for the record among the upgrades of the run, where each id begins with its owner ("team1.shield"),
// then in the data files, which have plain ids ("shield"). The id of a gadget that a Tarrow wears begins with
// the player, although `owner` is the team.
RunUpgrades::Found RunUpgrades::findRecord(const std::string& id, const std::string& owner) const {
    bool isOwned = owner.empty() || id.starts_with("player") || id.starts_with("team");
    if (auto present = isOwned ? upgrades.find(id) : upgrades.find(owner + ".", id))
        return {.record = *present, .isPresent = true};
    for (auto table : {&Data->gadgets, &Data->supplements, &Data->rewards})
        if (auto record = Data->find(*table, id)) return {.record = record};

    std::string prefix(ownerOf(id));
    auto plain = Data->find(Data->upgrades, plainOf(id));
    if (plain && prefix.empty() && !owner.empty()) return {.record = plain};
    if (plain && !prefix.empty()) {
        if (prefix == owner) return {.record = plain};
        if (prefix.starts_with("player")) return {.record = plain, .playerId = prefix};
        Logger->error(
            formatted("trying to add an upgrade where the passed team %s differs from the prefix %s "
                      "in the upgrade id",
                      owner, prefix),
            SOURCE);
        return {};
    }
    Logger->error("cannot add unknown upgrade or tech", SOURCE, Dict{{"id", id}});
    return {};
}

UpgradeRecord RunUpgrades::recordFor(const Found& found, const std::string& owner) {
    auto record = Data->deepDuplicateUpgrade(*found.record);
    if (owner.empty()) return record;
    const std::string& playerId = found.playerId;
    Data->asTarrowGadget(*record, playerId);
    if (isTarrowGadgetSupplement(*record)) {
        Data->removeAvailableTechSlotsForSupplement(*record, playerId);
        Data->asTarrowGadgetSupplement(*record, playerId);
    }
    bool isPlayers = !playerId.empty() && isTarrowsuitSupplement(*record);
    Data->makeInstancedUpgrade(*record, isPlayers ? playerId : owner);
    return record;
}

// ---- adding the upgrade ----

RunUpgrades::Placed RunUpgrades::addUpgrade(const std::string& wantedId, const std::string& owner) {
    bool wasPlayed = comesBack(wantedId, owner);
    Found found = findRecord(wantedId, owner);
    if (!found.record) return {};
    UpgradeRecord record = found.isPresent ? found.record : recordFor(found, owner);
    std::string id = record->id;
    upgrades.set(id, record);

    bool isRestored = SaveGame->currentLoadingSavegame && Level->stage && Level->stage->isLevelBuilt;
    bool changesNothing = isRestored || wasPlayed || hasBeenWorn(id, owner);
    if (!holds(boughtUpgrades, id)) take(*record);
    if (Network->isServer() && !changesNothing)
        for (auto& change : record->propertychanges) Data->applyPropertyChange(change);

    Placed placed;
    // Uses a copy of the list, as scenes may remove themselves from it.
    for (auto& [slot, scene] : std::vector(record->scenes)) {
        if (!sceneExists(scene)) {
            Logger->error("scene of tech does not exist", SOURCE, record->toDict());
            return placed;
        }
        placed[slot] = place(scene, slot, id, owner);
    }
    if (!SaveGame->currentLoadingSavegame) applyRepeatRules(*record);
    updateAvailableUpgrades(owner);
    // For a player's own upgrade, `owner` is the team. But it may also open more upgrades of that player.
    std::string playerId = extractPlayerIdFromItemId(id);
    if (playerId != "" && playerId != owner && !record->unlockslimits.empty())
        updateAvailableUpgrades(playerId);
    return placed;
}

void RunUpgrades::take(Upgrade& record) {
    boughtUpgrades.push_back(record.id);
    for (auto& limit : record.unlockslimits) setUpgradeLimitAvailable(limit);
    for (auto& id : record.locks) lockUpgrade(id);
    availableTechSlots.insert(availableTechSlots.end(), record.addslots.begin(), record.addslots.end());
    for (auto& slot : record.takeslots) dropOne(availableTechSlots, slot);
    record.takeslots.clear();
}

// ---- adding its scenes; a scene without a place in the level is deleted ----

Node* RunUpgrades::place(const std::string& scene, const std::string& slot, const std::string& id,
                         const std::string& owner) {
    std::string playerId = extractPlayerIdFromItemId(id);
    if (slot == "hud") {
        Level->addHudElement(scene, playerId.empty() ? owner : playerId);
        return nullptr;
    }
    if (slot != "tarrow" && slot != "kolv" && slot != SUIT && !isAtKolv(slot)) {
        Logger->error("cannot apply tech, unknown scene target location", SOURCE,
                      Dict{{"gadgetId", id}, {"sceneLocation", slot}});
        return nullptr;
    }
    if (slot == SUIT || (isAtKolv(slot) && slot != "primarygadget")) trackAdditionalGadget(id, owner);
    Node* node = makeScene(scene);
    if (node && placeNode(node, slot, playerId, owner)) return node;
    if (node) node->free();
    return nullptr;
}

bool RunUpgrades::placeNode(Node* node, const std::string& slot, const std::string& playerId,
                            const std::string& owner) const {
    RunStage* stage = Level->stage;
    Kolv* kolv = Level->getKolv(owner);
    if (slot == "tarrow") {
        auto tarrow = as<Tarrow>(node);
        if (stage && tarrow) stage->addTarrow(tarrow);
        return stage && tarrow;
    }
    if (slot == "kolv") {
        auto newKolv = as<Kolv>(node);
        node->setName(owner + "Kolv");
        if (stage && newKolv) stage->addKolv(newKolv, owner);
        return stage && newKolv;
    }
    if (slot == SUIT) {
        Tarrow* tarrow = Tarrows->getTarrow(playerId.empty() ? owner : playerId);
        auto& team = Tarrows->getAllOfTeam(owner);
        if (!tarrow && playerId.empty() && !team.empty()) tarrow = team[0];
        if (tarrow) tarrow->addAddition(node);
        return tarrow;
    }
    if (slot == "mineshaft") {
        auto gadget = as<Node2D>(node);
        bool hasPlace = kolv && Level->map && gadget;
        if (hasPlace) Level->map->addMineShaftGadget(gadget, owner);
        return hasPlace;
    }
    if (kolv) kolv->addGadget(node, owner, slot);
    return kolv;
}

void RunUpgrades::trackAdditionalGadget(const std::string& id, const std::string& teamId) {
    Ids& added = addedGadgetIds[teamId];
    if (!holds(added, id)) added.push_back(id);
}
std::string RunUpgrades::extractPlayerIdFromItemId(Text itemId) {
    return itemId.starts_with("player") ? std::string(itemId.substr(0, itemId.find('.'))) : "";
}
