// How the hall follows the loadout: which sections of its mine are open, and which Kolv stands above.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/BattleInputProcessor.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/pets/Pets.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "content/worlds/Worldd.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/LoadoutPanels.h"
#include "stages/loadout/MapPiece.h"
#include "stages/loadout/MonstersMock.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

namespace {
const std::string TEAM = "team1"; // the team whose Kolv stands above the hall; in versus there is none
constexpr Vec2i HALL_CELL{0, 4}, BELOW_POCKET{0, 5}, SHAFT_TOP{0, -1};

struct Piece {
    std::string_view section, scene;
    Vec2i offset;
};
constexpr Piece PIECES[] = {{"relichunt", "stages/loadout/TileDataModeRelicHunt", {-9, 2}},
                            {"prestige", "stages/loadout/TileDataModePrestige", {-9, 2}},
                            {"assignments", "stages/loadout/TileDataModeAssignments", {-9, 2}},
                            {"loadout", "stages/loadout/TileDataLoadout", {4, 2}},
                            {"versus", "stages/loadout/TileDataModeVersus", {-9, 2}},
                            {"versus", "stages/loadout/TileDataModeLoadoutExtension", {16, 2}},
                            {"guildrewards", "stages/loadout/TileDataGuildRewards", {5, 13}},
                            {"kolv-opening", "stages/loadout/TileDataKolvOpening", {-1, 2}}};
} // namespace

void MultiplayerLoadoutStage::showLoadout() {
    if (stageEnding) return;
    monsters->clear();
    showKolv();
    updateBlockVisibility();
    panels->mark();
    updateStartRunButton();
}

// ---- the open sections ----

Ids MultiplayerLoadoutStage::sections() const {
    Ids open;
    if (!GameWorld->getFiguredOutMovementInLoadout()) return open;
    std::string hint = startHint(), mode = Level->loadout->modeId;
    bool isVersus = teamsIn(mode) > 1;
    bool isComplete =
        isVersus || (hint != "loadout.hint.gamemode" && hint != "loadout.hint.gamemodecompletion");
    if (!mode.empty()) open.push_back(mode);
    if (isComplete) open.push_back("loadout");
    if (isComplete && LoadoutChoices::isUnlocked(Const::MODE_ASSIGNMENTS)) open.push_back("guildrewards");
    if (!isVersus && Level->getKolv(TEAM)) open.push_back("kolv-opening");
    return open;
}

MapData MultiplayerLoadoutStage::gridOf(const Ids& sections) const {
    MapData grid;
    MapPiece::stack(grid, "stages/loadout/TileDataStartArea");
    for (auto& piece : PIECES)
        if (holds(sections, piece.section)) MapPiece::stack(grid, piece.scene, piece.offset);
    return grid;
}

// Cells that players have dug stay open when sections open or close.
const std::set<Vec2i>& MultiplayerLoadoutStage::dugTileCoordinates() {
    for (Vec2i cell : plainGrid.getMineableTileCoords())
        if (MAP->getTileData().getResourcev(cell) == TILE_EMPTY) dug.insert(cell);
    return dug;
}
void MultiplayerLoadoutStage::setDug(std::vector<Vec2i> cells) {
    dug.insert(cells.begin(), cells.end());
    if (std::ranges::any_of(cells, [this](Vec2i cell) { return MAP->getTileData().getResourcev(cell) >= 0; }))
        updateBlockVisibility(true);
}

void MultiplayerLoadoutStage::updateBlockVisibility(bool forceRebuild) {
    Ids open = sections();
    panels->showSections(open, GameWorld->getFiguredOutMovementInLoadout());
    if (open == lastStackedTileData && !forceRebuild) return;
    dugTileCoordinates();
    lastStackedTileData = open;
    plainGrid = gridOf(open);
    MapData grid = plainGrid;
    for (Vec2i cell : dug)
        if (int code = grid.getResourcev(cell); code >= 0 && code <= TILE_DIRT_START)
            grid.clearResource(cell);

    bool isKnown = GameWorld->getFiguredOutMovementInLoadout();
    clearDrops();
    layOut(std::move(grid), isKnown ? HALL_CELL : MAP->getTileCoord(spawnPlace()));
    openShaft();
    ensurePlayerInBounds();
    if (isKnown) return;
    MAP->addTileRevealedListener(this, BELOW_POCKET);
    panels->showMoveReminder();
}

// Removes all drops, except those that players carry.
void MultiplayerLoadoutStage::clearDrops() {
    if (!Network->isServer()) return;
    for (auto& [uid, drop] : Level->drops->getAllDrops())
        if (drop && !drop->isCarried()) Level->drops->networkFreeDrop(uid);
}

// Lets Tarrows pass through the edge tiles beside the top of the shaft, which would narrow it.
void MultiplayerLoadoutStage::openShaft() {
    if (!MAP->isTileEmpty(SHAFT_TOP)) return;
    for (int x : {-2, -1, 1, 2})
        if (Tile* tile = MAP->getTile({x, SHAFT_TOP.y})) tile->setColliderDisabled(true);
}

void MultiplayerLoadoutStage::tileRevealed(Vec2i) {
    if (std::exchange(GameWorld->figuredOutMovementInLoadout, true)) return;
    later([this] { showLoadout(); }); // after the mine has finished revealing this tile
}

Vec2 MultiplayerLoadoutStage::spawnPlace() const {
    bool isKnown = GameWorld->getFiguredOutMovementInLoadout();
    return child<Node2D>(isKnown ? "TarrowSpawnPosition" : "TarrowSpawnPositionInitial")->position();
}

// Moves players who are inside rock now, or above it without a way down, toward the middle of the hall. Each
// machine moves its own players.
void MultiplayerLoadoutStage::ensurePlayerInBounds() {
    constexpr int CEILING_Y = 3;
    Vec2i home = MAP->getTileCoord(spawnPlace());
    bool isVersus = teamsIn(Level->loadout->modeId) > 1; // then nothing leads down from above the ceiling
    auto isFree = [&](Vec2i cell) { return MAP->isTileEmpty(cell) && !(isVersus && cell.y <= CEILING_Y); };
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        Vec2i cell = MAP->getTileCoord(tarrow->position()), from = cell;
        if (cell.y < SHAFT_TOP.y && MAP->isTileEmpty(SHAFT_TOP)) continue;
        while (cell != home && !isFree(cell)) {
            Vec2i way = home - cell;
            cell += std::abs(way.x) > std::abs(way.y) ? Vec2i(way.x < 0 ? -1 : 1, 0)
                                                      : Vec2i(0, way.y < 0 ? -1 : 1);
        }
        if (cell != from) tarrow->teleport(MAP->getTilePos(cell));
    }
}

// ---- the Kolv ----

void MultiplayerLoadoutStage::showKolv() {
    Kolv* kolv = Level->getKolv(TEAM);
    auto& chosen = *Level->loadout->kolvs[0];
    bool isVersus = teamsIn(Level->loadout->modeId) > 1;
    auto forget = [](const std::string& id) { dropOne(GameWorld->boughtUpgrades, TEAM + "." + id); };
    if (kolv && (isVersus || kolv->techId != chosen.kolvId)) {
        emptySeats();
        forget(kolv->techId);
        GameWorld->availableTechSlots.clear();
        kolv->unlisten();
        kolv->freeNow();
        kolv = nullptr;
        mountedGadget.clear();
    }
    if (isVersus) return;
    if (!kolv) GameWorld->addUpgrade(chosen.kolvId, TEAM);
    kolv = Level->getKolv(TEAM);
    if (Pets* pets = Pets::of(TEAM); pets && Network->isServer()) pets->only(chosen.petId);
    if (!kolv || mountedGadget == chosen.primaryGadgetId) return;
    kolv->removePrimaryGadget();
    forget(std::exchange(mountedGadget, chosen.primaryGadgetId));
    if (Data->gadgets.find(mountedGadget)) GameWorld->addUpgrade(mountedGadget, TEAM);
}

// Puts the Kolv in front of the rock and behind the Tarrows.
void MultiplayerLoadoutStage::addKolv(Kolv* kolv, const std::string& teamId) {
    constexpr int64_t UNLIMITED_HEALS = 99'999'999'999;
    Level->kolvsByTeamId[teamId] = kolv;
    kolv->teamId = teamId;
    kolv->remainingHeals = UNLIMITED_HEALS;
    if (auto world = Worldd::of(teamId)) kolv->setPosition(world->getKolvPosition());
    MAP->parent()->addAfter(MAP, kolv);
    kolv->init();
    for (Tarrow* tarrow : Tarrows->local.getAll()) // the new Kolv may have walls where Tarrows are
        if (tarrow->getIsInsideKolv()) tarrow->teleport(kolv->getTarrowPosition());
    if (Network->isServer()) Data->apply(teamId, ".kolv.health", Data->of(teamId, ".kolv.maxhealth"));
}

// Each machine empties the seats itself: a call from the host would arrive after the Kolv with these seats
// was removed.
void MultiplayerLoadoutStage::emptySeats() {
    for (auto& input : std::vector(inputs))
        if (auto battle = as<BattleInputProcessor>(input)) battle->desintegrate();
    for (Tarrow* tarrow : Tarrows->getAll())
        if (tarrow->isInsideStation) tarrow->exitStation();
}

void MultiplayerLoadoutStage::startStationInput(Tarrow* tarrow, KolvStation* station) {
    startBattleInput(tarrow, station, true);
}
