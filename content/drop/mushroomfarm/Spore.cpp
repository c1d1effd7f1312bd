#include "content/drop/mushroomfarm/Spore.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Spore, c) {}

void Spore::onReady() {
    Super::onReady();
    Style->init(this);
}
void Spore::onDropped(Carrier*) { wake(); }

// Looks through all present touches, as `touched` isn't emitted for a tile that the spore already lay
// against.
void Spore::tick(double) {
    if (!Network->isServer() || isCarried() || !Level->map) return;
    for (Body* body : touching()) {
        auto tile = as<Tile>(body);
        if (!tile || tile->hasTileOverlay()) continue;
        dropEvent({});
        Level->map->tilesNode->networkInfectTile(tile->coord, teamId(), UID);
        return Level->drops->networkFreeDrop(UID);
    }
}

// Called when the spore has infected a tile. The spore ends now, so its sound moves to the parent.
void Spore::onDropEvent(const Bytes&) {
    if (auto sound = child<Sound>("InfectSound")) {
        sound->giveTo(parent());
        sound->startSound();
    }
}
