/*
 * Fills a swarm with bees around a goal node as soon as it is ready, and steers them by moving
 * that node alone. The bees hold the goal weakly and look up its position whenever they steer.
 */
#include "content/monster/swarm/Swarm.h"
#include "content/monster/swarm/Bee.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "systems/data/Data.h"

REGISTER(Swarm, c) {}

namespace {
constexpr int BEE_COUNT = 20;
constexpr double START_RADIUS = 20;
const std::string TEAM = "swarm"; // the bees need a team, but belong to no player's
} // namespace

void Swarm::onReady() {
    Data->applyInitial("bee.");
    for (auto rule : {".monstermodifiers.health", ".monstermodifiers.damagetaken"})
        Data->apply(TEAM, rule, 1);
    spawn(BEE_COUNT);
}
void Swarm::spawn(int size) {
    auto goal = child<Node2D>("GoalPosition");
    auto& random = Program::current->random;
    for (int i = 0; i < size; ++i) {
        auto bee = makeScene<Bee>("content/monster/swarm/Bee");
        // Team and goal are set before add(), so the bee has both when it enters the scene.
        bee->teamId = TEAM;
        bee->swarmCenter = goal;
        // Offsets are drawn per axis, so the bees start in a square of 40 by 40 pixels.
        double x = random.real(-START_RADIUS, START_RADIUS);
        bee->setPosition(goal->position() + Vec2(x, random.real(-START_RADIUS, START_RADIUS)));
        add(bee);
    }
}
void Swarm::move(Vec2 by) {
    auto goal = child<Node2D>("GoalPosition");
    goal->setPosition(goal->position() + by);
}
