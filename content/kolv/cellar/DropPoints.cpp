#include "content/kolv/cellar/DropPoints.h"
#include "content/drop/Drop.h"

REGISTER(ArtifactDropPoint, c) {}
REGISTER(RelicDropPoint, c) {}
REGISTER(EggDropPoint, c) {}

void ArtifactDropPoint::caught(Drop& drop) { drop.setTeam(team()); }
void ArtifactDropPoint::arrived(Drop* drop) {
    drop->setTeam(team());
    drop->shred(team());
}

void RelicDropPoint::arrived(Drop* drop) {
    drop->shrink(team());
    relic_recovered();
}

void EggDropPoint::arrived(Drop* drop) {
    if (auto egg = as<Hatching>(drop)) egg->grow();
    drop->stabilizeRotation = true;
}
