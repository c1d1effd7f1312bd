#include "content/caves/portalcave/PortalCave.h"
#include "content/drop/Drop.h"
#include "content/drop/DropEnterTrigger.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/net/Call.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/network/Network.h"

REGISTER(PortalCave, c) { c.remote("playTeleportAnimation", &PortalCave::playTeleportAnimation, FromHost); }

namespace {
constexpr double SECONDS_BETWEEN_DROPS = 0.2;

// Fresh ore has no team yet. If only one team plays, the ore belongs to it.
std::string teamOf(const Drop& drop) {
    bool isOne = drop.teamId().empty() && Level->teams.size() == 1;
    return isOne ? Level->teams[0] : drop.teamId();
}
bool isWanted(const Drop& drop) {
    bool isFind = drop.type == Const::GADGET || drop.type == Const::POWERCORE || drop.type == Const::RELIC;
    return (isFind || drop.carryableType == "resource") && !teamOf(drop).empty();
}
// The place where the team's Kolv would take in this drop; none for ore, which needs no place.
Node* placeFor(const Drop& drop) {
    Kolv* kolv = drop.carryableType == "resource" ? nullptr : Level->getKolv(teamOf(drop));
    return kolv ? kolv->descendant(drop.type == Const::RELIC ? "RelicDropPoint" : "ArtifactDropPoint")
                : nullptr;
}
} // namespace

void PortalCave::onBuilt() {
    Super::onBuilt();
    area = child<Area>("TeleportArea"), ring = child<AnimatedSprite>("Ring");
    ring->finished.connect(this, [this] { ring->play("idle2"); });
}

void PortalCave::physicsStep(double dt) {
    if (!Network->isServer() || (cooldown -= dt) > 0) return;
    std::vector<Drop*> waiting;
    for (Area* each : area->areas())
        if (auto trigger = as<DropEnterTrigger>(each); trigger && trigger->canBeDelivered())
            if (auto drop = as<Drop>(trigger->parent()); drop && isWanted(*drop)) waiting.push_back(drop);
    if (waiting.empty()) return;
    cooldown = SECONDS_BETWEEN_DROPS;
    Drop* drop = Program::current->random.pick(waiting);
    if (drop->teamId().empty()) drop->setTeam(teamOf(*drop));
    drop->floatToDropTarget(this);
    drop->noCollisions(); // several may float in at once, and would block one another
    child<StateSynchronizer>()->networkRpc(remote(this, &PortalCave::playTeleportAnimation), HERE_TOO);
}
void PortalCave::playTeleportAnimation() {
    ring->restart("teleport2");
    sound("GulpSound");
}

Vec2 PortalCave::dropTarget() const { return child<Node2D>("GravityArea")->globalPosition(); }

// Ore counts as delivered at once. A relic or a find comes out at its place in the Kolv.
void PortalCave::arrived(Drop* drop) {
    if (!Network->isServer()) return;
    auto place = as<Node2D>(placeFor(*drop));
    if (!place) return Level->drops->networkShrink(drop, drop->teamId());
    drop->teleport(place->globalPosition());
    Level->drops->networkSetDropTarget(drop, place);
}
