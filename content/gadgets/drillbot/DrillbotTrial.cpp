/*
 * Builds a small playable scene: it applies the trial's values to team1, spawns a robot, lets
 * player1 steer it and points a camera at the mine.
 */
#include "content/gadgets/drillbot/DrillbotTrial.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "engine/render/Camera.h"
#include "game/Level.h"
#include "systems/data/Data.h"

REGISTER(DrillbotTrial, c) {}

void DrillbotTrial::onReady() {
    Super::onReady();
    // Comes before the spawn, so that the robot finds these values from the start.
    for (auto& [key, value] : values) Data->apply("team1." + key.text(), value);
    drillbot = as<Drillbot>(
        Level->drops->networkSpawn({.type = "drillbot", .position = firstPlace(), .team = "team1"}));
    drillbot->asPlayerControlled();
    drillbot->later([this] { drillbot->startInput("player1"); });
    auto camera = add(make<Camera>());
    // Half the mine's size, rounded down: 9 gives row 4.
    camera->setPosition(map->getTilePos({0, int(mine.size()) / 2}));
    camera->setZoom({4, 4});
}
