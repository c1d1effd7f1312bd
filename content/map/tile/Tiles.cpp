/*
 * Looks up tiles by their cells and carries hits, breaks, overlays and type changes between peers.
 * A hit is sent on by the peer that made it, and each receiver applies it to its own copy of the
 * tile. Breaks run through the host: a client only reports one, and the host passes its own breaks
 * to the clients in the level and stores them for those still loading. Messages name a tile by its
 * cell, so the handlers look it up anew and do nothing if it is gone.
 */
#include "content/map/tile/Tiles.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/TileOverlay.h"
#include "engine/net/Net.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include "systems/recorder/Recorder.h"

// The rules in `accepts` stand in the order of the handler's parameters: for propagate_hit the
// cell, the direction, the damage and the team. A change to a handler's parameters needs the same
// change here.
REGISTER(Tiles, c) {
    // Hits are accepted at any distance from the player, as some Tarrows' spheres and blades reach far.
    c.remote("propagate_hit", &Tiles::propagateHit, FromMember)
        .accepts(usualLimit, between(-100, 100), between(0, 1e9), sendersTeam)
        .remote("propagate_destroyed", &Tiles::propagateDestroyed, FromHost)
        .remote("propagate_bulk_destroyed", &Tiles::propagateBulkDestroyed, FromHost)
        .remote("report_broken", &Tiles::reportBroken, FromMember)
        .accepts(usualLimit, sendersTeam)
        .remote("infect_tile", &Tiles::infectTile, FromHost)
        .remote("infest_with_worms", &Tiles::infestWithWorms, FromHost)
        .remote("play_tile_overlay", &Tiles::playTileOverlay, FromHost)
        .remote("change_tile_type", &Tiles::changeTileType, FromHost)
        .remote("remove_tile_overlay", &Tiles::removeTileOverlay, FromHost);
}

namespace {
// Indestructible tiles break only for a player with the upgrade for them, and for the host: it also moves the
// side driller, whose largest drill breaks them.
bool mayBreak(const Tile& tile, int peer) {
    if (tile.mark("destructable") || peer == HOST) return true;
    // One Tarrow with the upgrade is enough for its whole peer. A peer without any Tarrow gets
    // false.
    return std::ranges::any_of(Tarrows->getPeer(peer).getAll(), [](Tarrow* tarrow) {
        return bool(Data->ofOr(tarrow->playerId, ".tarrow1.destroyindestructibletiles", false));
    });
}
} // namespace

void Tiles::onBuilt() { map = as<Map>(parent()); }

void Tiles::addTile(Tile* tile) {
    // `onBuilt` normally sets the map from the parent. This covers a tile that is added while the
    // map is still unset.
    if (!map) map = ancestor<Map>();
    tile->setName(std::to_string(tile->coord.x) + "x" + std::to_string(tile->coord.y));
    tiles[tile->coord] = tile;
    add(tile);
}
// Entries stay in the table after their tiles have gone, until `clear` or a new tile in the cell.
// So a dead reference and a tile that is already dying both count as no tile, and callers need
// only check for null.
Tile* Tiles::at(Vec2i coord) const {
    auto found = tiles.find(coord);
    return found == tiles.end() || !found->second || found->second->isDying() ? nullptr : found->second.get();
}

// ---- hits and breaks, sent between peers ----

void Tiles::tellHit(const Tile& tile, Vec2 dir, double dmg, const std::string& teamId,
                    const std::string& tarrowTechId) {
    Network->rpcForStates(remote(this, &Tiles::propagateHit, tile.coord, dir, dmg, teamId, tarrowTechId),
                          SYNC_STATES);
}
void Tiles::propagateHit(Vec2i coord, Vec2 dir, double dmg, std::string teamId, std::string tarrowTechId) {
    Tile* tile = at(coord);
    if (!tile) return; // the tile has already broken here
    // The check goes by the peer that sent the message, not by the team or tech that the message
    // names.
    if (!mayBreak(*tile, net().sender()))
        return net().refuse("propagate_hit", "nothing that its drill could hit");
    tile->remoteHit(dir, dmg, teamId, tarrowTechId);
}

void Tiles::tellBreak(const Tile& tile, const std::string& teamId, const std::string& tarrowTechId) {
    // A client that is still choosing its Tarrow digs in a room of its own, which exists only on its machine.
    if (Network->localConnectionState == DEVICE_SELECTION_CLIENT_ONLY) return;
    // The host's copy of the tile may have more health left. It must break too, as the host makes the drops.
    // A client only reports what its own team has broken.
    if (!Network->isServer()) {
        // Hits from other teams can break tiles here too, and those breaks are left to that team's
        // own clients. A break without a team is reported as well.
        if (teamId.empty() || !Tarrows->local.getAllFromTeam(teamId).empty())
            Network->rpcServer(remote(this, &Tiles::reportBroken, tile.coord, teamId, tarrowTechId));
        return;
    }
    // A client outside SYNC_STATES gets no message now. Its cells collect under its peer id until
    // `networkTilesToDestroy` sends them in one packet.
    for (auto& client : Network->clients) {
        if (SYNC_STATES.has(client->connectionState))
            remote(this, &Tiles::propagateDestroyed, tile.coord, tile.exploded, teamId, tarrowTechId)
                .to(client->peerId);
        else
            tilesToDestroy[client->peerId].push_back(tile.coord);
    }
}
void Tiles::reportBroken(Vec2i coord, std::string teamId, std::string techId) {
    Tile* tile = at(coord);
    // Several clients may report the same break, so a report for a tile that is gone or has no
    // health left is dropped quietly.
    if (!Network->isServer() || !tile || tile->health <= 0) return;
    if (!mayBreak(*tile, net().sender()))
        return net().refuse("report_broken", "nothing that its drill could break");
    tile->maxDamagePerHit = -1; // without the limit, as the tile has already broken on the client
    // The damage is whatever health the host's copy still has: with 7 left, this is a hit of 7.
    tile->remoteHit({}, tile->health, teamId, techId);
}

void Tiles::propagateDestroyed(Vec2i coord, bool exploded, std::string teamId, std::string techId) {
    Tile* tile = at(coord);
    if (!tile) return;
    // Set before `destroyTile`, which gets only the team and the tech as arguments.
    tile->exploded = exploded;
    map->destroyTile(tile, teamId, techId);
}
// The stored list holds cells alone, so these tiles break without an explosion and without a team
// to credit.
void Tiles::propagateBulkDestroyed(std::vector<Vec2i> coords) {
    for (Vec2i coord : coords) propagateDestroyed(coord, false, "", "");
}
void Tiles::networkTilesToDestroy(int peerId) {
    // Taking the list out of the table means that a second call sends nothing. A break that comes
    // later, while the client is still outside SYNC_STATES, starts a new list and needs another
    // call.
    auto missed = tilesToDestroy.extract(peerId);
    if (missed && !missed.mapped().empty())
        remote(this, &Tiles::propagateBulkDestroyed, missed.mapped()).to(peerId);
}

// ---- overlays and types ----

void Tiles::networkInfectTile(Vec2i coord, const std::string& teamId, int overlaySeed) {
    // HERE_TOO runs the handler on the host as well, so its tile changes through the same code as
    // the clients' tiles. The seed travels along because every peer grows the overlay itself.
    Network->rpcIfState(remote(this, &Tiles::infectTile, coord, teamId, overlaySeed), LEVEL_STAGE_SYNC,
                        HERE_TOO);
}
void Tiles::networkInfestWithWorms(Vec2i coord, const std::string& teamId, int overlaySeed) {
    Network->rpcIfState(remote(this, &Tiles::infestWithWorms, coord, teamId, overlaySeed), LEVEL_STAGE_SYNC,
                        HERE_TOO);
}
void Tiles::networkPlayTileOverlay(Vec2i coord) {
    Network->rpcIfState(remote(this, &Tiles::playTileOverlay, coord), LEVEL_STAGE_SYNC, HERE_TOO);
}
void Tiles::networkChangeTileType(Vec2i coord, int typeId) {
    Network->rpcIfState(remote(this, &Tiles::changeTileType, coord, typeId), LEVEL_STAGE_SYNC, HERE_TOO);
}
void Tiles::networkRemoveTileOverlay(Vec2i coord) {
    Network->rpcIfState(remote(this, &Tiles::removeTileOverlay, coord), LEVEL_STAGE_SYNC, HERE_TOO);
}

void Tiles::infectTile(Vec2i coord, std::string teamId, int overlaySeed) {
    Tile* tile = at(coord);
    if (tile)
        tile->later([tile, teamId, overlaySeed] {
            tile->setTileOverlay(std::string(TILE_OVERLAY_MYZEL), teamId, overlaySeed);
        });
}
void Tiles::infestWithWorms(Vec2i coord, std::string teamId, int overlaySeed) {
    // The reveal has to come before the lookup, or a tile that it creates would be missed.
    if (!map->isShown(coord)) map->revealTile(Vec2(coord));
    Tile* tile = at(coord);
    if (tile)
        tile->later([tile, teamId, overlaySeed] {
            tile->setTileOverlay(std::string(TILE_OVERLAY_WORMS), teamId, overlaySeed);
        });
}
void Tiles::playTileOverlay(Vec2i coord) {
    Tile* tile = at(coord);
    if (auto overlay = tile ? as<TileOverlay>(tile->getTileOverlay()) : nullptr) overlay->play();
}
void Tiles::changeTileType(Vec2i coord, int typeId) {
    Tile* tile = at(coord);
    // Without a tile here, neither the recording nor the map's data changes.
    if (!tile) return;
    tile->setType(std::string(tileType(typeId)));
    Recorder->recordTileChangedType(coord, typeId);
    map->getTileData().setResourcev(coord, typeId);
    // Comes after the new type is in the map's data, so that the border is updated with the data
    // already in place.
    map->updateBorderSpriteOfTileCoord(coord);
}
void Tiles::removeTileOverlay(Vec2i coord) {
    if (Tile* tile = at(coord)) tile->removeTileOverlay();
}
