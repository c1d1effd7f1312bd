/*
 * Catches a single drop on the host and consumes it in two steps. `grab` sends the drop floating
 * towards this place, and `arrived` later frees it, lowers the count of floating drops and emits
 * the signal.
 */
#include "content/shared/ResourceGrabber.h"
#include "content/drop/Drop.h"
#include "content/drop/DropEnterTrigger.h"
#include "content/map/drops/Drops.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(ResourceGrabber, c) {
    c.field("dropType", &ResourceGrabber::dropType).field("spent", &ResourceGrabber::spent);
}

void ResourceGrabber::onBuilt() { areaEntered.connect(this, &ResourceGrabber::grab); }

void ResourceGrabber::grab(Area* area) {
    auto trigger = as<DropEnterTrigger>(area);
    if (!Network->isServer() || spent || !trigger || !trigger->canBeDelivered()) return;
    Drop* drop = trigger->getDeliverableDrop(dropType);
    if (!drop || drop->teamId().empty()) return;
    drop->floatToDropTarget(this);
    teamId = drop->teamId();
    // Set at the catch and not at the arrival, so that a second drop isn't caught while the first
    // still floats.
    spent = true;
}

void ResourceGrabber::arrived(Drop* drop) {
    if (!Network->isServer()) return;
    Level->drops->networkFreeDrop(drop->UID);
    Data->changeByInt("inventory.floating" + drop->type, -1);
    grabbedResource();
}
