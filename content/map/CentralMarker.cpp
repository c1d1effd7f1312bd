/*
 * Sets up a hidden vertical line below a team's Kolv and shows it outside the loadout once it is
 * bought for the team or one of its Tarrows.
 */
#include "content/map/CentralMarker.h"
#include "content/worlds/Worldd.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"

REGISTER(CentralMarker, c) { c.field("teamId", &CentralMarker::teamId); }

void CentralMarker::init(double endY) {
    hide();
    auto world = Worldd::of(teamId);
    hasWorld = world;
    if (!world) return;
    double x = std::trunc(world->getKolvPosition().x);
    points = {{x, endY}, {x, 0}};
    follow(teamId);
    // The signal brings Tarrows that register later, the loop those that are already there.
    Tarrows->tarrowRegistered.connect(this, &CentralMarker::watch);
    for (Tarrow* tarrow : Tarrows->getAll()) watch(tarrow);
}

void CentralMarker::watch(Tarrow* tarrow) {
    if (hasWorld && tarrow->teamId == teamId) follow(tarrow->playerId);
}
void CentralMarker::follow(const std::string& owner) {
    Data->follow(this, owner + ".tarrow2.bundlecentralmarker", &CentralMarker::showIf);
}
void CentralMarker::showIf(bool isBought) {
    if (isBought && !StageManager->isInLoadout()) show(); // never hidden again in this run
}
