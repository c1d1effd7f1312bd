// What an upgrade brings, in rows: a property, its value now and once the upgrade is bought.
//
// The texts say how a value is shown: "Speed {value}", "Aim {x.value}" with a unit, "Haste {.percent}".
#pragma once
#include "systems/data/Upgrade.h"
#include <map>
#include <set>

// An upgrade where it stands in its track of the tree.
struct Tech {
    std::string id;
    int tier = 0;  // its column
    int index = 0; // the place in it that its predecessors lead to
    Ids children, locks, predecessors;
    Ids lockGroup; // of those that shut each other out, one and the same for all of them
};
using Techs = std::map<std::string, Tech, std::less<>>;

int repetitionsLeft(const Upgrade& record); // -1: no end to them
bool is_repeatable(const Upgrade& record);  // and not used up

struct PropertyRow {
    std::string text, before, after;
    bool isNew = false; // this upgrade changes it
};

class TechTexts {
public:
    TechTexts(const Techs& techs, std::string teamId, std::string playerId)
        : techs(techs), teamId(std::move(teamId)), playerId(std::move(playerId)) {}
    std::vector<PropertyRow> rowsOf(const std::string& id) const;

    struct Values {
        Value before, after; // no value before: the one after is what holds now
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
