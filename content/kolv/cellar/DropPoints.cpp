#include "content/kolv/cellar/DropPoints.h"
#include "content/drop/Drop.h"
#include "content/map/drops/Drops.h"
#include "game/Level.h"
#include "systems/network/Network.h"

REGISTER(ArtifactDropPoint, c) {}
REGISTER(RelicDropPoint, c) {}
REGISTER(EggDropPoint, c) {}

// The host removes delivered finds on every machine. On a client whose players are far away their copies may
// never arrive.
void ArtifactDropPoint::caught(Drop& drop) { drop.setTeam(team()); }
void ArtifactDropPoint::arrived(Drop* drop) {
    if (Network->isServer()) Level->drops->networkShred(drop, team());
}
void RelicDropPoint::arrived(Drop* drop) {
    if (Network->isServer()) Level->drops->networkShrink(drop, team());
}

void EggDropPoint::arrived(Drop* drop) {
    if (auto egg = as<Hatching>(drop)) egg->grow();
    drop->stabilizeRotation = true;
}
