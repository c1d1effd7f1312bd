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

// All present touches are checked, as a tile that the spore already lay against reports no new one.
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

// The spore has infected a tile. It ends now, so its sound moves to the parent.
void Spore::onDropEvent(const Bytes&) {
    if (auto sound = child<Sound>("InfectSound")) {
        sound->giveTo(parent());
        sound->startSound();
    }
}
