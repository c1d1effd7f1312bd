// The effects of an upgrade as rows: a property, its present value, and its value after the purchase.
//
// The texts say how to show a value: "Speed {value}", "Aim {x.value}" with the unit x, "Haste {.percent}".
#pragma once
#include "systems/data/Upgrade.h"
#include <map>
#include <set>

// An upgrade and its place in a track of the tree.
struct Tech {
    std::string id;
    int tier = 0;  // its column
    int index = 0; // place in the column, near its predecessors
    Ids children, locks, predecessors;
    Ids lockGroup; // upgrades that lock each other; the same list for all of them
};
using Techs = std::map<std::string, Tech, std::less<>>;

int repetitionsLeft(const Upgrade& record); // of a repeatable upgrade; -1: unlimited
bool isRepeatable(const Upgrade& record);   // true if it can still be bought again

struct PropertyRow {
    std::string text, before, after;
    bool isNew = false; // true if buying the upgrade changes the property
};

class TechTexts {
public:
    TechTexts(const Techs& techs, std::string teamId, std::string playerId)
        : techs(techs), teamId(std::move(teamId)), playerId(std::move(playerId)) {}
    std::vector<PropertyRow> rowsOf(const std::string& id) const;

    struct Values {
        Value before, after; // without a value before, `after` is the present value
    };
    Values getPropertyValue(const std::string& key, const std::string& id) const;

private:
    using Changes = std::map<std::string, PropertyChange>;
    Ids getAncestors(const std::string& id) const;
    void getCoreProperties(const Ids& ancestors, Changes& found) const;
    bool isHidden(const std::string& id, const std::string& key) const;
    Value current(const std::string& key) const;

    const Techs& techs;
    const std::string teamId, playerId;
};
