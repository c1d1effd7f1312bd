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

REGISTER(Tiles, c) {
    // Spheres and blades reach far, so a player may hit any cell.
    c.remote("propagate_hit", &Tiles::propagate_hit, FromMember)
        .accepts(usualLimit, between(-100, 100), between(0, 1e9), sendersTeam)
        .remote("propagate_destroyed", &Tiles::propagate_destroyed, FromHost)
        .remote("propagate_bulk_destroyed", &Tiles::propagate_bulk_destroyed, FromHost)
        .remote("report_broken", &Tiles::report_broken, FromMember)
        .accepts(usualLimit, sendersTeam)
        .remote("infect_tile", &Tiles::infect_tile, FromHost)
        .remote("infest_with_worms", &Tiles::infest_with_worms, FromHost)
        .remote("play_tile_overlay", &Tiles::play_tile_overlay, FromHost)
        .remote("change_tile_type", &Tiles::change_tile_type, FromHost)
        .remote("remove_tile_overlay", &Tiles::remove_tile_overlay, FromHost);
}

namespace {
// Indestructible tiles break only for a Tarrow that has the upgrade for them, and for the host's drilling
// rig.
bool mayBreak(const Tile& tile, int peer) {
    if (tile.mark("destructable") || peer == HOST) return true;
    return std::ranges::any_of(Tarrows->get_peer(peer).getAll(), [](Tarrow* tarrow) {
        return bool(Data->ofOr(tarrow->playerId, ".tarrow1.destroyindestructibletiles", false));
    });
}
} // namespace

void Tiles::onBuilt() { map = as<Map>(parent()); }

void Tiles::add_tile(Tile* tile) {
    if (!map) map = ancestor<Map>();
    tile->setName(std::to_string(tile->coord.x) + "x" + std::to_string(tile->coord.y));
    tiles[tile->coord] = tile;
    add(tile);
}
Tile* Tiles::at(Vec2i coord) const {
    auto found = tiles.find(coord);
    return found == tiles.end() || !found->second || found->second->isDying() ? nullptr : found->second.get();
}

// ---- hits and breaks, sent between peers ----

void Tiles::tellHit(const Tile& tile, Vec2 dir, double dmg, const std::string& teamId,
                    const std::string& tarrowTechId) {
    Network->rpc_for_states(remote(this, &Tiles::propagate_hit, tile.coord, dir, dmg, teamId, tarrowTechId),
                            SYNC_STATES);
}
void Tiles::propagate_hit(Vec2i coord, Vec2 dir, double dmg, std::string teamId, std::string tarrowTechId) {
    Tile* tile = at(coord);
    if (!tile) return; // the tile has already broken here
    if (!mayBreak(*tile, net().sender()))
        return net().refuse("propagate_hit", "nothing that its drill could hit");
    tile->remote_hit(dir, dmg, teamId, tarrowTechId);
}

void Tiles::tellBreak(const Tile& tile, const std::string& teamId, const std::string& tarrowTechId) {
    // A client that is still choosing its Tarrow digs in a room of its own, which exists only on its machine.
    if (Network->local_connection_state == DEVICE_SELECTION_CLIENT_ONLY) return;
    // The host's copy may have more health left. It must break too, as the host makes the drops. A client only
    // reports what its own team has broken.
    if (!Network->is_server()) {
        if (teamId.empty() || !Tarrows->local.getAllFromTeam(teamId).empty())
            Network->rpc_server(remote(this, &Tiles::report_broken, tile.coord, teamId, tarrowTechId));
        return;
    }
    for (auto& client : Network->clients) {
        if (SYNC_STATES.has(client->connection_state))
            remote(this, &Tiles::propagate_destroyed, tile.coord, tile.exploded, teamId, tarrowTechId)
                .to(client->peer_id);
        else
            tiles_to_destroy[client->peer_id].push_back(tile.coord);
    }
}
void Tiles::report_broken(Vec2i coord, std::string teamId, std::string techId) {
    Tile* tile = at(coord);
    if (!Network->is_server() || !tile || tile->health <= 0) return;
    if (!mayBreak(*tile, net().sender()))
        return net().refuse("report_broken", "nothing that its drill could break");
    tile->maxDamagePerHit = -1; // without the limit, as the tile has already broken on the client
    tile->remote_hit({}, tile->health, teamId, techId);
}

void Tiles::propagate_destroyed(Vec2i coord, bool exploded, std::string teamId, std::string techId) {
    Tile* tile = at(coord);
    if (!tile) return;
    tile->exploded = exploded;
    map->destroyTile(tile, teamId, techId);
}
void Tiles::propagate_bulk_destroyed(std::vector<Vec2i> coords) {
    for (Vec2i coord : coords) propagate_destroyed(coord, false, "", "");
}
void Tiles::network_tiles_to_destroy(int peer_id) {
    auto missed = tiles_to_destroy.extract(peer_id);
    if (missed && !missed.mapped().empty())
        remote(this, &Tiles::propagate_bulk_destroyed, missed.mapped()).to(peer_id);
}

// ---- overlays and types ----

void Tiles::network_infect_tile(Vec2i coord, const std::string& teamId, int overlaySeed) {
    Network->rpc_if_state(remote(this, &Tiles::infect_tile, coord, teamId, overlaySeed), LEVEL_STAGE_SYNC,
                          HERE_TOO);
}
void Tiles::network_infest_with_worms(Vec2i coord, const std::string& teamId, int overlaySeed) {
    Network->rpc_if_state(remote(this, &Tiles::infest_with_worms, coord, teamId, overlaySeed),
                          LEVEL_STAGE_SYNC, HERE_TOO);
}
void Tiles::network_play_tile_overlay(Vec2i coord) {
    Network->rpc_if_state(remote(this, &Tiles::play_tile_overlay, coord), LEVEL_STAGE_SYNC, HERE_TOO);
}
void Tiles::network_change_tile_type(Vec2i coord, int typeId) {
    Network->rpc_if_state(remote(this, &Tiles::change_tile_type, coord, typeId), LEVEL_STAGE_SYNC, HERE_TOO);
}
void Tiles::network_remove_tile_overlay(Vec2i coord) {
    Network->rpc_if_state(remote(this, &Tiles::remove_tile_overlay, coord), LEVEL_STAGE_SYNC, HERE_TOO);
}

void Tiles::infect_tile(Vec2i coord, std::string teamId, int overlaySeed) {
    Tile* tile = at(coord);
    if (tile)
        tile->later([tile, teamId, overlaySeed] {
            tile->setTileOverlay(std::string(TILE_OVERLAY_MYZEL), teamId, overlaySeed);
        });
}
void Tiles::infest_with_worms(Vec2i coord, std::string teamId, int overlaySeed) {
    if (!map->isShown(coord)) map->revealTile(Vec2(coord));
    Tile* tile = at(coord);
    if (tile)
        tile->later([tile, teamId, overlaySeed] {
            tile->setTileOverlay(std::string(TILE_OVERLAY_WORMS), teamId, overlaySeed);
        });
}
void Tiles::play_tile_overlay(Vec2i coord) {
    Tile* tile = at(coord);
    if (auto overlay = tile ? as<TileOverlay>(tile->getTileOverlay()) : nullptr) overlay->play();
}
void Tiles::change_tile_type(Vec2i coord, int typeId) {
    Tile* tile = at(coord);
    if (!tile) return;
    tile->setType(std::string(tileType(typeId)));
    Recorder->recordTileChangedType(coord, typeId);
    map->getTileData().set_resourcev(coord, typeId);
    map->updateBorderSpriteOfTileCoord(coord);
}
void Tiles::remove_tile_overlay(Vec2i coord) {
    if (Tile* tile = at(coord)) tile->removeTileOverlay();
}
