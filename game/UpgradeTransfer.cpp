// What the host sends its clients about a run: the upgrades, the numbers of the relic chambers, and at the
// end the statistics.
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/Utils.h"
#include "systems/data/Kinds.h"
#include "systems/network/PackedByteStream.h"

// ---- upgrades ----

// Two entries for each change: its line in the data file, and its present value, as repeated purchases may
// have changed it.
List GameWorldService::encodePropertyChanges(const std::vector<PropertyChange>& changes) {
    List sourcesAndValues;
    for (auto& change : changes) {
        sourcesAndValues.push(change.source);
        sourcesAndValues.push(change.value);
    }
    return sourcesAndValues;
}
std::vector<PropertyChange> GameWorldService::decodePropertyChanges(const List& sourcesAndValues) {
    std::vector<PropertyChange> changes;
    for (size_t i = 0; i + 1 < sourcesAndValues.size(); i += 2)
        changes.emplace_back(sourcesAndValues[i].text()).value = sourcesAndValues[i + 1];
    return changes;
}

Dict GameWorldService::getUpgradeData() const {
    Dict records;
    for (auto [id, upgrade] : upgrades) {
        Dict record = upgrade->toDict();
        record.set("propertychanges", encodePropertyChanges(upgrade->propertychanges));
        record.set("repeatable", encodePropertyChanges(upgrade->repeatable));
        records.set(id, record);
    }
    return {{"upgrades", records},
            {"upgradeLimits", upgradeLimits},
            {"boughtUpgrades", boughtUpgrades},
            {"lockedUpgrades", lockedUpgrades},
            {"availableTechSlots", availableTechSlots}};
}

// The property changes come without their owner's prefix, such as "team1.": on a client, only the rules for
// repeated buying use them.
void GameWorldService::setUpgradeData(const Dict& upgradeData) {
    upgrades.clear();
    for (auto& [id, value] : upgradeData.get("upgrades").dict()) {
        Dict record = value.dict().copy();
        auto take = [&](const char* name) {
            List changes = record.get(name).list();
            record.erase(name);
            return decodePropertyChanges(changes);
        };
        auto changes = take("propertychanges"), repeatable = take("repeatable");
        auto upgrade = std::make_shared<Upgrade>(Upgrade::fromDict(record));
        upgrade->propertychanges = changes;
        upgrade->repeatable = repeatable;
        upgrades.set(id.text(), upgrade);
    }
    upgradeLimits = upgradeData.get("upgradeLimits").as<Ids>();
    boughtUpgrades = upgradeData.get("boughtUpgrades").as<Ids>();
    lockedUpgrades = upgradeData.get("lockedUpgrades").as<Ids>();
    availableTechSlots = upgradeData.get("availableTechSlots").as<Ids>();
}

// ---- chambers ----

Dict GameWorldService::getChamberIds() const {
    Dict ids;
    for (auto& [coord, id] : chamberCoordToId) ids.set(coord, id);
    return ids;
}
void GameWorldService::setChamberIds(const Dict& chamberIds) {
    chamberCoordToId.clear();
    for (auto& [coord, id] : chamberIds) chamberCoordToId[coord.cell()] = id.as<int>();
    chamberIdsReceived();
}

// ---- statistics ----

// Four of the statistics are texts, such as the time. The panel RunStats writes them, so it must be filled
// first.
Bytes GameWorldService::runStatsToBytes() const {
    auto stat = [this](const std::string& team, std::string_view name) {
        auto found = runStats.find(team + "." + std::string(name));
        return found == runStats.end() ? Value() : found->second;
    };
    bool choseMine = hasChosenMine(Level->loadout->modeId);
    PackedByteStream out;
    out.encodeU8(int64_t(Level->teams.size()));
    // Sends the teams in the order of their numbers, not of `Level->teams`.
    for (int number = 1; number <= int(Level->teams.size()); ++number) {
        std::string team = Utils::decodeTeamId(number);
        out.encodeVar(stat(team, "time"));
        out.encodeVar(stat(team, "travelled_distance"));
        out.encodeBool(choseMine);
        if (choseMine) {
            out.encodeVar(stat(team, "mapsize"));
            out.encodeVar(stat(team, "difficulty"));
        }
        out.encodeFloat(stat(team, "monsters_killed").real());
        for (auto name : {"waves_survived", "resources_mined", "tiles_destroyed"})
            out.encodeU32(stat(team, name).whole());
    }
    return out.data;
}

bool GameWorldService::runStatsFromBytes(const Bytes& bytes) {
    auto in = PackedByteStream::fromBytes(bytes);
    std::map<std::string, Value> stats;
    for (int team = 1, teams = in.decodeU8(); team <= teams && in.ok(); ++team) {
        std::string prefix = Utils::decodeTeamId(team) + ".";
        stats[prefix + "time"] = in.decodeVar();
        stats[prefix + "travelled_distance"] = in.decodeVar();
        if (in.decodeBool()) {
            stats[prefix + "mapsize"] = in.decodeVar();
            stats[prefix + "difficulty"] = in.decodeVar();
        }
        stats[prefix + "monsters_killed"] = in.decodeFloat();
        for (auto name : {"waves_survived", "resources_mined", "tiles_destroyed"})
            stats[prefix + name] = in.decodeU32();
    }
    if (!in.ok()) return false;
    for (auto& [key, value] : stats) runStats[key] = value;
    return clientRunStatsSet = true;
}
