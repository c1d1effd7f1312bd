// What the host sends its clients about a run: the upgrades, the numbers of the relic chambers, and at the
// end the statistics.
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/Utils.h"
#include "systems/data/Kinds.h"
#include "systems/network/PackedByteStream.h"

// ---- upgrades ----

// Two entries for each change: its line in the data file, and its present value, as repeated purchases change
// it.
List GameWorldService::encode_property_changes(const std::vector<PropertyChange>& changes) {
    List sourcesAndValues;
    for (auto& change : changes) {
        sourcesAndValues.push(change.source);
        sourcesAndValues.push(change.value);
    }
    return sourcesAndValues;
}
std::vector<PropertyChange> GameWorldService::decode_property_changes(const List& sourcesAndValues) {
    std::vector<PropertyChange> changes;
    for (size_t i = 0; i + 1 < sourcesAndValues.size(); i += 2)
        changes.emplace_back(sourcesAndValues[i].text()).value = sourcesAndValues[i + 1];
    return changes;
}

Dict GameWorldService::getUpgradeData() const {
    Dict records;
    for (auto [id, upgrade] : upgrades) {
        Dict record = upgrade->toDict();
        record.set("propertychanges", encode_property_changes(upgrade->propertychanges));
        record.set("repeatable", encode_property_changes(upgrade->repeatable));
        records.set(id, record);
    }
    return {{"upgrades", records},
            {"upgradeLimits", upgradeLimits},
            {"boughtUpgrades", boughtUpgrades},
            {"lockedUpgrades", lockedUpgrades},
            {"availableTechSlots", availableTechSlots}};
}

// The changes come without their owner's prefix: on a client only the rules for repeated buying use them.
void GameWorldService::setUpgradeData(const Dict& upgradeData) {
    upgrades.clear();
    for (auto& [id, value] : upgradeData.get("upgrades").dict()) {
        Dict record = value.dict().copy();
        auto take = [&](const char* name) {
            List changes = record.get(name).list();
            record.erase(name);
            return decode_property_changes(changes);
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

// The texts were written by the panel of the statistics, which must be filled first.
Bytes GameWorldService::run_stats_to_bytes() const {
    auto stat = [this](const std::string& team, std::string_view name) {
        auto found = runStats.find(team + "." + std::string(name));
        return found == runStats.end() ? Value() : found->second;
    };
    bool choseMine = hasChosenMine(Level->loadout->modeId);
    PackedByteStream out;
    out.encode_u8(int64_t(Level->teams.size()));
    // Sends the teams in the order of their numbers, not of `Level->teams`.
    for (int number = 1; number <= int(Level->teams.size()); ++number) {
        std::string team = Utils::decode_team_id(number);
        out.encode_var(stat(team, "time"));
        out.encode_var(stat(team, "travelled_distance"));
        out.encode_bool(choseMine);
        if (choseMine) {
            out.encode_var(stat(team, "mapsize"));
            out.encode_var(stat(team, "difficulty"));
        }
        out.encode_float(stat(team, "monsters_killed").real());
        for (auto name : {"waves_survived", "resources_mined", "tiles_destroyed"})
            out.encode_u32(stat(team, name).whole());
    }
    return out.data;
}

bool GameWorldService::run_stats_from_bytes(const Bytes& bytes) {
    auto in = PackedByteStream::from_bytes(bytes);
    std::map<std::string, Value> stats;
    for (int team = 1, teams = in.decode_u8(); team <= teams && in.ok(); ++team) {
        std::string prefix = Utils::decode_team_id(team) + ".";
        stats[prefix + "time"] = in.decode_var();
        stats[prefix + "travelled_distance"] = in.decode_var();
        if (in.decode_bool()) {
            stats[prefix + "mapsize"] = in.decode_var();
            stats[prefix + "difficulty"] = in.decode_var();
        }
        stats[prefix + "monsters_killed"] = in.decode_float();
        for (auto name : {"waves_survived", "resources_mined", "tiles_destroyed"})
            stats[prefix + name] = in.decode_u32();
    }
    if (!in.ok()) return false;
    for (auto& [key, value] : stats) runStats[key] = value;
    return clientRunStatsSet = true;
}
