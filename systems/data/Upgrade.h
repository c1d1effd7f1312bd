// A record of the upgrades file: an upgrade of the tree, a gadget, a supplement, a reward, a Kolv, a Tarrow
// ... The store keeps one for each plain id and never changes it; a run works on copies that belong to a team
// or a player ("team1.shield").
#pragma once
#include "systems/data/PropertyChange.h"
#include <algorithm>
#include <memory>

using Ids = std::vector<std::string>;
inline bool holds(const Ids& ids, std::string_view id) { return std::ranges::find(ids, id) != ids.end(); }
inline bool dropOne(Ids& ids, std::string_view id) { // false if it isn't there
    auto found = std::ranges::find(ids, id);
    return found != ids.end() && (ids.erase(found), true);
}

// "team1.shield" belongs to "team1" and is a "shield"; what has no dot belongs to nobody yet.
inline std::string_view ownerOf(std::string_view id) {
    return id.substr(0, id.find('.') == id.npos ? 0 : id.find('.'));
}
inline std::string_view plainOf(std::string_view id) {
    return id.substr(id.find('.') + 1); // npos + 1 is 0
}

struct Upgrade {
    std::string id;
    std::string tr_id; // the plain id, under which its texts are found
    std::string type;  // "gadget", "supplement", "reward" ...; empty for a plain upgrade of the tree
    int tier = 0;      // 0 for the roots of the tree
    std::string root;  // the plain id of the root that its first predecessors lead to

    Ids predecessors, successors;
    bool predecessorsany = false;             // one of them is enough
    bool keepunavailablepredecessors = false; // those that are not present stay in the list
    bool followstarrowgadget = false;         // it goes with whoever of the team carries that gadget

    std::vector<std::pair<std::string, int>> cost; // by resource
    int badges = 0;                                // what a reward costs instead
    Ids limit, excludelimit;                       // all open, none open
    Ids unlockslimits, locks, addslots, takeslots; // what buying it does
    std::vector<PropertyChange> propertychanges, repeatable;
    std::vector<std::pair<std::string, std::string>> scenes; // slot, scene path

    Dict more; // all other fields of the file, by their names

    // By the names that the file uses, for the reader, saves and packets.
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
// `upgrades` shares its records with `gadgets` and `supplements`.
using UpgradeRecord = std::shared_ptr<Upgrade>;
