/*
 * Gives the player who takes the eye a teleporter, and gives it again to each new Tarrow of that
 * player. Taking it only records the player's id and, on the server, sets the rest time. The
 * teleporter itself is added by frame, which looks for an owner without one. Since keep saves the
 * id, the same path serves a loaded run.
 */
#include "content/caves/teleportcave/TeleportCave.h"
#include "content/gadgets/onewayteleporter/OneWayTeleporter.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(TeleportCave, c) {}

bool TeleportCave::canUse(Tarrow* tarrow, int) const { return hasFind && !tarrow->child<OneWayTeleporter>(); }
void TeleportCave::take(Tarrow& tarrow) {
    forPlayerId = tarrow.playerId;
    if (!Network->isServer()) return;
    // The rest time is a share of the time between waves: a share of 0.5 and a wave time of 60
    // give 30.
    double share = Data->real("caveteleporter.cooldown");
    Data->apply(forPlayerId, OneWayTeleporter::OWN_REST,
                share * GameWorld->getTimeBetweenWaves(tarrow.teamId));
}

// The player may return with a new Tarrow, which gets the teleporter again.
void TeleportCave::frame(double) {
    Tarrow* owner = forPlayerId.empty() || !Level->initialized ? nullptr : Tarrows->getTarrow(forPlayerId);
    // Without this check each frame would add one more teleporter and one more HUD element.
    if (!owner || owner->child<OneWayTeleporter>()) return;
    owner->addAddition(makeScene("content/gadgets/onewayteleporter/OneWayTeleporter"));
    Level->addHudElement("content/gadgets/onewayteleporter/TeleporterHud", forPlayerId);
}

// Once the eye has been taken, its place shows closed lids.
void TeleportCave::showState() {
    Super::showState();
    auto eye = child<AnimatedSprite>("Eye");
    eye->show();
    eye->play(hasFind ? "default" : "taken");
}

void TeleportCave::keep(SaveRecord& save) {
    Super::keep(save);
    save("forPlayerId", forPlayerId);
}
