// Buys all upgrades that `wants` accepts, row by row of the tree, and pays any price.
//   buyTree(session, "player2", [](auto& id) { return !id.starts_with("player1"); });
#pragma once
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include "tests/Session.h"
#include <set>

inline void buyTree(Session& session, const std::string& player,
                    const std::function<bool(const std::string& id)>& wants) {
    std::set<std::string> seen;
    for (size_t before = 1; before != seen.size(); session.seconds(0.1)) {
        before = seen.size();
        session[0];
        for (auto ore : {"iron", "water", "sand"}) Data->apply("team1.inventory." + std::string(ore), 900);
        auto isOwned = [](auto& id) { return holds(GameWorld->boughtUpgrades, id); };
        Ids next;
        for (auto [name, record] : GameWorld->upgrades)
            if (std::string id(name); !record->cost.empty() &&
                                      std::ranges::all_of(record->predecessors, isOwned) &&
                                      seen.insert(id).second && wants(id))
                next.push_back(id);
        for (auto& id : next) GameWorld->buyUpgrade(id, "team1", player);
    }
}
