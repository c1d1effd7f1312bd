// The part of the map that handles hits, blasts and digging.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/TileBreak.h"
#include "content/map/tile/Tiles.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Owned.h"
#include "game/loadout/Loadout.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/recorder/Recorder.h"

namespace {
// Only the four sides, no diagonals: paths connect and round blasts spread from side to side.
constexpr Vec2i AROUND[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
constexpr double SECONDS_BETWEEN_BLAST_RINGS = 0.08;
// Once one kind of ore has given this many drops too many or too few, a tile gives one fewer or one more.
constexpr double MOST_DROP_DEBT = 3;
constexpr double SCATTER = 7.2, DROP_SPEED = 40;
// Closed cells in a shaft are opened one by one.
constexpr double SECONDS_UNTIL_FIRST_OPENING = 0.5, SECONDS_BETWEEN_OPENINGS = 1.5;

// Truncates toward zero, as addMineShaftGadget does for the column it passes to updateLiftLength.
// Both must round alike, or a gadget is not found in its own column.
int columnOf(const Node2D& node) { return int(node.globalPosition().x / TILE_SIZE); }
} // namespace

// ---- hits ----

void Map::addTileDamage(double, double damage, Vec2 direction, Vec2i coord) {
    flashCracks(coord);
    setTileDamage(damage, direction, coord);
}
void Map::setTileDamage(double damage, Vec2 direction, Vec2i coord) {
    // crack reads the old pixels without checking their place, so cells outside the initial mine
    // are dropped before it is called.
    if (!initialUsedRect.contains(coord)) return;
    pictures.crack(coord, damage, direction);
    updateDirtyTextures();
}
void Map::networkSetTileDamage(double damage, Vec2 direction, Vec2i coord) {
    Network->rpcIfState(remote(this, &Map::setTileDamage, damage, direction, coord), LEVEL_STAGE_SYNC,
                        HERE_TOO);
}
void Map::networkSetTileHealth(Vec2i coord, double health) {
    Network->rpcIfState(remote(this, &Map::setTileHealth, coord, health), LEVEL_STAGE_SYNC, HERE_TOO);
}
void Map::setTileHealth(Vec2i coord, double health) {
    // Only writes the field: nothing is drawn, dropped or broken from here, even at 0. A cell
    // without a tile is ignored.
    if (Tile* tile = getTile(coord)) tile->health = health;
}
void Map::changeTileType(Tile* tile, int resourceId) {
    tilesNode->networkChangeTileType(tile->coord, resourceId);
}

// ---- a tile breaks ----

void Map::destroyTile(Tile* tile, std::string teamId, std::string tarrowTechId) {
    Vec2i coord = tile->coord;
    int layer = tile->layer;
    playBreakSound(*tile, tarrowTechId);
    // Looked up with find, so that a layer without a count doesn't gain an entry of -1.
    if (auto iron = currentIronCountByLayer.find(layer);
        tile->type == "iron" && iron != currentIronCountByLayer.end())
        --iron->second;
    if (tile->hardness == HARDNESS_INDESTRUCTIBLE)
        buildBorderAroundTile(coord, layer); // new border rock keeps the mine closed
    // The deletion has to be a deferred one, because dropCount and spawnDrop still read the tile's
    // type, richness and position below.
    tile->queueDelete();
    onTileRemoved(coord);
    tileCoordsToReveal.push_back(coord);
    floodRevealTiles();
    // A client alone in the room where players choose their devices creates its own drops.
    bool isAlone = Network->localConnectionState == DEVICE_SELECTION_CLIENT_ONLY;
    // The removal above happens on whichever peer runs this. Drops and counts must arise once for
    // the whole game, so other clients stop here.
    if (!isInTree() || (!Network->isServer() && !isAlone)) return;

    // The lone client gets its drops, but leaves the count of destroyed tiles and the recording
    // untouched.
    if (!isAlone) {
        Data->changeByInt("map.tilesDestroyed", 1);
        Recorder->recordTileDestroyed(coord);
    }
    // dropCount draws random numbers and changes dropDeltas, so it is called once per tile, in the
    // loop's first part. A count of zero or below spawns nothing.
    for (int count = dropCount(*tile); count > 0; --count) spawnDrop(*tile, teamId);
}

// Ores and chambers have fixed sounds that win over the Tarrow's own. For other tiles the own
// sound is taken only if the map has a child of that name; otherwise the plain one remains.
void Map::playBreakSound(const Tile& tile, const std::string& tarrowTechId) {
    std::string name = "TileDestroyed";
    if (tile.type == "iron")
        name += "Iron";
    else if (tile.type == "water")
        name += "Water";
    else if (tile.type == "sand")
        name += "Sand";
    else if (tile.type == "gadget" || tile.type == "powercore" || tile.type == "relic")
        name += "Chamber";
    else if (std::string own = name + upperCamel(tarrowTechId); child(own))
        name = own;
    auto voice = child<Sound>(name);
    // The child serves as a template and its copy is played, so tiles that break together each get
    // their own sound.
    auto sound = voice ? as<Sound>(copyOf(voice)) : nullptr;
    if (!sound) return;
    sound->setSimulatedPosition(tile.globalPosition());
    add(sound);
    sound->startSound();
}

// Number of drops of a tile. It is random, but corrected so that the sum over the whole mine is as expected.
int Map::dropCount(const Tile& tile) {
    // Other types leave the random numbers and the drop debt untouched.
    if (tile.type != "iron" && tile.type != "sand" && tile.type != "water") return 0;
    Random& dice = Program::current->random;
    double goal = tile.richness * Data->ofOr("resourcemodifiers.richness.", tile.type, 1.0).real();
    // Can be negative for poor tiles: a goal of 0.5 and a draw of 0 give floor(-0.5) = -1. The
    // debt below still counts this in full.
    int drops = int(std::floor(goal - 1 + dice.whole(0, 2)));
    // The exchange is only reached for iron, so the flag waits for the first iron tile, however
    // many other ores break before it.
    if (tile.type == "iron" && std::exchange(isFirstDrop, false)) drops = 2;
    double& delta = dropDeltas[tile.type];
    // The debt is kept per type and carried from tile to tile. With a debt of 2.5, a goal of 1.5
    // and 2 drops it reaches 3, so the tile gives 1 drop and the debt falls to 2.
    delta += drops - goal;
    if (delta >= MOST_DROP_DEBT)
        --drops, --delta;
    else if (delta <= -MOST_DROP_DEBT)
        ++drops, ++delta;

    // In some game modes a badly damaged Kolv gets more sand, except on hard difficulties. Easy difficulties
    // give more of every ore.
    int difficulty = Level->difficulty();
    // The extra drops from here on are not entered in the debt, so later tiles don't take them
    // back. Each is added only below 3 drops, so neither lifts a tile above 3.
    if (tile.type == "sand" && drops < 3 && Level->loadout &&
        traitOf(Level->loadout->modeId, "sandforweak") && difficulty <= 0) {
        double sand =
            Data->ofOr("team1.inventory.sand", 0).real() + Data->ofOr("inventory.floatingsand", 0).real();
        // Each sand already in stock or floating lowers the limit by 60: with 2 sand the health
        // must be below 230, and with 6 the limit is -10, so no more help comes.
        if (Data->ofOr("team1.kolv.health", 0).real() < 350 - 60 * sand) ++drops;
    }
    // Works for negative difficulties: at -3 a tile gains a drop when the draw is below 0.3, so a
    // lower difficulty gives extras more often.
    if (drops < 3 && 0.1 * difficulty < -dice.real()) ++drops;
    return drops;
}

void Map::spawnDrop(const Tile& tile, const std::string& teamId) {
    auto drops = as<Drops>(dropSystem);
    if (!drops) return;
    Random& dice = Program::current->random;
    double x = dice.real(-SCATTER, SCATTER), y = dice.real(-SCATTER, SCATTER);
    Vec2 impulse = Vec2::DOWN.rotated(dice.real(0, TAU)) * DROP_SPEED;
    DropSpawn drop{.type = tile.type, .position = tile.globalPosition() + Vec2(x, y), .impulse = impulse};
    // Only the lone client gets here without being the server. Its drop stays local and doesn't
    // count for the run's statistics.
    if (!Network->isServer()) return void(drops->localSpawn(drop));
    drops->networkSpawn(drop);
    GameWorld->incrementRunStat("resources_mined", teamId);
}

// This runs twice for each broken tile: when it breaks, and when its open cell is revealed. Listeners must
// cope with that.
void Map::onTileRemoved(Vec2i coord) {
    // The grid is cleared first, so that listeners and the steps below already find the cell
    // without its resource.
    tileData.clearResource(coord);
    // The loop runs over a copy of the list, so a listener may add or remove listeners while it is
    // being told. Empty entries are skipped.
    if (auto found = tileDestroyedListeners.find(coord); found != tileDestroyedListeners.end())
        for (auto& listener : std::vector(found->second))
            if (listener) listener->tileDestroyed(coord);
    // The point must exist before it can be connected to its open neighbours. Sides that still
    // hold a tile are left out; they connect when they are opened themselves.
    pathfinder.addPointInCoord(coord);
    for (Vec2i offset : AROUND)
        if (!getTile(coord + offset)) pathfinder.tryConnectCoord(coord, coord + offset);
    updateBorderSpriteOfTileCoord(coord);
    if (Tile* above = getTile(coord + Vec2i::UP)) above->dripIfOpen();
    // A break at any depth in an entry's column can join two open parts of the shaft, so the whole
    // column is measured again.
    for (Vec2i entry : tileData.getEntryCoords())
        if (entry.x == coord.x) updateLiftLength(coord.x);
    // Comes last, so that whoever is told finds grid, paths and lift up to date.
    tileDestroyed(getTilePos(coord));
}

void Map::spawnTileBreakParticles(Vec2i coord, Vec2 location, Vec2 direction, std::string type,
                                  bool explosion, bool dirt) {
    TileBreakParticles::spawn(*this, coord, location, direction, type, explosion, dirt);
}
void Map::networkSpawnTileBreakParticles(Vec2i coord, Vec2 location, Vec2 direction, std::string type,
                                         bool explosion, bool dirt) {
    Network->rpcIfState(
        remote(this, &Map::remoteSpawnParticles, coord, location, direction, type, explosion, dirt),
        LEVEL_STAGE_SYNC, HERE_TOO);
}
void Map::remoteSpawnParticles(Vec2i coord, Vec2 location, Vec2 direction, std::string type, bool explosion,
                               bool dirt) {
    // The arguments may come from another peer, so a type that isn't among the known names is
    // ignored, as is a cell with negative hardness, which doesn't belong to the mine.
    bool known =
        type == "default" ||
        std::ranges::any_of(TILE_ID_TO_STRING_MAP, [&](auto& entry) { return entry.second == type; }) ||
        type == "dirt";
    if (known && tileData.getHardnessv(coord) >= 0)
        spawnTileBreakParticles(coord, location, direction, type, explosion, dirt);
}

// ---- blasts ----

void Map::blast(Vec2i cell, Vec2i from, const std::string& teamId) {
    Tile* tile = getTile(cell);
    if (tile && Data->isDestructable(tile)) {
        tile->exploded = true;
        tile->maxDamagePerHit = -1; // mycelium and roots don't protect rock from a blast
        // One point more than full health, so the damage exceeds whatever health is left. The
        // direction points away from the blast's origin and is zero for the origin itself.
        tile->hit(Vec2(cell - from), tile->maxHealth + 1, teamId);
    } else if (isTileEmpty(cell))
        networkSpawnTileBreakParticles(cell, getTilePos(cell), {}, "default", true, false);
}

// The team is taken by value because the task goes on after its caller has returned. The same
// holds for damageTileCircleArea.
Task Map::damageTileDirection(Vec2 pos, Vec2i dir, int distance, std::string teamId, double delay) {
    if (delay > 0) co_await seconds(delay);
    // The cell at pos is spared: from cell (5, 5) with direction (1, 0) and distance 3, cells 6, 7
    // and 8 of the row are blasted one after another.
    Vec2i start = getTileCoord(pos) + dir;
    for (int i = 0; i < distance; ++i) {
        blast(start + dir * i, start, teamId);
        co_await seconds(SECONDS_BETWEEN_BLAST_RINGS);
    }
}

// A breadth-first search from the cell at pos, one ring per pause, through rock and open cells
// alike. The radius is measured from the cell at pos + offset, so an offset shifts the circle but
// not the start, which is blasted in any case.
Task Map::damageTileCircleArea(Vec2 pos, double radius, std::string teamId, double delay, Vec2 offset) {
    if (delay > 0) co_await seconds(delay);
    Vec2i centre = getTileCoord(pos + offset);
    std::vector<Vec2i> ring{getTileCoord(pos)};
    std::unordered_set<Vec2i> met(ring.begin(), ring.end());
    while (!ring.empty()) {
        std::vector<Vec2i> next;
        for (Vec2i cell : ring) {
            // The length test comes first, so only cells within the circle enter met, which keeps
            // a cell from being blasted twice. With radius 1 and no offset the four sides follow
            // the centre; diagonals, at 1.41, stay out.
            for (Vec2i step : AROUND)
                if ((cell + step - centre).length() <= radius && met.insert(cell + step).second)
                    next.push_back(cell + step);
            blast(cell, centre, teamId);
        }
        co_await seconds(SECONDS_BETWEEN_BLAST_RINGS);
        ring = std::move(next);
    }
}

int Map::freeTiles(const std::vector<Vec2i>& coords) {
    // Clients name no team: the host would refuse hits by "cheats", which isn't a real team.
    std::string team = Network->isServer() ? "cheats" : "";
    int count = 0;
    for (Vec2i coord : coords)
        if (Tile* tile = getTile(coord); tile && Data->isDestructable(tile)) {
            tile->hit(Vec2::UP, tile->health, team);
            // Counts the tiles that were hit, whether or not they broke.
            ++count;
        }
    return count;
}

// ---- the shaft below a Kolv ----

void Map::addMineShaftGadget(Node2D* gadget, const std::string& teamId) {
    auto kolv = Level->kolvsByTeamId.find(teamId);
    // Without a Kolv the gadget is neither changed nor added, and remains with the caller.
    if (kolv == Level->kolvsByTeamId.end() || !kolv->second) return;
    double x = kolv->second->globalPosition().x;
    // Must be set before updateLiftLength, which reads the team from the gadgets and opens no
    // cells without one.
    if (auto owned = as<Owned>(gadget)) owned->teamId = teamId;
    gadget->setPosition({x, gadget->position().y});
    gadget->setName(teamId + "-" + gadget->name());
    gadget->join("mineshaft");
    insert(child("Drops")->index(), gadget); // behind all drops
    updateLiftLength(int(x / TILE_SIZE));
}

// Stretches the gadgets in a shaft, such as the lift, down to the end of its open cells. Unbreakable rock
// between two open parts of the shaft is removed cell by cell, from above.
void Map::updateLiftLength(int x) {
    // goalY becomes the row below the last open cell reached. If rows 0 to 2 are open, 3 and 4
    // unbreakable, 5 open and 6 breakable, the scan stops at 6 with goalY 6 and toOpen holding 3
    // and 4. Closed cells with no open cell below them are never opened.
    int goalY = 0, biome = 0;
    std::vector<Vec2i> closed, toOpen;
    for (int y = 0; y < tileData.getSize().y + 20; ++y) {
        Vec2i cell(x, y);
        int hardness = tileData.getHardnessv(cell);
        if (isTileEmpty(cell)) {
            goalY = y + 1;
            biome = tileData.getBiomev(cell);
            if (!closed.empty()) toOpen = std::exchange(closed, {});
        } else if (hardness >= 0 && hardness < HARDNESS_INDESTRUCTIBLE)
            break;
        else
            closed.push_back(cell);
    }
    std::string team;
    tree().each<Node2D>("shaft-gadget", [&](Node2D& gadget) {
        if (columnOf(gadget) != x) return;
        team = getField(gadget, "teamId").text();
        auto shaft = as<ShaftGadget>(&gadget);
        if (!shaft) return;
        // Only the rows that the shaft gains are marked, in both columns x - 1 and x.
        for (int y = shaft->tileLength(); y < goalY; ++y)
            for (int side : {x, x - 1}) borderDeco->markTileUndecoratable({side, y});
        shaft->setLength(goalY);
    });
    if (team.empty()) return;
    // Cells 3 and 4 of the example open after 0.5 and 2 seconds. The callback runs long after this
    // method has ended, so it holds copies of cell, layer and team.
    for (size_t i = 0; i < toOpen.size(); ++i)
        after(SECONDS_UNTIL_FIRST_OPENING + double(i) * SECONDS_BETWEEN_OPENINGS,
              [this, cell = toOpen[i], biome, team] { createEmptyTile(cell, biome, team); });
}

void Map::createEmptyTile(Vec2i coord, int biome, const std::string& teamId) {
    // Can come again for a cell that is already open, as breaks in an entry's column measure the
    // shaft anew. Such a cell has no tile and just gets its layer and hardness again.
    if (Tile* tile = getTile(coord))
        destroyTile(tile, teamId);
    else {
        tileData.setBiomev(coord, biome);
        tileData.setHardnessv(coord, HARDNESS_SOFT);
    }
    buildBorderAroundTile(coord, biome);
}
void Map::buildBorderAroundTile(Vec2i coord, int biome) {
    for (Vec2i offset : CONST.DIRECTIONS_AND_DIAGONALS) {
        Vec2i beside = coord + offset;
        // Cells that already belong to the mine are kept, so repeated calls don't overwrite rock
        // or open cells.
        if (getTile(beside) || tileData.getHardnessv(beside) >= 0) continue;
        tileData.setBiomev(beside, biome);
        tileData.setHardnessv(beside, HARDNESS_INDESTRUCTIBLE);
        tileData.setResourcev(beside, TILE_BORDER);
    }
    // The cell itself is where the reveal starts, so that the new border comes into view.
    tileCoordsToReveal.push_back(coord);
    floodRevealTiles();
}
