// The part of the map that reveals cells.
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/decorations/OnRevealDecorator.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

namespace {
constexpr Vec2i NEIGHBOR_TILE_OFFSETS1[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
// All cells within two steps, counted without diagonal steps: (1, 1) is two steps away and belongs
// here, (2, 1) is three and doesn't.
constexpr Vec2i NEIGHBOR_TILE_OFFSETS2[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {2, 0},  {-2, 0},
                                            {0, 2}, {0, -2}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
// Stands in visibleTileCoords for a revealed cell without rock. Solid cells have their resource
// there, which is 0 or more.
constexpr int OPEN = -1;

std::span<const Vec2i> sight() { // the neighbours that are visible from an open cell
    if (Data->ofOr("map.revealdistance", 1).whole() > 1) return NEIGHBOR_TILE_OFFSETS2;
    return NEIGHBOR_TILE_OFFSETS1;
}

template <class Listener> void addTo(auto& table, Listener* listener, Vec2i coord) {
    table[coord].push_back(listener);
}
template <class Listener> void removeFrom(auto& table, Listener* listener, Vec2i coord) {
    // Removes each entry of this listener at the cell, so one call undoes repeated adds.
    if (auto found = table.find(coord); found != table.end())
        std::erase_if(found->second, [&](auto& entry) { return entry.get() == listener; });
}
} // namespace

void Map::addTileRevealedListener(TileRevealedListener* listener, Vec2i coord) {
    addTo(tileRevealedListeners, listener, coord);
}
void Map::removeTileRevealedListener(TileRevealedListener* listener, Vec2i coord) {
    removeFrom(tileRevealedListeners, listener, coord);
}
void Map::addTileDestroyedListener(TileDestroyedListener* listener, Vec2i coord) {
    addTo(tileDestroyedListeners, listener, coord);
}
void Map::removeTileDestroyedListener(TileDestroyedListener* listener, Vec2i coord) {
    removeFrom(tileDestroyedListeners, listener, coord);
}

// Reveals the cells in `tileCoordsToReveal`, all open cells connected with them, and the solid ones around.
void Map::floodRevealTiles(bool forceUpdate) {
    auto offsets = sight();
    // Cells handled in this call. With forceUpdate known cells are queued too, and without this
    // set two open neighbours would queue each other forever.
    std::unordered_set<Vec2i> closed;
    while (!tileCoordsToReveal.empty()) {
        Vec2i coord = tileCoordsToReveal.back();
        tileCoordsToReveal.pop_back();
        closed.insert(coord);
        // Negative hardness marks cells outside the mine. The flood stops there and doesn't record
        // them.
        if (tileData.getHardnessv(coord) < 0) continue;

        int resource = tileData.getResourcev(coord);
        auto seen = visibleTileCoords.find(coord);
        // A known cell counts as new again when its content has changed: recorded with resource 3
        // and now -1, it is recorded as open and its rock is removed below.
        bool isNew = seen == visibleTileCoords.end() || seen->second != resource;
        if (resource >= 0) {
            if (isNew) revealTile(Vec2(coord));
            continue;
        }
        if (isNew) {
            visibleTileCoords[coord] = OPEN;
            revealTile(Vec2(coord));
            onTileRemoved(coord);
            removeTileVisually(coord);
        }
        // Runs for known open cells too, so queuing one again reveals more rock after the distance
        // has grown. At the larger distance the flood also crosses walls one cell thick, as (2, 0)
        // is queued whatever lies at (1, 0).
        for (Vec2i offset : offsets) {
            Vec2i next = coord + offset;
            if (!closed.contains(next) && (forceUpdate || !visibleTileCoords.contains(next)))
                tileCoordsToReveal.push_back(next);
        }
    }
    updateDirtyTextures();
}

void Map::revealTile(Vec2 place) {
    Vec2i coord(place);
    // Goes through a copy, because a listener may remove itself from the list while it is called.
    // Entries whose listener is gone are skipped.
    if (auto found = tileRevealedListeners.find(coord); found != tileRevealedListeners.end())
        for (auto& listener : std::vector(found->second))
            if (listener) listener->tileRevealed(coord);
    // Read after the listeners have run, so a resource they have set counts.
    int resource = tileData.getResourcev(coord);
    if (resource >= 0 && !getTile(coord)) makeTile(coord, resource);
}

void Map::makeTile(Vec2i coord, int resource) {
    auto tile = makeScene<Tile>("content/map/tile/Tile");
    if (!tile) return;
    tile->layer = tileData.getBiomev(coord);
    tile->biome = getBiomeOfCoord(coord);
    tile->coord = coord;
    tile->hardness = tileData.getHardnessv(coord);
    tile->type = tileType(resource);
    tile->setPosition(Vec2(coord * TILE_SIZE));
    if (auto rich = tile->usualRichness()) {
        tile->richness = *rich;
        revealTileVisually(coord);
    }
    tilesNode->addTile(tile);
    // Recorded last: if the scene can't be made, the cell stays unrecorded and the next flood that
    // reaches it tries again. This also replaces OPEN when growTile fills an open cell.
    visibleTileCoords[coord] = resource;
}

void Map::revealInitialState(Vec2i start) {
    for (Vec2i entry : tileData.getEntryCoords(true)) tileCoordsToReveal.push_back(entry);
    if (std::ranges::find(tileCoordsToReveal, start) == tileCoordsToReveal.end())
        tileCoordsToReveal.push_back(start);
    floodRevealTiles();
    // Comes after the flood, because it works on the cells that the flood has left out.
    dressHiddenCaves();
}

// Lets plants grow in open places that haven't been found yet, as soon as their first cell is revealed.
void Map::dressHiddenCaves() {
    while (auto old = borderDeco->child<OnRevealDecorator>()) old->freeNow();
    std::unordered_set<Vec2i> hidden;
    auto cells = tileData.getRevealedCells();
    std::erase_if(
        cells, [&](Vec2i cell) { return visibleTileCoords.contains(cell) || !hidden.insert(cell).second; });
    for (auto first = cells.rbegin(); first != cells.rend(); ++first) {
        if (!hidden.contains(*first)) continue;
        auto decorator = borderDeco->add(make<OnRevealDecorator>());
        // One listening cell per cave is enough: a flood that enters the cave anywhere runs
        // through its connected cells and reaches this one.
        addTileRevealedListener(decorator, *first);
        std::vector<Vec2i> open{*first};
        while (!open.empty()) {
            Vec2i cell = open.back();
            open.pop_back();
            // Taking the cell out of `hidden` marks it as visited. Rock, known cells and cells of
            // finished caves aren't in the set, so the search ends at them.
            if (!hidden.erase(cell)) continue;
            decorator->addCell(cell);
            for (Vec2i offset : NEIGHBOR_TILE_OFFSETS1) open.push_back(cell + offset);
        }
    }
}

void Map::networkRevealTile(Vec2i coord, double delay) {
    if (!Network->isServer()) return;
    if (delay > 0) return after(delay, [this, coord] { networkRevealTile(coord); });
    Network->rpcIfState(remote(this, &Map::remoteRevealTile, coord), LEVEL_STAGE_SYNC, HERE_TOO);
}
void Map::remoteRevealTile(Vec2i coord) {
    if (tileData.getHardnessv(coord) < 0) return net().refuse("remoteRevealTile", "outside the mine");
    tileCoordsToReveal.push_back(coord);
    floodRevealTiles(); // an open cell also reveals all open cells connected with it
    // Comes after the flood, which makes the tile. A solid cell reveals just itself, not its
    // neighbours, and so can end up among cellsFoundInRock.
    revealTileVisually(coord);
}
// The cells that were revealed without a connection to the entrances. A joining peer can't find out these by
// itself.
std::vector<Vec2i> Map::cellsFoundInRock() const {
    std::vector<Vec2i> way = tileData.getEntryCoords(true), found;
    way.emplace_back(0, -1);
    std::unordered_set<Vec2i> met;
    while (!way.empty()) {
        Vec2i cell = way.back();
        way.pop_back();
        auto seen = visibleTileCoords.find(cell);
        // The order of the tests matters: a revealed solid cell is put into `met` and so counts as
        // connected, but the walk doesn't go on from it.
        if (seen == visibleTileCoords.end() || !met.insert(cell).second || seen->second != OPEN) continue;
        for (Vec2i offset : sight()) way.push_back(cell + offset);
    }
    for (auto& [cell, resource] : visibleTileCoords)
        if (!met.contains(cell)) found.push_back(cell);
    return found;
}
void Map::growTile(Vec2i coord, int resourceId) {
    // The data must change first, since revealTile reads the resource from it to make the tile.
    tileData.setResourcev(coord, resourceId);
    revealTile(Vec2(coord));
}

// Draws the edges of all open areas again, after the reveal distance has changed.
void Map::removeAllEmptyBorderTilesVisually() {
    auto isOpen = [&](Vec2i coord) {
        auto seen = visibleTileCoords.find(coord);
        return seen != visibleTileCoords.end() && seen->second == OPEN;
    };
    // An open cell whose four direct neighbours are all open has no edge and is skipped. Rock and
    // unknown cells both count as an edge.
    for (auto& [coord, resource] : visibleTileCoords)
        if (resource == OPEN && !std::ranges::all_of(NEIGHBOR_TILE_OFFSETS1,
                                                     [&](Vec2i offset) { return isOpen(coord + offset); }))
            removeTileVisually(coord);
    updateDirtyTextures();
}
