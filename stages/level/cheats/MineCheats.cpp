// Cheats for the mine and drops.
#include "content/critters/Critters.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/map/Map.h"
#include "content/map/MapDataView.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Toggle.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/cheats/Cheats.h"
#include "systems/audio/Audio.h"
#include "systems/data/Content.h"
#include "systems/network/Network.h"

namespace {
// All cells from `first` to `last`, without the last row and column.
std::vector<Vec2i> cellsIn(Vec2i first, Vec2i last) {
    // Goes row by row, and the last corner is exclusive: {-5, 0} to {5, 10} gives x from -5 to 4
    // and y from 0 to 9, so 100 cells. If `last` isn't beyond `first` in both directions, the list
    // is empty.
    std::vector<Vec2i> cells;
    for (int y = first.y; y < last.y; ++y)
        for (int x = first.x; x < last.x; ++x) cells.push_back({x, y});
    return cells;
}
} // namespace

void Cheats::connectMine() {
    press("RevealAllTilesButton", [] {
        auto cells = map()->getTileData().getUsedBiomeCells();
        // The cells are appended, so coordinates that were already waiting to be revealed stay in
        // the queue.
        auto& waiting = map()->tileCoordsToReveal;
        waiting.insert(waiting.end(), cells.begin(), cells.end());
        map()->floodRevealTiles();
    });
    // A single pass over 200 x 200 cells. Tiles that only come to light through this pass stay,
    // unlike with the next two buttons, which go through clearTiles and repeat.
    press("Clear1TilesButton", [] { map()->freeTiles(cellsIn({-100, 0}, {100, 200})); });
    // 10 x 10 cells around the middle, with 0.2 seconds between passes. The returned Task isn't
    // awaited here, so the press itself ends at once.
    press("Clear10TilesButton", [this] { clearTiles(cellsIn({-5, 0}, {5, 10}), 0.2); });
    press("Clear20TilesButton", [this] { clearTiles(cellsIn({-10, 0}, {10, 20}), 0.2); });
    press("ClearAllTilesButton", [this] { clearAllTiles(); });
    press("strip_mine_button", [this] { stripMine(); });
    const std::pair<const char*, int> REVEAL_DISTANCES[] = {
        {"ButtonViewRange1", 1}, {"ButtonViewRange2", 2}, {"button_reveal_distance_2", 2}};
    // Copies the number into the lambda, as the local table is gone by the time a button is
    // pressed. Two of the buttons set the same distance, 2.
    for (auto& [button, cells] : REVEAL_DISTANCES)
        press(button, [cells = cells] { Data->apply("map.revealdistance", cells); });
    press("SaveMapButton", [] { // saves into the game's own folder, which only developers can write to
        const std::string folder = "content/map/data",
                          path = folder + "/TileDataCurrent" + std::string(MapData::FILE_ENDING);
        auto& project = Program::current->settings.files.game;
        // A fault counts as true only if the step failed. So the map is written only after the
        // folder was made, and the first failure is the one that gets logged.
        auto fault = project.makeFolder(folder);
        if (!fault) fault = project.writeBytes(path, map()->getTileData().pack());
        if (!fault) return Audio->sound("gui_apply");
        Audio->sound("gui_err");
        Logger->warn("can't save the mine: " + fault.message(), "Cheats", path);
    });
    press("ShowTileData", [] {
        // Works as a switch: if the view is already there, the press removes it, otherwise it adds
        // one with the tiles as they are now.
        if (auto shown = map()->child<MapDataView>()) return shown->free();
        map()->add(make<MapDataView>())->showMap(map()->getTileData());
    });
    for (auto [button, kind] : {std::pair("SpawnEyesButton", "eyes"),
                                {"SpawnWormButton", "worm"},
                                {"SpawnRatButton", "rat"},
                                {"SpawnRoachButton", "roach"}})
        press(button, [kind = kind] {
            // Only the server brings critters. Each Tarrow gets one, whatever its team, so the
            // chosen team plays no part here.
            if (!Network->isServer()) return;
            for (Tarrow* tarrow : Tarrows->getAll()) map()->child<Critters>()->bring(kind, *tarrow);
        });
    press("VegetateButton", [] { map()->decorations()->runDecoration(); });
    // Each decoration draws its own random number whenever the slider moves. So the share sets
    // roughly how many stay visible, and which ones these are changes with every move.
    onSlide("VegetationSlider", [](double share) {
        tree().each<Node2D>("decoration",
                            [=](Node2D& each) { each.setVisible(Program::current->random.real() < share); });
    });

    // ---- drops ----
    const std::pair<const char*, std::string> ORES[] = {
        {"SpawnIronButton", "iron"}, {"SpawnWaterButton", "water"}, {"SpawnSandButton", "sand"}};
    // Gives no amount, so spawnResource gets -1 and takes the slider's amount at the time of the
    // press.
    for (auto& [button, type] : ORES) press(button, [=, this, type = type] { spawnResource(type); });
    const std::pair<const char*, std::string> FINDS[] = {{"SpawnGadget", "gadget"},
                                                         {"SpawnSupplement", "powercore"},
                                                         {"SpawnRelic", "relic"},
                                                         {"SpawnSeed", "seed"},
                                                         {"SpawnEgg", "egg"},
                                                         {"SpawnTreat", "treat"},
                                                         {"spawn_cave_bomb", "cavebomb"}};
    // Finds come one per Tarrow, whatever the slider says. A button is disabled if its type has no
    // drop scene, as there would be nothing to spawn.
    for (auto& [button, type] : FINDS) {
        press(button, [=, this, type = type] { spawnResource(type, 1); });
        descendant<Button>(button)->setDisabled(!sceneExists(content::find(content::DROP_SCENES, type)));
    }
    // The amount is cut to a whole number, so 7.9 becomes 7, and the three ore buttons show it.
    // Until the slider moves, spawnAmount keeps its first value, 5.
    onSlide("SpawnResourceSlider", [this](double amount) {
        spawnAmount = int(amount);
        std::string number = std::to_string(spawnAmount);
        write("SpawnIronButton", number + " iron"), write("SpawnWaterButton", number + " water"),
            write("SpawnSandButton", number + " sand");
    });
    for (auto button : {"ClearDrops", "remove_all_drops"}) press(button, [this] { removeDrops(); });
    press("SpawnDrone", [this] {
        // The dispatcher is looked up by the chosen team at each press, for example as
        // "team1-dronedispatcher". Without one there is nothing to send a drone from, so only the
        // log gets a message.
        if (auto dispatcher = tree().first<DroneDispatcher>(targetedTeamId + "-dronedispatcher"))
            return dispatcher->networkSpawnDrone();
        Logger->error(
            "Drones can only be spawned when a dispatcher is present in the level (DroneYard, DroneCave)");
    });
    // Turning it on adds an area to each Tarrow present at that moment; one that joins later gets
    // none. When it is turned off, the loop runs over an empty list and the areas are found again
    // through their group, so no pointers to them need to be kept.
    onToggle("ButterMode", [this](bool on) {
        write("ButterMode", on ? "butter mode" : "butter mode OFF");
        for (Tarrow* tarrow : on ? Tarrows->getAll() : std::vector<Tarrow*>())
            tarrow->add(makeScene("content/tarrow/Tarrow_Debug_AutoDestructionArea"));
        if (!on)
            for (Node* area : tree().group("debug_butter_mode_node")) area->free();
    });
}

// Destroys the tiles in the given cells. Repeats this until nothing is left, as tiles may reveal others.
Task Cheats::clearTiles(std::vector<Vec2i> cells, double pause) {
    // Ends with the first pass that frees nothing. The wait between passes spreads the work over
    // frames and gives newly revealed tiles time to appear. `cells` is taken by value, because the
    // coroutine goes on after the caller's list is gone.
    while (map()->freeTiles(cells) > 0)
        if (pause > 0)
            co_await seconds(pause);
        else
            co_await nextFrame();
}

// Unlike clearTiles, this runs a fixed number of passes, one per frame, even when nothing is left.
// At 60 frames per second, 400 passes take about 7 seconds.
Task Cheats::clearAllTiles() {
    constexpr int PASSES = 400;
    // 200 columns and 300 rows: 60,000 cells in each pass.
    auto cells = cellsIn({-100, 0}, {100, 300});
    for (int pass = 0; pass < PASSES; ++pass) {
        map()->freeTiles(cells);
        // Done in each pass rather than once at the end, so that drops from the freed tiles don't
        // pile up over hundreds of passes.
        removeDrops();
        co_await nextFrame();
    }
    // Goes through the toggle instead of calling setDigging, so that the button shows the boost
    // and can end it. The time scale of 4 and the wide zoom stay as well, until another control
    // changes them.
    descendant<Toggle>("ButtonTempDigging")->setOn(true);
    Program::current->timeScale = 4;
    setZoom(1, 1.5);
}

Task Cheats::stripMine() {
    // Digs a grid of tunnels one cell wide. Columns lie at x = -12, -9 ... 12, which makes 9, and
    // rows at y = 0, 3 ... 57, which makes 20. Between them, blocks of 2 x 2 cells stay.
    constexpr int CELLS_TO_SIDE = 12, CELLS_DOWN = 60, CELLS_BETWEEN_STRIPS = 3, ROUNDS = 3;
    std::vector<std::vector<Vec2i>> strips;
    for (int x = -CELLS_TO_SIDE; x <= CELLS_TO_SIDE; x += CELLS_BETWEEN_STRIPS)
        strips.push_back(cellsIn({x, 0}, {x + 1, CELLS_DOWN}));
    for (int y = 0; y < CELLS_DOWN; y += CELLS_BETWEEN_STRIPS)
        strips.push_back(cellsIn({-CELLS_TO_SIDE, y}, {CELLS_TO_SIDE, y + 1}));
    // Strips are cleared one after another, each until nothing in it is left. Further rounds catch
    // tiles in earlier strips that came to light only while later ones were dug.
    for (int round = 0; round < ROUNDS; ++round) {
        for (auto& strip : strips) co_await clearTiles(strip, 0);
        co_await nextFrame();
    }
}

void Cheats::spawnResource(const std::string& type, int amount) {
    // -1 stands for the slider's amount. With 0 or another negative number the loop below doesn't
    // run, so nothing spawns.
    if (amount == -1) amount = spawnAmount;
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(targetedTeamId))
        for (int i = 0; i < amount; ++i) {
            // The push has a fixed length of 40 and a random direction, so that drops from the
            // same spot scatter. With 2 Tarrows and an amount of 5, 10 drops appear.
            Vec2 impulse = Vec2(0, 40).rotated(Program::current->random.real(0, 2 * PI));
            Level->drops->networkSpawn(
                {.type = type, .position = tarrow->position(), .team = tarrow->teamId, .impulse = impulse});
        }
}
// Takes the drops of every team, not just the chosen one, and frees them by uid through the same
// network interface that spawned them.
void Cheats::removeDrops() {
    for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
}
