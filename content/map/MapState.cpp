// The part of the map that writes and reads its state, for saves and joining peers.
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/TileOverlay.h"
#include "content/map/tile/Tiles.h"
#include "engine/core/ByteForm.h"
#include "engine/core/TextForm.h"
#include "engine/io/Packing.h"
#include "engine/net/Call.h"
#include "systems/Utils.h"

namespace {
Value packed(const Value& table) { return toBase64(toBytes(table)); }
Value packed(const auto& cells) { // sorted, so that the same mine always gives the same text
    std::vector<Vec2i> sorted(cells.begin(), cells.end());
    std::ranges::sort(sorted);
    // The Value picks the overload above; with the bare vector this template would call itself
    // without end.
    return packed(Value(sorted));
}
Value unpacked(const Value& text) { return fromBytes(fromBase64(text.text()).value_or(Bytes())); }
List cellsIn(const Value& text) { return unpacked(text).list(); }
Dict asDict(const Placements& placements) {
    Dict dict;
    for (auto& [key, cells] : placements) dict.set(key, cells);
    return dict;
}
Placements placementsFrom(const Value& saved) {
    Placements placements;
    // A key with an empty list gets no entry, as an entry arises with its first cell.
    for (auto& [key, cells] : saved.dict())
        for (auto& cell : cells.list()) placements[toPlain(key)].push_back(Vec2i(Utils::parseVector(cell)));
    return placements;
}
Dict byNumber(const std::map<int, int>& counts) {
    Dict dict;
    for (auto& [layer, count] : counts) dict.set(layer, count);
    return dict;
}
void readCounts(std::map<int, int>& counts, const Value& saved) {
    // Without a saved table the present counts stay. A layer may be a number or text: 2 and "2"
    // both give layer 2.
    if (!saved.isDict()) return;
    counts.clear();
    for (auto& [layer, count] : saved.dict())
        counts[layer.isText() ? std::atoi(layer.text().c_str()) : layer.as<int>()] = count.as<int>();
}
bool isSpecial(const Tile& tile) { return tile.health < tile.maxHealth || tile.hasTileOverlay(); }
bool isHalfDugOut(const Tile& tile) { return tile.richness < tile.usualRichness().value_or(0); }
} // namespace

Dict Map::serialize() const {
    Dict special, deltas;
    std::vector<Vec2i> revealed;
    // Open cells connected with the entrances aren't saved, because the flood on loading finds
    // them again. Saved are the cells with a tile and, further below, the open cells that this
    // flood can't reach.
    for (auto& [coord, resource] : visibleTileCoords)
        if (Tile* tile = getTile(coord)) {
            revealed.push_back(coord);
            // Other tiles need no record, as makeTile builds them anew from tileData.
            if (isSpecial(*tile) || isHalfDugOut(*tile)) special.set(toText(Value(coord)), tile->serialize());
        }
    // Found cells with a tile are already in the list from the loop above.
    for (Vec2i cell : cellsFoundInRock())
        if (!getTile(cell)) revealed.push_back(cell);
    for (auto& [type, delta] : dropDeltas) deltas.set(type, delta);
    return {{"TileSpecial", special},
            {"dropDeltas", deltas},
            {"Biomes", biomes},
            {"StartingIronCountByLayer", byNumber(startingIronCountByLayer)},
            {"CurrentIronCountByLayer", byNumber(currentIronCountByLayer)},
            {"initialUsedRect", List{initialUsedRect.position, initialUsedRect.size}},
            {"revealedTiles", packed(revealed)},
            {"visuallyRevealedTiles", packed(visuallyRevealedTiles)},
            {"plants", packed(Value(borderDeco->toSave()))},
            {"chamberPlacements", asDict(chamberPlacements)},
            {"cavePlacements", asDict(cavePlacements)}};
}

// The order matters: `init` runs with the biomes and placements in place, the flood makes the
// tiles, and after that the records of single tiles can be applied. The saved cells are queued
// after `init` and before the flood, which takes them together with the entrances.
void Map::deserialize(const Dict& data) {
    if (auto names = data.find("Biomes")) biomes = names->as<std::vector<std::string>>();
    chamberPlacements = placementsFrom(data.get("chamberPlacements"));
    cavePlacements = placementsFrom(data.get("cavePlacements"));
    init(true);
    for (auto& coord : cellsIn(data.get("revealedTiles"))) tileCoordsToReveal.push_back(coord.cell());
    revealInitialState();
    // Leaves out the texture update for the single cell; one call at the end does it for all of
    // them.
    for (auto& coord : cellsIn(data.get("visuallyRevealedTiles")))
        revealTileVisuallyWithoutTexturesUpdate(coord.cell());
    borderDeco->restore(unpacked(data.get("plants")).dict());
    readCounts(startingIronCountByLayer, data.get("StartingIronCountByLayer"));
    readCounts(currentIronCountByLayer, data.get("CurrentIronCountByLayer"));
    // Cleared, so that a type missing in the save doesn't keep its old delta.
    dropDeltas.clear();
    for (auto& [type, delta] : data.get("dropDeltas").dict()) dropDeltas[type.text()] = delta.real();
    List rect = data.get("initialUsedRect").list();
    if (rect.size() == 2)
        initialUsedRect = {Vec2i(Utils::parseVector(rect[0])), Vec2i(Utils::parseVector(rect[1]))};
    // The keys were written as text and are parsed back. A record whose cell has no tile after the
    // flood is skipped.
    for (auto& [coord, record] : data.get("TileSpecial").dict())
        if (Tile* tile = getTile(Vec2i(Utils::parseVector(coord)))) {
            tile->deserialize(record.dict());
            showCracks(*tile);
        }
    updateDirtyTextures();
}

Bytes Map::getTileStateData() const {
    Dict records;
    for (auto& [coord, resource] : visibleTileCoords) {
        Tile* tile = getTile(coord);
        // A peer makes ordinary tiles by itself. Records are made here for damaged tiles, tiles
        // with an overlay and tiles whose maximum health isn't the usual one.
        if (!tile || (!isSpecial(*tile) && tile->maxHealth == tile->usualHealth())) continue;
        Dict record{{"health", tile->health},
                    {"max_health", tile->maxHealth},
                    {"resource", tileData.getResourcev(coord)},
                    {"tileOverlayType", tile->tileOverlayType}};
        if (auto overlay = as<TileOverlay>(tile->getTileOverlay())) {
            record.set("tileOverlayTeamId", overlay->teamId);
            record.set("tileOverlaySeed", overlay->s);
            record.set("tileOverlay", toBytes(overlay->serialize()));
        }
        records.set(coord, record);
    }
    for (Vec2i cell : cellsFoundInRock()) {
        // Extends the record if the loop above made one, so a cracked tile found in rock has both
        // its health and `found`. The key alone tells the peer to reveal the cell; its value tells
        // whether to show it visually too.
        Dict record = records.get(cell).dict();
        record.set("found", isShown(cell));
        records.set(cell, record);
    }
    return toBytes(List{records, borderDeco->toSave()});
}

void Map::networkTilesToDestroy(int peerId) { tilesNode->networkTilesToDestroy(peerId); }

void Map::setTileStateData(const Bytes& bytes) {
    List told = fromBytes(bytes).list();
    // Matches the pair that getTileStateData writes; with another count nothing is applied.
    if (told.size() != 2) return;
    Dict states = told[0].dict();
    // Two passes are needed: the found cells must be flooded first, because the second pass looks
    // up their tiles.
    for (auto& [coord, state] : states)
        if (state.dict().find("found")) tileCoordsToReveal.push_back(coord.cell());
    floodRevealTiles();
    for (auto& [coord, state] : states) {
        Dict record = state.dict();
        if (record.get("found", false)) revealTileVisuallyWithoutTexturesUpdate(coord.cell());
        Tile* tile = getTile(coord.cell());
        // A record that has `found` but no health is finished here, as it carries no tile state.
        if (!tile || !record.find("health")) continue;
        if (int resource = record.get("resource", -1); resource != tileData.getResourcev(coord.cell()))
            tilesNode->changeTileType(coord.cell(), resource);
        // A new overlay may heal the tile, so the tile's health is set later.
        tile->setTileOverlay(record.get("tileOverlayType").text(), record.get("tileOverlayTeamId").text(),
                             record.get("tileOverlaySeed", -1));
        if (auto overlay = as<TileOverlay>(tile->getTileOverlay()))
            overlay->deserialize(fromBytes(record.get("tileOverlay").bytes()).dict());
        tile->maxHealth = std::max(1, record.get("max_health", tile->maxHealth));
        tile->health = record.get("health", tile->health);
        showCracks(*tile);
    }
    updateDirtyTextures();
    borderDeco->restore(told[1].dict());
}
void Map::showCracks(const Tile& tile) {
    // An undamaged tile gets no cracks. The lower the relative health, the larger the value passed
    // on.
    if (tile.health < tile.maxHealth) pictures.crack(tile.coord, 1 - tile.relativeHealth(), {});
}
