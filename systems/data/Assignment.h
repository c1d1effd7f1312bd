// An assignment: a prepared challenge with a goal, read from assignments.yaml.
#pragma once
#include "systems/data/PropertyChange.h"

struct Assignment {
    std::string id, mapArchetype, worldId;
    int tier = 0, freeGadgets = 0;
    bool hidden = false, isMod = false;
    std::string goaltype;    // "relic", "property" ...
    std::string goalvalue;   // the goal, unless goaltype is "property"
    PropertyCheck goalCheck; // the goal if goaltype is "property"
    std::string challengeGoalValue;
    std::vector<PropertyChange> propertyChanges, challengePropertyChanges, multiplayerModifier;
    std::vector<std::string> worldModifiers, upgradeLimits;
};
