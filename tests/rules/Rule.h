// What players can choose in the hall, as the data files list it.
#pragma once
#include "engine/core/Value.h"
#include <string>
#include <vector>

struct Rule {
    std::string name, mode;
    Dict config;
};
// All rules, or with RULE=text in the environment only those whose name contains this text.
std::vector<Rule> allRules();
