/*
 * Carries the switches of the main scene into the services, starts those services in a fixed order
 * and picks the first stage; after that it answers a few keys each frame. The order in onReady
 * matters: developer state, switches and save phrase are handed over first, because the init calls
 * and the choice of the stage read them. The stage comes last, since it depends on what
 * GameWorld->init() found out about the player's files. A session from the command line goes
 * before a developer's run, and that goes before the normal intro.
 */
#include "game/Game.h"
#include "engine/core/TextForm.h"
#include "engine/input/Input.h"
#include "engine/io/Json.h"
#include "engine/io/System.h"
#include "engine/net/Net.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/SaveGame.h"
#include "game/Version.h"
#include "game/stage/StageManager.h"
#include "systems/Const.h"
#include "systems/UtilsOS.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/logger/Logger.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/telemetry/Backend.h"
#include "systems/telemetry/CrashReports.h"

REGISTER(Game, c) {
    c.choice("build", &Game::build, {"FULL", "DEMO", "PLAYTEST", "EXHIBITION"})
        .field("devMode", &Game::devMode)
        .field("resetBetweenRuns", &Game::resetBetweenRuns)
        .field("qaOptions", &Game::qaOptions)
        .field("unlockAllButton", &Game::unlockAllButton)
        .field("useSteamPlatformInEditor", &Game::useSteamPlatformInEditor)
        .field("useRandomPort", &Game::useRandomPort)
        .field("fixedWorld", &Game::fixedWorld)
        .field("fixedMap", &Game::fixedMap)
        .field("fixedIpJoin", &Game::fixedIpJoin)
        .field("fixedLocale", &Game::fixedLocale)
        .field("savePhrase", &Game::savePhrase);
}

namespace {
// True after `./play --developer`.
bool isDevelopmentRun() { return Program::current->hasArgument("--developer"); }
const Files& files() { return Program::current->settings.files; }
} // namespace

// ---- the start, step by step ----

void Game::onReady() {
    constexpr std::string_view WARM_UP_SCENE = "content/gadgets/ressourcepacker/ResourcePackerEffect";
    // Compiles the scene's shaders now: in a run, players would notice the pause.
    if (sceneExists(WARM_UP_SCENE)) add(makeScene(WARM_UP_SCENE));

    // The switch in the scene counts only together with --developer, so a build that was left with
    // devMode on still starts normally. The entry "dev-mode" in the player's folder turns it on
    // regardless of both.
    devMode = (devMode && isDevelopmentRun()) || files().player.exists("dev-mode");
    readDeveloperState();
    Options->fixedLocale = fixedLocale;
    GameWorld->devMode = devMode;
    if (devMode) CrashReports->rememberLog();
    GameWorld->fixedIpJoin = fixedIpJoin;
    GameWorld->resetBetweenRuns = resetBetweenRuns;
    GameWorld->buildType = build;
    GameWorld->qaOptions = qaOptions;
    GameWorld->unlockAllButton = unlockAllButton;
    GameWorld->useRandomPort = useRandomPort;
    // GameWorld->init() below loads progress through SaveGame, so the phrase must be set before
    // it.
    SaveGame->phrase = savePhrase;
    // Must come before printMachine(), which logs the version that is put together here.
    describeVersion();
    printMachine();

    Platform->init(useSteamPlatformInEditor);
    GameWorld->init();
    GameWorld->handleVersionChange();
    Options->init();
    Backend->init();
    countScreenshots();
    startFirstStage();
}

void Game::readDeveloperState() {
    // A missing file, or JSON that is not a dictionary, leaves devState empty, so later lookups
    // simply find nothing.
    auto text = files().player.readText(SaveGameService::DEV_STATE_FILE);
    Value state = text ? fromJson(*text) : Value();
    GameWorld->devState = state.isDict() ? state.dict() : Dict();
}

void Game::describeVersion() const {
    // Indexed by `build`, so the order must follow the values of Const::BUILD_TYPE. A further
    // build type needs its own entry here, or the access runs past the end.
    constexpr std::string_view SUFFIXES[] = {"", "d", "p", "e"};
    GameWorld->version = "v" + std::string(Version::VERSION) + std::string(SUFFIXES[build]);
    GameWorld->versionSha = Version::SHA;
}

void Game::printMachine() const {
    SystemInfo machine = systemInfo();
    Log& log = Program::current->log;
    log.info("");
    log.info("Kolv Tarrow Version " + GameWorld->version);
    log.info(machine.name + " " + machine.version);
    log.info(machine.processor + " (" + std::to_string(machine.cores) +
             ") Memory: " + std::to_string(machine.memory));
    log.info(Program::current->room<Window>().card());
    log.info("");
}

void Game::countScreenshots() {
    screenshots = Folder(files().working.root() + "/../screenshots");
    // A first guess at a free number: with 5 entries in the folder the next name is "s_5.png".
    // takeScreenshot() moves on if that name is taken.
    screenshotIndex = int(screenshots.list().size());
}

// For trials on one machine: `./play --server` and `./play --client` meet in the hall.
bool Game::startSession() {
    // True tells startFirstStage() to open nothing more.
    if (UtilsOS::hasStartupArgument("--server")) {
        if (Network->createEnetHost()) StageManager->startStage("stages/loadout/multiplayerloadout");
        return true;
    }
    if (!UtilsOS::hasStartupArgument("--client")) return false;
    // No stage is started here for a client.
    Network->createEnetClient("127.0.0.1");
    return true;
}

void Game::startFirstStage() {
    if (startSession()) return;
    if (GameWorld->devMode) return startDeveloperLevel();
    if (build == Const::EXHIBITION) return StageManager->startStage("stages/loadout/multiplayerloadout");
    StageManager->startStage("stages/intro/intro");
    // Waits behind the intro. The page about damaged files takes the place of the title if
    // GameWorld->init() found all progress files damaged.
    StageManager->queueStage(GameWorld->notifyAllMetaFileDamaged ? "stages/saveerror/SaveError"
                                                                 : "stages/title/title");
}

// Skips all menus and starts a run of two teams with different Kolvs. A mine from a file (`fixedMap`) has
// only one entrance, so its run has only one team.
void Game::startDeveloperLevel() {
    Logger->info("RUNNING IN DEV MODE");
    // A `lockedSeed` of 42 gives each developer run the same seed, while -1 draws a random one,
    // see LevelService::setSeed. Without an entry the present seed stays.
    if (auto seed = GameWorld->devState.find("lockedSeed"); seed && !seed->isNone())
        Level->setSeed(seed->whole());
    auto start = std::make_shared<LevelStartData>();
    // A reference into `start`, so every change below reaches the landing stage with it.
    Loadout& loadout = *(start->loadout = Loadout::default_());
    loadout.modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-medium");
    loadout.kolvs = {std::make_shared<LoadoutKolv>("team1", "kolv1", "droneyard", "pet6")};
    if (fixedMap.empty()) {
        loadout.modeId = Const::MODE_VERSUS;
        loadout.modeConfig.set(Const::MODE_CONFIG_VERSUS_WINCONDITION,
                               Const::MODE_VERSUS_WINCONDITION_DEATHMATCH);
        loadout.addKolv(std::make_shared<LoadoutKolv>("team2", "kolv2", "shield", "pet1"));
    }
    // A fixedWorld of 2 gives "world2"; 0 keeps the world of the default loadout.
    if (fixedWorld) loadout.worldId = "world" + std::to_string(fixedWorld);
    loadout.loadTarrows();
    // Has to follow loadTarrows(), as it changes the Tarrows in the list. They all belong to the
    // host's peer.
    for (auto& tarrow : loadout.tarrows) tarrow->peerId = HOST, tarrow->tutorialsActive = false;
    start->tileDataPresetId = fixedMap;
    Lobby->simpleAdd(0);
    StageManager->startStage("stages/landing/landing", start);
}

// ---- while the game runs ----

void Game::frame(double) {
    Input& input = Program::current->room<Input>();
    if (input.justPressed("screenshot")) takeScreenshot();
    // Screenshots work in every build; the keys below are for testers.
    if (!GameWorld->qaOptions) return;
    if (input.justPressed("toggle_dev_mode")) {
        Audio->sound("alarm");
        GameWorld->devMode = !GameWorld->devMode;
        // Stays true when a second press turns devMode off again.
        GameWorld->devModeActivated = true;
    }
    if (input.justPressed("switch_resolution")) cycleWindowSize();
}

// Saves a screenshot under a new number; older ones are kept.
void Game::takeScreenshot() {
    // Builds the name anew at each call, so the loop below sees the raised number. If the index is
    // 5 and s_5.png and s_6.png exist, the picture becomes s_7.png and the index ends at 8.
    auto name = [this] { return "s_" + std::to_string(screenshotIndex) + ".png"; };
    // Before the first screenshot the folder may not exist yet.
    screenshots.makeFolder("");
    while (screenshots.exists(name())) ++screenshotIndex;
    screenshots.writeBytes(name(), View::main().image().toPng());
    ++screenshotIndex;
}

// The cycle is 1920x1080, 960x540, 480x270, 1920x1200 and back to 1920x1080. A window of any other
// size, for example one resized by hand, goes to 1920x1080 first.
void Game::cycleWindowSize() {
    Window& window = Program::current->room<Window>();
    Vec2i size = window.size(), next{1920, 1080};
    if (size == next)
        next = {960, 540};
    else if (size == Vec2i(960, 540))
        next = {480, 270};
    else {
        // Both large sizes pass through this branch, which adjusts the largest size before the
        // window itself is resized.
        if (size == Vec2i(480, 270)) next = {1920, 1200};
        window.setLargestSize(next);
    }
    window.setSize(next);
    Program::current->log.info("Set viewport size to " + toText(Value(next)));
}
