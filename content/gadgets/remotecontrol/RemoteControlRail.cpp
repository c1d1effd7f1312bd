/*
 * Ties the cabin to its rail: onBuilt finds the parts, onReady gives the cabin its team, stretch
 * fits the rail to its height, and frame lets the cable end at the cabin.
 */
#include "content/gadgets/remotecontrol/RemoteControlRail.h"
#include "content/gadgets/remotecontrol/RemoteControlStation.h"
#include "engine/render/Sprite.h"

REGISTER(RemoteControlRail, c) {}

void RemoteControlRail::onBuilt() {
    rail = child<Sprite>("Rail");
    cable = child<Sprite>("Cable");
    end = child<Node2D>("End");
    cabin = child<RemoteControlStation>();
}
void RemoteControlRail::onReady() {
    Super::onReady();
    cabin->start(teamId);
}
void RemoteControlRail::stretch() {
    // A length of at least 1 pixel keeps the picture's region from being empty.
    rail->regionSize = {rail->regionSize.x, std::max(height, 1.0)};
    end->setPosition({0, height});
}
void RemoteControlRail::frame(double) {
    cable->regionSize = {cable->regionSize.x, std::max(1.0, double(cabin->position().y))};
}

void RemoteControlRail::keep(SaveRecord& save) {
    Super::keep(save);
    if (!save.isForPeers()) cabin->keep(save); // peers get the cabin's state through its own synchroniser
}
