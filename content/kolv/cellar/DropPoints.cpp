#include "content/kolv/cellar/DropPoints.h"
#include "content/drop/Drop.h"
#include "content/map/drops/Drops.h"
#include "game/Level.h"
#include "systems/network/Network.h"

REGISTER(ArtifactDropPoint, c) {}
REGISTER(RelicDropPoint, c) {}
REGISTER(EggDropPoint, c) {}

void ArtifactDropPoint::caught(Drop& drop) { drop.setTeam(team()); }
// The host removes a delivered find on every machine: a client's copy of it may never arrive if the client's
// players are far away.
void ArtifactDropPoint::arrived(Drop* drop) {
    if (Network->isServer()) Level->drops->networkShred(drop, team());
}
void RelicDropPoint::caught(Drop& drop) { drop.setTeam(team()); }
void RelicDropPoint::arrived(Drop* drop) {
    if (Network->isServer()) Level->drops->networkShrink(drop, team());
}

void EggDropPoint::arrived(Drop* drop) {
    if (auto egg = as<Hatching>(drop)) egg->grow();
    drop->stabilizeRotation = true;
}
