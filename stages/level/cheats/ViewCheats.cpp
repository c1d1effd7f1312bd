// Cheats for Tarrows, cameras, worlds, the seed, saves and the window.
#include "content/kolv/Kolv.h"
#include "content/monster/Monster.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/ManualCameraInputProcessor.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "content/view/WorldViewport.h"
#include "content/weather/WeatherSystem.h"
#include "content/worlds/Worldd.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/io/Json.h"
#include "engine/math/Hash.h"
#include "engine/render/Window.h"
#include "engine/scene/Scene.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "stages/level/LevelStage.h"
#include "stages/level/cheats/Cheats.h"
#include "stages/level/cheats/ShapesView.h"
#include "systems/achievements/Achievements.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/recorder/Recorder.h"
#include "systems/style/Style.h"
#include <charconv>

namespace {
// Properties that make each Tarrow dig very fast.
const std::pair<std::string_view, Value> DIGGING[] = {{".tarrow1.drillstrength", 1000},
                                                      {".tarrow1.maxspeed", 100},
                                                      {".tarrow1.speedlosspercarry", 0.01},
                                                      {".tarrow1.tileknockback", 2},
                                                      {".tarrow1.slowdownrecovery", 10},
                                                      {".tarrow2.maxspeed", 200},
                                                      {".tarrow2.acceleration", 80},
                                                      {".tarrow2.totalspheres", 4},
                                                      {".tarrow2.spherereload", 4},
                                                      {".tarrow2.spherebasedamage", 10},
                                                      {".tarrow2.directminingdamage", 100},
                                                      {".tarrow2.spherebaselifetime", 10},
                                                      {".tarrow2.spherefractiondamage", 0.5},
                                                      {".tarrow3.carrylimit", 10},
                                                      {".tarrow3.maxjumps", 4},
                                                      {".tarrow3.slidecontrol", 1},
                                                      {".tarrow3.aircontrol", 1},
                                                      {".tarrow3.jumpamplification", 0.5},
                                                      {".tarrow3.kunaidamage", 1000},
                                                      {".tarrow3.kunaiweaknessagainsthardrock", 0},
                                                      {".tarrow3.kunaicooldown", 0.2},
                                                      {".tarrow3.hasshuriken", true},
                                                      {".tarrow3.shurikenstrength", 5},
                                                      {".tarrow3.shurikencooldown", 0.2},
                                                      {".tarrow4.movespeed", 265},
                                                      {".tarrow4.punchstrength", 1000},
                                                      {".tarrow4.maxspeedupatpunches", 60},
                                                      {".tarrow4.maxpunchdelay", 0.42},
                                                      {".tarrow4.minpunchdelay", 0.1},
                                                      {".tarrow4.catgoblincount", 10},
                                                      {".tarrow4.autospawnminers", true},
                                                      {".tarrow4.holesquad", 8},
                                                      {".tarrow4.squadcount", 2},
                                                      {".tarrow4.holesquadduration", 30}};

std::string sceneOfWorld(int number) { return Data->worldScene("world" + std::to_string(number)); }
Ids palettesOfWorld() {
    // The property may be missing, a list or a single name. These give no palettes, the whole
    // list, or a list of one, so callers only deal with lists.
    auto listed = Data->gameProperties.find("palettes.", Level->loadout->worldId);
    return !listed ? Ids() : listed->isList() ? listed->as<Ids>() : Ids{listed->text()};
}
// Runs `call` for each button that has `name` and a number: "ButtonWorld1", "ButtonWorld2" ...
void eachNumbered(Node* container, std::string_view name, auto call) {
    // Other children are skipped. What follows `name` has to begin with a number, as std::stoi
    // throws otherwise; "ButtonWorld12" gives 12.
    for (auto& child : container->children())
        if (auto button = as<Button>(child.get()); button && button->name().starts_with(name))
            call(*button, std::stoi(button->name().substr(name.size())));
}
} // namespace

void Cheats::connectViews() {
    onToggle("ButtonTempDigging", [this](bool on) { setDigging(on); });
    struct Zoom {
        const char* button;
        double goal, inMine;
    };
    // The zoom comes from the numbers here and not from the button's name: "ButtonCam4x" sets 2,
    // and "ButtonCam6x" sets 1 with 1.5 in the mine. The last entry is 1920 / 720, about 2.67.
    for (auto [button, goal, inMine] :
         std::initializer_list<Zoom>{{"ButtonCam1x", 6, 6},
                                     {"ButtonCam5px", 5, 5},
                                     {"ButtonCam4px", 4, 4},
                                     {"ButtonCam3x", 3.05, 3.05},
                                     {"ButtonCam4x", 2, 2},
                                     {"ButtonCam6x", 1, 1.5},
                                     {"ButtonCam266x", 1920.0 / 720, 1920.0 / 720}})
        press(button, [=, this] { setZoom(goal, inMine); });
    onToggle("ButtonCameraController", [this](bool on) { steerCamera(on); });
    press("button_teleport_top", [] {
        for (Tarrow* tarrow : Tarrows->getAll()) tarrow->teleport({});
    });
    onToggle("ButtonVignette", [](bool on) {
        // Only Tarrows played on this machine are asked for a view, and one without a container is
        // skipped.
        for (Tarrow* tarrow : Tarrows->local.getAll())
            if (auto view = Level->viewports->getViewportContainer(tarrow)) {
                view->getVignette()->setFraming(on);
                view->getVignette()->setVisible(on);
            }
    });
    press("button_toggle_gui", [this] {
        disableGui ? LevelStage::hideGUI() : LevelStage::showGUI();
        disableGui = !disableGui;
    });
}

void Cheats::connectWorlds() {
    // The numbers come from the scene's button names, so a new palette or world button needs no
    // code here as long as it follows the naming.
    eachNumbered(descendant("PaletteContainer"), "ButtonPalette", [this](Button& button, int number) {
        button.pressed.connect(this, [=, this] { setPalette(number); });
    });
    eachNumbered(descendant("WorldContainer"), "ButtonWorld", [this](Button& button, int number) {
        // A world without a scene can't be chosen, so setWorld isn't reached with its number from
        // here.
        button.setDisabled(!sceneExists(sceneOfWorld(number)));
        button.pressed.connect(this, [=, this] { setWorld(number); });
    });
    updatePaletteButtons();

    // The buttons get consecutive numbers, starting with LIGHTNING: fog is one higher, rain two,
    // and the windstorm seven. Their order must match the order of the kinds in WeatherSystem, so
    // a button put in the middle would shift all that follow.
    int weather = WeatherSystem::LIGHTNING;
    for (auto button : {"LightningButton", "FogButton", "RainButton", "StormButton", "SnowButton",
                        "MeteorButton", "SporesButton", "WindstormButton"})
        press(button, [this, chosen = weather++] {
            // Looked up at each press, because setWorld replaces the worlds and a pointer kept
            // from the start would be out of date. Only the server changes the weather, and it
            // passes a fresh random number along.
            Worldd* world = Worldd::of(targetedTeamId);
            if (world && Network->isServer())
                world->weather()->updateWeather(chosen, Program::current->random.whole());
        });
}

void Cheats::connectSaves() {
    press("CopySeedIDButton", [] { input().setClipboard(std::to_string(Level->levelSeed)); });
    onToggle("LockSeedButton", [this](bool on) { lockSeed(on); });
    press("LoadSeedButton", [this] { loadSeed(); });
    press("Load0Button", [] { SaveGame->loadRollingMetaState(); });
    for (int number : {1, 2, 3}) { // save slots 11 to 13, which only developers have
        std::string button = std::to_string(number) + "Button";
        press("Save" + button, [=] { SaveGame->saveGame(SaveGame->getRunFolder(), 10 + number, true); });
        press("Load" + button, [=] { SaveGame->loadGame(SaveGame->getRunFolder(), 10 + number); });
    }
    press("DeleteLocalSave", [] {
        // Deletion comes first, so that the load after it doesn't bring back the state that is to
        // go.
        SaveGame->deleteAllMetaState();
        SaveGame->loadRollingMetaState();
    });
    press("StopRecordingButton", [] { Recorder->finishRecording(); });
    press("ResetAchievementsButton", [] {
        Achievements->clearCache();
        Platform->resetAllStatsAndAchievements();
    });
}

void Cheats::connectWindow() {
    // The scale is set, not multiplied, so pressing "Speed2" twice still gives 2. "Speed1" also
    // ends the fast time that clearAllTiles leaves behind.
    for (auto [button, speed] : {std::pair("SpeedQuarter", 0.25),
                                 {"SpeedHalf", 0.5},
                                 {"Speed1", 1.0},
                                 {"Speed2", 2.0},
                                 {"Speed4", 4.0},
                                 {"Speed8", 8.0}})
        press(button, [speed = speed] { Program::current->timeScale = speed; });
    // Each number is part of the button's name and also the value for the frame cap: "Fps15" sets
    // 15, "Fps0" sets 0.
    for (int fps : {15, 30, 60, 120, 0})
        press("Fps" + std::to_string(fps), [=] { Program::current->room<Window>().setFrameCap(fps); });
    press("OrphanButton", [] {
        // Lists nodes that exist but aren't in the tree, with class and name, which helps to find
        // nodes that were taken out or never added.
        for (Node* node : tree().outside())
            Logger->info(std::string(node->classInfo().name) + " " + node->name());
    });
    press("collision_shapes", [] {
        // The view is looked for below the original viewport, so a second press removes what the
        // first one added.
        if (auto shown = Level->viewports->originalViewport->child<ShapesView>()) return shown->free();
        auto shapes = make<ShapesView>();
        // The high draw order places the outlines over things with a lower one; otherwise the
        // world could cover them.
        shapes->setDrawOrder(100);
        Level->viewports->addElement(shapes);
    });
    press("options_update_window", [] {
        Logger->info("Options Update Window Mode");
        Options->updateWindowMode();
    });
    for (auto [button, borderless] :
         {std::pair("options_borderless_true", true), {"options_borderless_false", false}})
        press(button,
              [borderless = borderless] { Program::current->room<Window>().setBorderless(borderless); });
    using Mode = Window::Mode;
    for (auto [button, mode] : {std::pair("options_windowed", Mode::Windowed),
                                {"options_maximized", Mode::Maximised},
                                {"options_fullscreen", Mode::FullScreen},
                                {"options_fullscreen_exclusive", Mode::ExclusiveFullScreen}})
        press(button, [mode = mode] { Program::current->room<Window>().setMode(mode); });
}

// ---- Tarrows ----

// Only changes properties that the Tarrow has, as new ones couldn't be removed again.
void Cheats::setDigging(bool boosted) {
    // Must be read before the loop, which fills oldVals itself; a check inside would save just the
    // first property. If the boost is applied again while it is on, this is false, so the saved
    // values aren't replaced by boosted ones.
    bool isNew = oldVals.empty();
    for (Tarrow* tarrow : boosted ? Tarrows->getAll() : std::vector<Tarrow*>()) {
        for (auto& [key, value] : DIGGING) {
            // Takes only keys of the Tarrow's own kind: with the techId "tarrow1",
            // ".tarrow1.maxspeed" fits and ".tarrow2.maxspeed" doesn't. The dot at the end keeps
            // "tarrow1" from also matching a name like "tarrow10".
            if (!key.starts_with("." + tarrow->techId + ".") || !Data->has(tarrow->playerId, key)) continue;
            // Saved under the full key, the player's id followed by the property. So two players
            // with the same kind of Tarrow keep separate values, and the key alone is enough to
            // restore them.
            if (isNew) oldVals.set(tarrow->playerId + std::string(key), Data->of(tarrow->playerId, key));
            Data->apply(tarrow->playerId, key, value);
        }
    }
    if (boosted) return;
    // The exchange empties oldVals while its former content is being restored. Turning the boost
    // off twice therefore does nothing more, and the next boost saves current values again.
    for (auto& [key, value] : std::exchange(oldVals, {})) Data->apply(key.text(), value);
}

// Applies to the Tarrows of every team. The zoom outside goes straight to the Tarrow, the one for
// the mine into its player's properties.
void Cheats::setZoom(double goal, double inMine) {
    for (Tarrow* tarrow : Tarrows->getAll()) {
        tarrow->goalCameraZoom = goal;
        Data->apply(tarrow->playerId, ".tarrow.zoominmine", inMine);
    }
}

// Switches to a camera moved by hand, or back to the Tarrow's.
void Cheats::steerCamera(bool byHand) {
    if (!byHand) {
        // The keys go before the camera, as they hold a pointer to it. Both members are weak, so
        // if either is already gone, for example with its parent, it is simply skipped.
        if (manualKeys) manualKeys->desintegrate();
        if (manualCamera) manualCamera->free();
        Tarrow* first = Tarrows->first();
        // Control goes back to the camera of the first Tarrow's player. Without a Tarrow or a
        // camera for it, no other camera is made current.
        auto camera = first ? Level->viewports->getPlayerCam(first->playerId) : nullptr;
        if (camera) camera->makeCurrent();
        return;
    }
    CameraBase* present = InputSystem->getCamera();
    if (!present) return;
    auto camera = make<ManualCamera>();
    // Starts with the rest position of the camera in use and sits beside it under the same parent.
    // The old camera isn't freed, so there is something to return to.
    camera->cameraRestPositionInKolv = present->cameraRestPositionInKolv;
    present->parent()->add(camera);
    camera->init();
    camera->makeCurrent();
    // Kept only to remove the camera later. The weak reference doesn't own it, the tree does.
    manualCamera = camera;
    auto keys = make<ManualCameraInputProcessor>();
    // The camera is set before the keys are integrated, so they have something to move from the
    // first input on.
    keys->cam = camera;
    manualKeys = keys;
    keys->integrate(Level->stage);
}

// ---- worlds, of which each team has its own ----

void Cheats::setWorld(int number) {
    // `old` refers to the entry in the map itself, so assigning the new world to it at the end
    // updates the level. The map keeps its size during the loop.
    for (auto& [team, old] : Level->worldsByTeamId) {
        auto world = makeScene<Worldd>(sceneOfWorld(number));
        // If the scene can't be made or the team has no world, its entry and its present world
        // stay as they were.
        if (!world || !old) continue;
        world->showsGags = false;
        world->teamId = team;
        // Position, parent, index and name are read while the old world still exists. It is then
        // freed at once and not later, so that its name and its place among the siblings are
        // vacant when the new world takes them over.
        world->setPosition(old->position());
        Node* place = old->parent();
        size_t index = old->index();
        std::string name = old->name();
        old->freeNow();
        world->setName(name);
        place->insert(index, world);
        old = world;
        // Only monsters of this team are moved over. Without this step they would go on referring
        // to the world that was just freed.
        tree().each<Monster>("monster", [&](Monster& monster) { // monsters find their paths in the new world
            if (monster.teamId == team) monster.world = world;
        });
    }
    // Has to come before the next two calls, as both get their palettes through palettesOfWorld,
    // which reads this id. The new world then starts with its first palette, if it has one.
    Level->loadout->worldId = "world" + std::to_string(number);
    updatePaletteButtons();
    setPalette(1);
}
void Cheats::setPalette(int number) {
    auto palettes = palettesOfWorld();
    // Palettes are numbered from 1 on the buttons but from 0 in the list. With three palettes, 3
    // picks index 2, while 0 and 4 are ignored and the present palette stays.
    if (number >= 1 && number <= int(palettes.size())) Style->setPalette(palettes[size_t(number) - 1]);
}
// Has to run after each change of world, since the number of palettes depends on it. With two
// palettes, "ButtonPalette3" and higher are disabled.
void Cheats::updatePaletteButtons() {
    int count = int(palettesOfWorld().size());
    eachNumbered(descendant("PaletteContainer"), "ButtonPalette",
                 [=](Button& button, int number) { button.setDisabled(number > count); });
}

// ---- the seed ----

void Cheats::lockSeed(bool locked) {
    // A reference, so the change reaches GameWorld itself and not a copy.
    Dict& state = GameWorld->devState;
    if (locked)
        state.set("lockedSeed", Level->levelSeed);
    else
        state.erase("lockedSeed");
    // The label names what the next press will do, not the present state.
    write("LockSeedButton", locked ? "Unlock Seed" : "Lock Seed");
    // Writes the whole developer state, not just the seed, so its other entries are kept in the
    // file. If writing fails, the change still holds in memory for this session, and the fault is
    // logged.
    if (auto fault =
            Program::current->settings.files.player.writeText(SaveGameService::DEV_STATE_FILE, toJson(state)))
        Logger->error("Failed to save dev state file with error code " + fault.message(),
                      "GameWorld.devState");
}

// Restarts the run with the seed that was typed. The world is chosen anew, whatever the seed.
void Cheats::loadSeed() {
    std::string text = descendant<TextField>("SeedLineEdit")->text();
    int64_t seed = 0;
    // The text counts as a number only if all of it was read. "-5" gives -5, while "12ab", an
    // empty text, a leading space or plus sign, and a number too large for 64 bits are hashed
    // instead.
    auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), seed);
    bool isNumber = fault == std::errc() && end == text.data() + text.size();
    // Words can serve as seeds too. Their hash is cut to 32 bits without a sign, so such a seed
    // lies between 0 and 4,294,967,295.
    Level->setSeed(isNumber ? seed : int64_t(uint32_t(hashOf(text))));
    // The next run takes over the present loadout, in which only the world and the palette are
    // cleared. The data is shared, as the stage that starts needs it after this method has
    // returned.
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Level->loadout->asLoadoutWithTemplates();
    start->loadout->worldId = start->loadout->palette = "";
    StageManager->startStage("stages/landing/landing", start);
}
