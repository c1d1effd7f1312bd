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
    listenTo(teamId);
    Tarrows->tarrow_registered.connect(this, &CentralMarker::watch);
    for (Tarrow* tarrow : Tarrows->getAll()) watch(tarrow);
}

void CentralMarker::watch(Tarrow* tarrow) {
    if (hasWorld && tarrow->teamId == teamId) listenTo(tarrow->playerId);
}
void CentralMarker::listenTo(const std::string& owner) {
    std::string key = owner + ".tarrow2.bundlecentralmarker";
    if (!Data->isListening(this, key)) Data->listen(this, key, true);
}
void CentralMarker::propertyChanged(const std::string&, const Value&, const Value& newValue) {
    if (newValue.as<bool>() && !StageManager->isInLoadout()) show(); // bought for good
}
