/*
 * Turns the data files into one flat list of choices, each with its mode and the configuration
 * that selects it. The Game and its services come first because Data is read through them, and ids
 * are copied into strings because that game is gone once the list is returned. The RULE filter
 * runs last, over the whole list.
 */
#include "tests/rules/Rule.h"
#include "game/Services.h"
#include "systems/Const.h"
#include "systems/data/Data.h"
#include "tests/Game.h"
#include <cstdlib>

std::vector<Rule> allRules() {
    Game game;
    makeServices(game);
    std::vector<Rule> all{{"relichunt", "relichunt", {}}};
    for (auto [id, record] : Data->worldModifiers)
        if (id.starts_with("worldmodifier")) // all others belong to assignments
            all.push_back(
                {std::string(id), "relichunt", {{Const::MODE_CONFIG_WORLDMODIFIERS, List{std::string(id)}}}});
    for (auto [id, record] : Data->assignments)
        all.push_back({std::string(id), "assignments", {{Const::MODE_CONFIG_ASSIGNMENT, std::string(id)}}});
    for (auto& id : Data->loadoutPrestigeModeVariants)
        all.push_back({id, "prestige", {{Const::MODE_CONFIG_PRESTIGE_VARIANT, id}}});
    for (auto goal :
         {Const::MODE_VERSUS_WINCONDITION_DEATHMATCH, Const::MODE_VERSUS_WINCONDITION_IRONDELIVERY})
        all.push_back({std::string(goal), "versus", {{Const::MODE_CONFIG_VERSUS_WINCONDITION, goal}}});
    for (auto [id, record] : Data->versusModifiers)
        all.push_back({std::string(id),
                       "versus",
                       {{Const::MODE_CONFIG_VERSUS_WINCONDITION, Const::MODE_VERSUS_WINCONDITION_DEATHMATCH},
                        {Const::MODE_CONFIG_WORLDMODIFIERS, List{std::string(id)}}}});
    // An empty RULE keeps all, since an empty text is found at 0. The test numbers the rules in
    // the shortened list, so a filter can also change which Tarrow and which end a rule gets.
    if (const char* wanted = std::getenv("RULE"))
        std::erase_if(all, [&](const Rule& rule) { return rule.name.find(wanted) == std::string::npos; });
    return all;
}
