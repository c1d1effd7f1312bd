// A record of upgrades.yaml: an upgrade of the tree, a gadget, a supplement, a reward, a Kolv, a Tarrow or a
// game mode. Data has one record for each plain id; never change these. A run uses copies that belong to a
// team or player, such as "team1.shield".
#pragma once
#include "systems/data/PropertyChange.h"
#include <algorithm>
#include <memory>

using Ids = std::vector<std::string>;
inline bool holds(const Ids& ids, std::string_view id) { return std::ranges::find(ids, id) != ids.end(); }
inline bool dropOne(Ids& ids, std::string_view id) { // false if the list lacks it
    auto found = std::ranges::find(ids, id);
    return found != ids.end() && (ids.erase(found), true);
}

// In "team1.shield" the owner is "team1" and the plain id "shield". An id without a dot has no owner.
inline std::string_view ownerOf(std::string_view id) {
    return id.substr(0, id.find('.') == id.npos ? 0 : id.find('.'));
}
inline std::string_view plainOf(std::string_view id) {
    return id.substr(id.find('.') + 1); // without a dot: npos + 1 is 0
}

struct Upgrade {
    std::string id;
    std::string trId; // the plain id, with which its texts are found
    std::string type; // "gadget", "supplement", "reward" ...; empty for a plain upgrade of the tree
    int tier = 0;     // depth in the tree; 0 for roots
    std::string root; // plain id of its root, found by following the first predecessors

    Ids predecessors, successors;
    bool predecessorsany = false;             // true: needs only one of its predecessors, not all
    bool keepunavailablepredecessors = false; // true: `predecessors` keeps ids that this run doesn't have
    bool followstarrowgadget = false;         // true: needs a player of the team who wears the gadget

    std::vector<std::pair<std::string, int>> cost; // resource and amount
    int badges = 0;                                // price of a reward
    // The upgrade is only available while all of `limit` are open and none of `excludelimit` is: see
    // game/RunUpgrades.h.
    Ids limit, excludelimit;
    Ids unlockslimits, locks, addslots, takeslots; // effects of buying the upgrade
    std::vector<PropertyChange> propertychanges, repeatable;
    std::vector<std::pair<std::string, std::string>> scenes; // slot, scene path

    Dict more; // all other fields of the record, by name

    // Sets a field by its name in upgrades.yaml, for the reader of that file, saves and packets.
    void set(const std::string& field, const Value& value);
    Dict toDict() const;
    static Upgrade fromDict(const Dict& dict);

    int* costOf(std::string_view resource) {
        for (auto& [name, amount] : cost)
            if (name == resource) return &amount;
        return nullptr;
    }
    const std::string* sceneOf(std::string_view slot) const {
        for (auto& [name, path] : scenes)
            if (name == slot) return &path;
        return nullptr;
    }
};
// A shared pointer, as a gadget's record is in the list of upgrades as well as in that of gadgets.
using UpgradeRecord = std::shared_ptr<Upgrade>;
