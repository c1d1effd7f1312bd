/*
 * Builds a playable level from its start data, reveals it with or without a landing, fits the
 * difficulty to the number of Tarrows, and undoes its changes to the physics at the end. `build`
 * checks the data and passes it to the coroutine `assemble`, whose steps rely on their order:
 * worlds and mine, then Kolvs and Tarrows, then views, caves and gadgets. The steps share their
 * results through `Level`, `GameWorld` and `MAP`. On a client, `assemble` pauses until the host's
 * Tarrows are there. Flags such as `tarrowsSpawned`, `tarrowInputStarted` and `isLevelBuilt` tell
 * callbacks how far the stage has come.
 */
#include "stages/level/LevelStage.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/waves/Monsters.h"
#include "content/pets/Pets.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/worlds/Worldd.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/net/Limits.h"
#include "engine/physics/Physics.h"
#include "engine/render/Window.h"
#include "engine/scene/Scene.h"
#include "game/GameMode.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "stages/landing/Impact.h"
#include "stages/level/LevelCanvas.h"
#include "stages/level/LevelTarrowSpawner.h"
#include "stages/level/MusicDirector.h"
#include "stages/level/OfferQueue.h"
#include "stages/level/Supplies.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/data/Kinds.h"
#include "systems/logger/Logger.h"
#include "systems/logger/Profiling.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/platform/Platform.h"
#include "systems/recorder/Recorder.h"

// What the host decides, such as spawn data and run time, is taken from the host; pause marks come
// from members. The range belongs to `setRunTime`, whose body stores the number as it is.
REGISTER(LevelStage, c) {
    c.remote("setStageSpawnData", &LevelStage::setStageSpawnData, FromHost)
        .remote("setRunTime", &LevelStage::setRunTime, FromHost)
        .accepts(between(0, 1e9))
        .remote("markPauseOpen", &LevelStage::markPauseOpen, FromMember)
        .remote("markPauseClosed", &LevelStage::markPauseClosed, FromMember)
        .remote("groupPause", &LevelStage::groupPause, FromHost)
        .remote("groupUnpause", &LevelStage::groupUnpause, FromHost);
}

void LevelStage::onBuilt() {
    join("lostL");
    join("tarrows-changed-listener");
    MAP = child<Map>("Map");
    viewports = descendant<Viewports>("Viewports");
    canvas = child<LevelCanvas>("LevelCanvas");
    levelTarrowSpawner = add(make<LevelTarrowSpawner>());
    offers = add(make<OfferQueue>());
    add(make<MusicDirector>());
}

void LevelStage::beforeReady() {
    // Only the host turns a change of members into a spawn or despawn.
    if (Network->isServer()) {
        Lobby->memberAdded.connect(this, &LevelStage::memberAdded);
        Lobby->memberRemoved.connect(this, &LevelStage::memberRemoved);
        Network->clientLeft.connect(this, &LevelStage::checkForGroupPause);
    }
    SaveGame->notSaved.connect(this, [this] { tellNotSaved(); });
    levelTarrowSpawner->spawned.connect(this, &LevelStage::tarrowSpawned);
    // On the host `spawnMembers` sets this flag itself. On a client this connection must exist
    // before `assemble` runs, as `assemble` tests the flag to decide whether it has to wait.
    levelTarrowSpawner->initialSpawned.connect(this, [this] { tarrowsSpawned = true; });
    levelTarrowSpawner->tarrowRemoved.connect(this,
                                              [](Tarrow* tarrow) { Tarrows->unregisterTarrow(tarrow); });
    Tarrows->tarrowUnregistered.connect(this, &LevelStage::tarrowUnregistered);
}

// The first save comes during the landing: players read this later, after the aim of the run.
Task LevelStage::tellNotSaved() {
    constexpr double AIM_TEXT_SECONDS = 8;
    // If players already have control, the text appears at once. Otherwise this looks twice a
    // second for the start of the input and then leaves the aim its eight seconds.
    if (!tarrowInputStarted) {
        while (!tarrowInputStarted) co_await seconds(0.5);
        co_await seconds(AIM_TEXT_SECONDS);
    }
    tree().each<PlayerCanvas>("player-canvas",
                              [](auto& player) { player.showEventText("level.event.notsaved"); });
}

void LevelStage::onEnter() {
    fadeInTime = 0.1;
    Level->stage = this;
    // Loads ahead while the landing stage still plays. `assemble` frees the Supplies, finished or
    // not.
    if (StageManager->isInLanding() || StageManager->isInClientLanding()) {
        auto supplies = add(make<Supplies>());
        supplies->wantLevel();
        supplies->fetch();
    }
    if (Network->isServer()) Network->updateLocalConnectionState(LEVEL_STAGE_SPAWN);
}

// ---- building the level ----

void LevelStage::build(const StageData& data) {
    // With incomplete data nothing is built: `isLevelBuilt` stays false, so spawn packets keep
    // waiting for `levelBuilt`.
    if (!data.level || !data.level->loadout || !data.level->tileData)
        return Logger->error("invalid LevelStage start data", "LevelStage.build", data.values);
    assemble(data.level, bool(data.value(0)));
}

// Measures a step of building the level, for `./bench level`.
static void timed(const char* step, const std::function<void()>& work) {
    // The work runs to its end before `timed` returns, so the callers' lambdas may capture by
    // reference. A `co_await` has to stay outside such a step.
    Profiling->start(step);
    work();
    Profiling->stop(step);
}

// The start data is taken as a shared pointer by value, which keeps it alive while the coroutine
// is suspended. References into it, like those in the lambdas below, stay valid for that reason.
Task LevelStage::assemble(std::shared_ptr<LevelStartData> start, bool restartedRun) {
    Level->stage = this;
    if (auto late = child<Supplies>()) late->free(); // stops loading ahead if the landing was short
    // From here on `setStageSpawnData` spawns at once instead of storing. Nothing suspends between
    // this line and `placeTarrows`, so data that came earlier is still picked up there.
    areViewportsInitialized = true;
    viewports->hideViewportsContent();
    timed("worlds", [&] { putUpWorlds(*start); });
    timed("mine", [&] { layOutMine(*start); });
    timed("Kolvs", [] {
        // Loops over a copy of the list, so the loop stays valid even if adding an upgrade changes
        // the loadout's Kolvs.
        for (auto& kolv : std::vector(Level->loadout->kolvs))
            GameWorld->addUpgrade(kolv->kolvId, kolv->teamId);
    });
    timed("Tarrows", [&] { placeTarrows(restartedRun, start->savegame); });
    timed("rules", [&] { startRules(); });
    // The flag is tested first because the signal may have fired already, for example when
    // `placeTarrows` used waiting data; waiting for the next one could then last forever. The
    // views below need the Tarrows, as `bindCanvases` goes through the local ones.
    if (Network->isClient() && !tarrowsSpawned) co_await levelTarrowSpawner->initialSpawned.next();

    timed("views", [&] {
        Level->viewports = viewports;
        viewports->init();
        bindCanvases();
        // Opens `updateDifficulty` and the canvas part of `tarrowsChanged`, which do nothing
        // before this.
        Level->initialized = true;
    });
    timed("caves", [&] {
        MAP->init();
        MAP->addCaves();
    });
    timed("gadgets", [&] {
        if (auto mode = as<GameMode>(Level->mode)) mode->init();
        mountGadgets();
        // Pets are chosen only in a new run and by the host; a loaded run skips this.
        if (Network->isServer() && !start->savegame)
            for (auto& kolv : Level->loadout->kolvs)
                if (Pets* pets = Pets::of(kolv->teamId)) pets->only(kolv->petId);
        GameWorld->levelInitialized();
    });
    if (Network->isClient()) Network->upgradesSet.connect(this, &LevelStage::showBoughtElements).once();
    Recorder->startRecording();
    timed("first sight", [&] { MAP->revealInitialState(); });
    bendPhysics();
    updateDifficulty();
    // True means that the landing is left out. It shows a single Kolv, so a level with two or more
    // goes straight to the game, as do loaded runs and the dev mode.
    bool landsNow = GameWorld->devMode || start->savegame || Level->loadout->kolvs.size() > 1;
    reveal(landsNow);
    // The platform may keep this callback longer than the stage lives, hence the weak pointer and
    // the test.
    Platform->connectToOverlayToggled([stage = Weak<LevelStage>(this)](bool active) {
        if (stage) stage->steamOverlayToggled(active);
    });

    StageManager->levelReady();
    if (Network->isServer()) {
        Network->updateLocalConnectionState(LEVEL_STAGE_SYNC);
        for (auto& client : Network->clients)
            if (client->connectionState == LEVEL_STAGE_MAP_DATA) later([client] { client->fullDataSync(); });
    }
    // The flag comes before the signal, so that whoever the signal wakes already finds a built
    // level. Spawn packets held back by `sendStageSpawnPackets` go out with the signal.
    isLevelBuilt = true;
    levelBuilt();
    later([this] { attemptToStartSync(); });
}

// Makes a world for each Kolv, above its entrance to the mine. Kolvs without an entrance are left out.
void LevelStage::putUpWorlds(const LevelStartData& start) {
    auto entries = start.tileData->getEntryCoords();
    auto& kolvs = Level->loadout->kolvs;
    // `kolvs` refers to the loadout's own list, so cutting it also affects all later steps: with
    // three Kolvs and two entries, the third gets no world, upgrade or gadgets. With more entries
    // than Kolvs, the surplus entries stay unused. Either way the indices into `entries` below
    // stay in range.
    if (kolvs.size() != entries.size()) {
        Logger->error(formatted("The amount of kolvs in the loadout does not match the amount of entry "
                                "points of the map. Kolvs: %s. "
                                "Entry points in map data: %s",
                                kolvs.size(), entries.size()),
                      "LevelStage.build");
        if (kolvs.size() > entries.size()) {
            Logger->error("Ignoring kolvs that have no entry point.", "LevelStage.build",
                          int64_t(kolvs.size() - entries.size()));
            kolvs.resize(entries.size());
        }
    }
    std::string id = Level->loadout->worldId, path = Data->worldScene(id);
    // An unknown world is replaced by "world1", so the level can still be built.
    if (!Utils::isPlainId(id) || !sceneExists(path)) {
        Logger->error("there is no such world", "LevelStage.build", id);
        path = Data->worldScene("world1");
    }
    for (size_t i = 0; i < kolvs.size(); ++i) {
        const std::string& team = kolvs[i]->teamId;
        auto world = makeScene<Worldd>(path);
        world->setName(team + "World");
        world->teamId = team;
        viewports->addElement(world);
        world->setPosition({double(entries[i].x * GameWorldService::TILE_SIZE), world->position().y});
        // Monsters may not appear in another team's view.
        for (size_t other = 0; other < kolvs.size(); ++other)
            if (int away = entries[other].x - entries[i].x; away != 0)
                world->bringNearer(away < 0 ? "left" : "right",
                                   std::abs(away) * GameWorldService::HALF_TILE_SIZE);
        Level->worldsByTeamId[team] = world;

        auto monsters = makeScene<Monsters>("content/monster/waves/MonsterManager");
        monsters->teamId = team;
        monsters->setName("MonsterManager-" + team);
        Level->monstersByTeamId[team] = monsters;
        add(monsters);
    }
}

// Only stores the placements of chambers and caves; `assemble` adds the caves later, once the
// views are ready. `Level->map` and `Level->drops` are set before the tiles, so they are there
// while the tile data is taken in.
void LevelStage::layOutMine(const LevelStartData& start) {
    MAP->biomes = start.biomes;
    MAP->chamberPlacements = start.chamberPlacements;
    MAP->cavePlacements = start.cavePlacements;
    viewports->addElement(MAP); // drawn over the ground of the worlds
    Level->map = MAP;
    Level->drops = as<Drops>(MAP->dropSystem);
    MAP->setTileData(*start.tileData);
}

// The team's world must be registered by `putUpWorlds` before this, as it gives the position.
// Without a world the Kolv keeps the position it has. The position is set before `init`.
void LevelStage::addKolv(Kolv* kolv, const std::string& teamId) {
    Level->kolvsByTeamId[teamId] = kolv;
    kolv->teamId = teamId;
    if (auto world = as<Worldd>(Level->worldsByTeamId[teamId])) kolv->setPosition(world->getKolvPosition());
    viewports->addElement(kolv);
    kolv->init();
}
void LevelStage::addTarrow(Tarrow* tarrow) { viewports->addElement(tarrow); }

// Puts each player's interface over that player's view, also after the view has passed to another player.
void LevelStage::bindCanvases() {
    bool isNew = false;
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        auto view = viewports->getViewportContainer(tarrow);
        if (!view) continue;
        PlayerCanvas* player = view->getPlayerUICanvas();
        // A canvas that already belongs to this player only gets its scaling renewed. If the view
        // has passed to another player, the ids differ and the canvas is set up anew, which also
        // means that its HUD elements must be added again below.
        if (player->playerId == tarrow->playerId)
            player->updateScaling();
        else
            player->init(tarrow), isNew = true;
        if (tarrowInputStarted) player->begin();
    }
    if (isNew) showBoughtElements();
    if (tarrowInputStarted) Level->activateTutorials();
}
void LevelStage::tarrowsChanged() {
    updateDifficulty();
    // Before the level is initialized there may be no views to bind, and while the stage ends they
    // are no longer wanted.
    if (Level->initialized && !stageEnding) bindCanvases();
}

void LevelStage::startRules() {
    std::string id = Level->loadout->modeId;
    // The id is looked up in the list first, so a scene path is only formed from a known id.
    // Otherwise the first mode in the list is used, which therefore must not be empty.
    if (!holds(Data->loadoutGameModes, id) || !sceneExists(GameMode::sceneOf(id))) {
        Logger->error("there is no such mode", "LevelStage.build", id);
        id = Data->loadoutGameModes[0];
    }
    Level->mode = add(makeScene(GameMode::sceneOf(id)));
    Level->mode->join("world");
}

// Adds the main gadget and those that players brought. Each Tarrow of the team gets those that are worn.
void LevelStage::mountGadgets() {
    for (auto& kolv : Level->loadout->kolvs) {
        const std::string& team = kolv->teamId;
        if (Data->gadgets.find(kolv->primaryGadgetId)) GameWorld->addUpgrade(kolv->primaryGadgetId, team);
        for (auto& id : kolv->additionalGadgets) {
            auto gadget = Data->gadgets.find(id);
            // An id without an entry among the gadgets is treated like one that is not worn and
            // goes to the team once. A worn gadget is added once per Tarrow under an id with the
            // player in front: for player "p7" and gadget "x" that is "p7.x".
            if (!gadget || !isWorn(**gadget))
                GameWorld->addUpgrade(id, team);
            else
                for (Tarrow* tarrow : Tarrows->getAllOfTeam(team))
                    GameWorld->addUpgrade(tarrow->playerId + "." + id, team);
        }
    }
}

// Applies the changes of gravity and damping that the loadout contains. `straightenPhysics` undoes them.
void LevelStage::bendPhysics() {
    Physics& space = physics();
    // The order matters: `straightenPhysics` writes entry i back as setting i + 1, so gravity
    // strength is 1, its direction 2, linear damping 3 and angular damping 4. The values must be
    // read before the overrides are applied.
    usualPhysics = {space.gravityStrength, space.gravityDirection, space.linearDamping, space.angularDamping};
    for (auto& [number, value] : Level->loadout->globalAreaOverrides)
        if (!space.setByNumber(int(number.whole()), value))
            Logger->warn("no such setting of the physics", "LevelStage.build", number);
}
void LevelStage::straightenPhysics() {
    for (size_t i = 0; i < usualPhysics.size(); ++i) physics().setByNumber(int(i) + 1, usualPhysics[i]);
}

// Shows the HUD elements of earlier purchases in a HUD that was made later.
void LevelStage::showBoughtElements() {
    for (auto& id : GameWorld->boughtUpgrades) {
        auto bought = GameWorld->upgrades.find(id);
        if (!bought) continue;
        // The owner is the part before the first dot: "p7.x" gives "p7". An id without a dot is
        // used whole, as `find` then returns `npos`.
        std::string owner = id.substr(0, id.find('.'));
        for (auto& [slot, scene] : (*bought)->scenes)
            if (slot == "hud" && sceneExists(scene)) Level->addHudElement(scene, owner);
    }
}

// Plays the landing and then gives players control. `atOnce`: the Kolv stands already, as in a loaded run, or
// for a player who joins later.
void LevelStage::reveal(bool atOnce) {
    auto show = [this] {
        isRevealed = true;
        revealed();
    };
    // Without Kolvs there can be no landing, because `begin()` below would have nothing to point
    // to.
    if (atOnce || Level->kolvsByTeamId.empty()) {
        for (auto& [team, world] : Level->worldsByTeamId)
            if (auto place = as<Worldd>(world)) place->kolvImpact();
        show();
        return startTarrowInput();
    }
    Level->immediateMoveOut();
    hideGUI(); // no player has control yet
    auto impact = makeScene<Impact>("stages/landing/Impact");
    impact->kolv = Level->kolvsByTeamId.begin()->second;
    // The landing reports twice: `revealed` when the level may be seen, and `landed` when the GUI
    // returns and players get control.
    impact->revealed.connect(this, show);
    impact->landed.connect(this, [this] {
        constexpr double USE_DELAY_SECONDS = 0.5;
        showGUI();
        startTarrowInput(USE_DELAY_SECONDS);
        Level->moveHudIn();
    });
    viewports->addElement(impact);
}

// ---- difficulty ----

double LevelStage::strengthOf(int tarrows) {
    constexpr double STRENGTH_BY_TARROWS[] = {1, 1, 1.6, 2.08, 2.39, 2.57, 2.66, 2.71};
    return STRENGTH_BY_TARROWS[std::clamp(tarrows, 0, 7)];
}

// Sets the monsters' strength for each team and one tile health for the whole map. It runs on the
// host only. The test for missing teams also prevents a division by zero further down.
void LevelStage::updateDifficulty() {
    if (Network->isClient() || !Level->initialized) return;
    if (Level->teams.empty())
        return Logger->error(
            "Tried to update difficulty but there were no teams available. Preventing apply.");
    double additional = 0;
    for (auto& team : Level->teams) {
        int count = int(Tarrows->getAllOfTeam(team).size());
        // An empty team would otherwise count as -1. It still takes part in the mean: teams of 3
        // and 0 give 2 / 2 = 1.
        if (count == 0) continue;
        additional += count - 1;
        Data->apply(team, ".monsters.strengthmodfromplayercount", strengthOf(count));
    }
    Value fromFile = Data->default_("map.tilebasehealth");
    double base = fromFile.isNone() ? 3 : fromFile.real(), mean = additional / double(Level->teams.size());
    // The bonus lies between 0 and 1 and starts above a mean of 1. One team of three has a mean of
    // 2, so 1.5 * (2^0.4 - 1) is about 0.48 and a base of 3 becomes 3.48. With a mean of 4 the
    // formula gives about 1.11, which is cut to 1. A mean of 0 gives -1.5, which becomes 0.
    Data->apply("map.tileBaseHealth", base + clamp(1.5 * (std::pow(mean, 0.4) - 1), 0, 1));
}

// Stores the reciprocal: 2 becomes 0.5. The lower bound keeps zero and negative values from
// dividing by zero or turning the sign; they give 100.
void LevelStage::setCycleSpeed(double speed) { GameWorld->cycleSpeed = 1 / std::max(speed, 0.01); }

// ---- begin and end ----

void LevelStage::beforeStart() {
    GameWorld->setShowMouse(false);
    fadeOutTime = 0.6;
    Data->follow(this, "team1.game.cyclespeed", &LevelStage::setCycleSpeed);
    child<MusicDirector>()->listen();
    tree().each<Monsters>("monster-manager", [](Monsters& monsters) { monsters.init(); });
    Audio->stopMusic();
    Program::current->room<Window>().focusLost.connect(this, &LevelStage::onFocusLost);
    input().padChanged.connect(this, &LevelStage::onPadChanged);
    // If the level is still being built, `sendStageSpawnPackets` puts the sending off until
    // `levelBuilt`.
    for (auto& client : Network->clients) // clients that were ready before the host
        if (Network->isServer() && client->connectionState == LEVEL_STAGE_SPAWN)
            sendStageSpawnPackets(client->peerId);
}

void LevelStage::beforeEnd() {
    Super::beforeEnd();
    quit("tarrows-changed-listener");
    Audio->stopBattleMusic();
    // After a win the music plays on into the next stage.
    if (!GameWorld->won) Audio->stopMusic();
    Data->clearListeners();
    Level->deactivateTutorials();
    if (viewports) viewports->setFraming(false);
    // `saveRun` writes both of these values, so a run has to be saved before this point.
    GameWorld->runId = "";
    GameWorld->runTime = 0;
}

// The physics are shared by the whole program, so the changes must not outlast the stage. The
// signal is disconnected before the clearing, because `tarrowUnregistered` writes into
// `Level->loadout` and kills the Tarrow, which must not happen while the level is taken down.
void LevelStage::end() {
    straightenPhysics();
    Tarrows->tarrowUnregistered.disconnect(this);
    Level->clear();
    Tarrows->clear();
}
