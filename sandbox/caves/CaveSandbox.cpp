/*
 * Builds a drawn mine with a Tarrow, a camera and a HUD, and puts the caves into its layers. build
 * registers this stage, its map and its drops in Level, where other code finds them, and beforeEnd
 * clears them again. The remaining methods answer the requests of a played stage: to add Tarrows
 * and Kolvs, open popups and pause.
 */
#include "sandbox/caves/CaveSandbox.h"
#include "content/caves/Cave.h"
#include "content/hud/Hud.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "stages/level/cheats/Cheats.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(CaveSandbox, c) {}

namespace {
const std::string TEAM = "team1", PLAYER = "player1";
// 160 rows of 29 columns, without the rim.
constexpr int LAYERS = 20, ROWS_PER_LAYER = 8, COLUMNS_BESIDE_SHAFT = 14;
constexpr const char* CAVES[] = {"content/caves/drillicave/VovidededCave",
                                 "content/caves/teleportcave/TeleportCave",
                                 "content/caves/mushroomcave/MushroomCave",
                                 "content/caves/bombcave/BombCave",
                                 "content/caves/helmetextensioncave/HelmetCave",
                                 "content/caves/seedcave/SeedCave",
                                 "content/caves/dronecave/DroneCave",
                                 "content/caves/scannercave/ScannerCave",
                                 "content/caves/cobaltcave/CobaltCave",
                                 "content/caves/halloweencave/HalloweenSkeletonCave",
                                 "content/map/chamber/nest/NestCave"};
} // namespace

// Draws soft ground inside an indestructible rim one tile wide: x runs from -15 to 15 and y from
// -1 to 160.
MapData CaveSandbox::drawnMine() {
    MapData grid;
    for (int y = -1; y <= LAYERS * ROWS_PER_LAYER; ++y)
        for (int x = -COLUMNS_BESIDE_SHAFT - 1; x <= COLUMNS_BESIDE_SHAFT + 1; ++x) {
            bool isRim = y < 0 || y == LAYERS * ROWS_PER_LAYER || std::abs(x) > COLUMNS_BESIDE_SHAFT;
            // Ore lies in the last row of each layer, at columns 4, 9 and 14 on both sides. In row
            // 7, column 4 gets resource 11 % 3 = 2 and column -4 gets 3 % 3 = 0.
            bool isOre = y % ROWS_PER_LAYER == ROWS_PER_LAYER - 1 && std::abs(x) % 5 == 4;
            // The clamp serves the lower rim: row 160 would be layer 20, but the last one is 19.
            grid.setBiomev({x, y}, clamp(y / ROWS_PER_LAYER, 0, LAYERS - 1));
            grid.setHardnessv({x, y}, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
            grid.setResourcev({x, y}, isRim ? TILE_BORDER : isOre ? std::abs(x + y) % 3 : TILE_DIRT_START);
        }
    // Has to follow the loop, which makes this cell part of the rim.
    grid.clearResource({0, -1}); // the entrance of the mine
    return grid;
}

// The order matters: the map needs its biomes and tiles before init, addTarrow needs the map for
// its start, and the camera and the HUD need the Tarrow.
void CaveSandbox::build(const StageData&) {
    Style->setPalette("palette_1_1");
    Level->loadout = Loadout::default_();
    Level->stage = this;
    GameWorld->prepareCleanData();
    map = add(makeScene<Map>("content/map/Map"));
    Level->map = map;
    Level->drops = as<Drops>(map->dropSystem);
    // One biome for each layer, as placeCaves looks them up by layer. The list starts again when
    // it is used up.
    for (int layer = 0; layer < LAYERS; ++layer)
        map->biomes.emplace_back(Map::BIOME_LIST[size_t(layer) % Map::BIOME_LIST.size()].name);
    map->setTileData(drawnMine());
    map->init();

    auto monsters = makeScene<Monsters>("content/monster/waves/MonsterManager");
    monsters->teamId = TEAM;
    monsters->disabled = true;
    Level->monstersByTeamId[TEAM] = add(monsters);
    GameWorld->addUpgrade("kolv1", TEAM);
    auto tarrow = as<Tarrow>(GameWorld->addUpgrade("tarrow1", PLAYER)["tarrow"]);
    Data->apply(PLAYER, ".tarrow1.maxspeed", 100);
    Options->loadOptions();
    Level->initialized = true;
    GameWorld->isHalloween = true; // so that the Halloween cave fits on any date

    // Ground without ore keeps its mark TILE_DIRT_START while the caves are placed. Only then is
    // it cleared from the cells that still have it.
    placeCaves();
    for (Vec2i cell : map->getTileData().getResourceCellsById(TILE_DIRT_START))
        map->getTileData().clearResource(cell);
    auto camera = add(makeScene<CameraBase>("content/view/TarrowCamera"));
    camera->watch(tarrow);
    descendant<Hud>("Hud")->init(tarrow);
    GameWorld->levelInitialized();
    map->revealInitialState();
    Style->init(this);
    TarrowInputProcessor::makeFor(tarrow)->integrate(this);
}

// Places the caves from the top down: each layer takes the first one that fits.
void CaveSandbox::placeCaves() {
    // Makes one of each cave. A placed cave leaves the list, so none comes twice, and when several
    // fit, the order of CAVES decides.
    Log& log = Program::current->log;
    std::vector<Cave*> left;
    for (auto scene : CAVES) left.push_back(makeScene<Cave>(scene));
    for (int layer = 0; layer < LAYERS; ++layer) {
        log.info(formatted("layer %d", layer));
        // The search stops at the first cave that fits, so the log names only those tried until
        // then.
        auto fitting = std::ranges::find_if(left, [&](Cave* cave) {
            bool fits = cave->fits(layer, LAYERS, map->biomes[size_t(layer)]);
            log.info(cave->name() + (fits ? " fits" : " doesn't fit"));
            return fits;
        });
        // The layer stays without a cave, and the rest is tried again on the next one.
        if (fitting == left.end()) continue;
        map->addCave(Program::current->random, *fitting, layer, 0);
        left.erase(fitting);
    }
    // These were never added to the map, so nothing else would free them.
    for (Cave* cave : left) cave->free();
}

// Name, ids, team and place are set before the Tarrow enters the scene and init runs. It starts at
// the tile right below the entrance.
void CaveSandbox::addTarrow(Tarrow* tarrow) {
    tarrow->setName(PLAYER);
    tarrow->playerId = PLAYER;
    tarrow->peerId = Network->peerId();
    tarrow->setTeam(TEAM);
    tarrow->setPosition(map->getTilePos({0, 0}));
    add(tarrow);
    Tarrows->registerTarrow(tarrow);
    tarrow->init();
}
// Level knows the Kolv by its team before it enters the scene.
void CaveSandbox::addKolv(Kolv* kolv, const std::string& teamId) {
    Level->kolvsByTeamId[teamId] = kolv;
    kolv->teamId = teamId;
    add(kolv);
    kolv->init();
}

// ---- popups and pauses ----

void CaveSandbox::openOver(Node* popup, const Tarrow*) { openOverAll(popup); }
// Popups for one Tarrow come here too, as all share one interface.
void CaveSandbox::openOverAll(Node* popup) { child("Interface")->add(popup); }
// Shows the mouse for the time of the pause and remembers whether the player asked for it. unpause
// takes both back, whoever calls it.
void CaveSandbox::pause(bool byPlayer) {
    GameWorld->setShowMouse(true);
    GameWorld->pause();
    pausedByPlayer = byPlayer;
}
void CaveSandbox::unpause(bool) {
    GameWorld->setShowMouse(false);
    GameWorld->unpause();
    pausedByPlayer = false;
}
void CaveSandbox::toggleCheats() {
    auto panel = child<Cheats>("Interface/Cheats");
    // Made at the first call and then kept, so init runs once and later calls only toggle it.
    if (!panel) {
        panel = makeScene<Cheats>("stages/level/cheats/Cheats");
        openOverAll(panel);
        panel->init();
    }
    panel->toggle();
}

// Level, Tarrows and Data are shared and would otherwise keep pointers to nodes of this stage
// after its end.
void CaveSandbox::beforeEnd() {
    Super::beforeEnd();
    Data->clearListeners();
    Level->clear();
    Tarrows->clear();
}
