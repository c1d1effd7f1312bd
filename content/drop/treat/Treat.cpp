#include "content/drop/treat/Treat.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include <algorithm>

REGISTER(Treat, c) {}

namespace {
bool hasTreat(const Tarrow* tarrow) {
    return Level->drops && std::ranges::any_of(Level->drops->drops, [&](auto& entry) {
               auto treat = as<Treat>(entry.second);
               return treat && treat->isInTree() && treat->isCarriedBy(tarrow);
           });
}
template <class Tell> void eachRobot(const Tarrow& tarrow, Tell tell) {
    tree().each<Node>(tarrow.teamId + "-drillbots", [&](Node& node) {
        if (auto robot = as<LuredByTreats>(&node)) tell(*robot);
    });
}
} // namespace

void Treat::physicsStep(double dt) {
    Super::physicsStep(dt);
    tellRobots();
}
void Treat::onDropped(Carrier* carrier) {
    Super::onDropped(carrier);
    tellRobots();
}
void Treat::onLeave() {
    carriedBy.clear();
    tellRobots();
}

// Shows and hides the arrows that point from a Tarrow to its team's drillbots. A Tarrow may carry several
// treats, and several Tarrows may carry this one: arrows disappear only from a Tarrow that has no treat left.
void Treat::tellRobots() {
    std::erase_if(callers, [this](auto& caller) {
        if (!caller) return true;
        if (isCarriedBy(caller.get())) return false;
        if (!hasTreat(caller.get()))
            eachRobot(*caller, [&](auto& robot) { robot.hideNavigationArrow(caller.get()); });
        return true;
    });
    for (auto& carrier : carriedBy) {
        auto tarrow = as<Tarrow>(carrier);
        if (!tarrow || std::ranges::find(callers, tarrow, &Weak<Tarrow>::get) != callers.end()) continue;
        if (!Data->ofOr(tarrow->teamId, ".drillbot.buffguidance", false)) continue;
        callers.emplace_back(tarrow);
        eachRobot(*tarrow, [&](auto& robot) { robot.showNavigationArrow(tarrow); });
    }
}
