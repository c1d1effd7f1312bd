// One assignment: a fixed challenge with a goal, read from the data files.
#pragma once
#include "systems/data/PropertyChange.h"

struct Assignment {
    std::string id, mapArchetype, worldId;
    int tier = 0, freeGadgets = 0;
    bool hidden = false, isMod = false;
    std::string goaltype;    // "relic", "property" ...
    std::string goalvalue;   // of the other kinds of goal
    PropertyCheck goalCheck; // of "property"
    std::string challengeGoalValue;
    std::vector<PropertyChange> propertyChanges, challengePropertyChanges, multiplayerModifier;
    std::vector<std::string> worldModifiers, upgradeLimits;
};
