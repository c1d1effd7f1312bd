/*
 * Shows the fall of the Kolv while the host makes the mine, then hands over to the level. build()
 * calls the clients in, start() loads the level in the background, and frame() advances the mine
 * once all clients are ready to receive it. finishMine() completes levelStartData and sends it
 * out. The end needs generationFinished and a ready entry in readiedPeers for each client still
 * connected; networkStartEndAnimation() then ends the fall here and on the clients, and land()
 * passes levelStartData on once, guarded by `ending`.
 */
#include "stages/landing/LandingStage.h"
#include "content/map/Map.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/View.h"
#include "engine/scene/Timeline.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "stages/landing/FlyingKolv.h"
#include "systems/audio/Audio.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(LandingStage, c) {
    c.field("cam_zoom", &LandingStage::camZoom);
    // Without `fast`, the ending only queues a clip, and land() is reached through the operation
    // "end". These names must therefore match those that the animation uses.
    c.remote("playEndAnimation", &LandingStage::playEndAnimation, FromHost)
        .operation("end", &LandingStage::land)
        .operation("start_shaking", &LandingStage::startShaking)
        .operation("hideContinueLabel", &LandingStage::hideContinueLabel);
}

namespace {
constexpr double MINE_DELAY_SECONDS = 0.1, PREPARED_MINE_DELAY_SECONDS = 1;
// Shares of the network's time limit. Clients that enter the landing or become ready later are disconnected.
constexpr double ENTER_LIMIT_SHARE = 0.4, READY_LIMIT_SHARE = 0.8;
constexpr double STREAK_SPEED = 750;
constexpr int FRAMES_BETWEEN_SHAKES = 5;
const Vec2 SKY_MARGIN(5, 55); // the sky extends beyond the view, as both the sky and the camera move
const std::string LEVEL = "stages/level/level";
} // namespace

void LandingStage::onBuilt() {
    sky = descendant<Sprite>("sky");
    streaks = descendant<Sprite>("streaks");
    lines = descendant<Sprite>("lines");
    show = descendant<Sprite>("Show");
    picture = descendant<View>("Picture");
    camera = descendant<Camera>("Camera");
    continueLabel = descendant<Label>("ContinueLabel");
    fallingSound = descendant<SoundPlayer>("FallingSound");
    timeoutTimer = child<Timer>("timeoutTimer");
    animation = child<Timeline>();
    timeoutTimer->timeout.connect(this,
                                  [] { Network->displayError("TIMED OUT", "multiplayer.error.timeout"); });
}

void LandingStage::onReady() {
    View::main().sizeChanged.connect(this, &LandingStage::fitWindow);
    fitWindow();
    Data->follow(this, "options.changed", &LandingStage::fitWindow);
    // Only the host decides when the fall ends; clients wait for its remote call.
    if (!Network->isServer()) return;
    Network->clientReady.connect(this, &LandingStage::followClients);
    input().unhandled.connect(this, &LandingStage::onInput);
}

// ---- the beginning of the fall ----

void LandingStage::build(const StageData& data) {
    levelStartData = data.level;
    restartedRun = bool(data.value(0));
    // Several Tarrows of one peer share an entry, as emplace() ignores a key that exists.
    for (auto& tarrow : levelStartData->loadout->tarrows)
        if (tarrow->peerId != HOST) readiedPeers.emplace(tarrow->peerId, false);
    GameWorld->prepareLevelStart(*levelStartData);
    // ClientLandingStage::build() reads these values by position: loadout, seed, savegame. If the
    // last is true, a client lands by itself as soon as it has all its data.
    for (auto& client : Network->clients)
        client->startStage("stages/landing/clientlanding",
                           {Level->loadout->toBytes(), Level->levelSeed, levelStartData->savegame});
    if (levelStartData->tileDataPresetId.empty()) return;
    std::string path = "content/map/data/TileData" + levelStartData->tileDataPresetId + MapData::FILE_ENDING;
    auto packed = Program::current->settings.files.game.readBytes(path);
    auto grid = packed ? MapData::unpack(*packed) : std::nullopt;
    // With tileData set, makeMine() only waits. If the preset can't be read and there is no other
    // tileData, it generates a mine instead.
    if (grid)
        levelStartData->tileData = std::make_shared<MapData>(std::move(*grid));
    else
        Logger->error("there is no such mine", "LandingStage.build", levelStartData->tileDataPresetId);
}

void LandingStage::beforeStart() {
    const Loadout& loadout = *Level->loadout;
    std::string world = "content/worlds/" + loadout.worldId + "/";
    // A world without a background of its own borrows both pictures from world1.
    if (!Texture::exists(world + "bg")) world = "content/worlds/world1/";
    sky->setTexture(Texture::load(world + "bg"));
    streaks->setTexture(Texture::load(world + "clouds"));
    fitWindow();
    if (!loadout.palette.empty()) Style->setPalette(loadout.palette);
    descendant<FlyingKolv>("FlyingKolv")->chooseLook(); // the last run may have had another Kolv
    continueLabel->setOpacity(0);
    Tarrows->hasInitialTarrowsSpawned = false;
    fadeOutTime = 0.1;
    if (levelStartData && levelStartData->savegame) {
        show->hide();
        if (!Network->isServer()) return;
        fadeOutTime = 0;
        // A saved run skips the fall, but land() refuses to work without this flag. start() hasn't
        // set levelStage yet, so land() starts the level directly.
        generationFinished = true;
        return networkStartEndAnimation(true);
    }
    Style->init(this);
    Audio->stopMusic();
    for (Tarrow* tarrow : Tarrows->getAll()) tarrow->goalCameraZoom = 2;
}

void LandingStage::start() {
    fallingSound->play();
    animation->play("fall");
    // The flag is cleared first because queueEnd() ignores repeated calls. Queued after play(),
    // the clip "end" follows the fall.
    if (std::exchange(endQueued, false)) queueEnd(); // a small mine may be ready before the Kolv falls
    levelStage = StageManager->startStageInBackground(LEVEL);
    if (Network->isOfflineMode()) return;
    timeoutTimer->start(Network->timeout());
    if (!Network->isServer()) return;
    // With a limit of 60 seconds, clients must have entered after 24 seconds and be ready after
    // 48.
    after(ENTER_LIMIT_SHARE * Network->timeout(),
          [this] { leaveBehind({LEVEL_STAGE_MAP_DATA, LEVEL_STAGE_SPAWN}); });
    after(READY_LIMIT_SHARE * Network->timeout(), [this] {
        // While the mine is unfinished, clients can't be ready, so none is dropped for it.
        if (generationFinished) leaveBehind(LEVEL_STAGE_SPAWN);
    });
}

// Disconnects clients whose state is none of `inTime`, so that they can't stop the game for all.
void LandingStage::leaveBehind(ConnectionStates inTime) {
    // Loops over a copy, as refusing a client may change the list.
    for (auto& client : std::vector(Network->clients))
        if (!ending && !inTime.has(client->connectionState))
            Network->refuse(*client, "multiplayer.error.timeout");
}

// ---- the mine, and waiting for the clients ----

void LandingStage::frame(double dt) {
    if (ending || !levelStartData) return;
    // Until each client can receive the mine, timePassed stands still too, so the delays in
    // makeMine() count from that moment.
    for (auto& client : Network->clients)
        if (client->connectionState != LEVEL_STAGE_MAP_DATA && client->connectionState != LEVEL_STAGE_SPAWN)
            return;
    timePassed += dt;
    if (!generationFinished) makeMine();
    // Also ends the fall when there are no clients, as no ready signal comes then.
    if (!animation->isPlaying() && allClientsReady()) networkStartEndAnimation();
}

void LandingStage::makeMine() {
    if (levelStartData->tileData) {
        if (timePassed > PREPARED_MINE_DELAY_SECONDS) finishMine();
        return;
    }
    if (timePassed <= MINE_DELAY_SECONDS) return;
    // The first call creates and starts the generator; later frames only update it. `making`
    // itself tells which case applies.
    auto state = making ? making->update() : making.emplace(*levelStartData->mapArchetype).start();
    if (state == MapMaking::State::GivenUp) {
        // Stops frame() and keeps land() from starting a level without a mine.
        ending = true;
        return Network->displayError("no mine could be made", "landing.nomine");
    }
    if (state == MapMaking::State::Done) {
        levelStartData->tileData = making->tileData;
        Logger->info("procedural generation finished");
        finishMine();
    } else if (GameWorld->devMode && timePassed > 2 && int(timePassed) > lastWarn) {
        // Limits the warnings to one per whole second: after one at 3.2, nothing is logged at 3.9.
        lastWarn = int(timePassed);
        making->warnOfStages(lastWarn);
    }
}

// Places chambers first and caves afterwards, as caves use the cells that are left.
void LandingStage::finishMine() {
    LevelStartData& data = *levelStartData;
    data.chamberPlacements = Map::generateChamberPlacements(*data.tileData);
    data.biomes = Map::generateBiomes();
    if (!data.mapArchetype->doubleKolvMap)
        data.cavePlacements = Map::generateCaves(*data.tileData, data.biomes);
    // Must be set before allClientsReady() is asked, which is false without it.
    generationFinished = true;
    sendToClients();
    // Without clients this is true at once; otherwise the label usually waits for followClients().
    if (allClientsReady()) showContinueLabel();
    if (GameWorld->devMode) networkStartEndAnimation(true);
}

Dict LandingStage::getMapData() const {
    return levelStartData->tileData ? levelStartData->tileData->layersByNumber() : Dict();
}
void LandingStage::sendToClients() {
    for (auto& client : Network->clients) {
        client->setMapData(getMapData());
        client->setUpgradeData(GameWorld->getUpgradeData());
        client->setLandmarkData(levelStartData->biomes, levelStartData->chamberPlacements,
                                levelStartData->cavePlacements);
    }
}

void LandingStage::followClients(int peer) {
    // Also enters clients that joined during the fall and aren't in the loadout, so that the
    // ending reaches them too.
    readiedPeers[peer] = true;
    if (!allClientsReady()) return;
    showContinueLabel();
    networkStartEndAnimation();
}
// True if the mine is complete and all clients are ready; those that have left don't count.
bool LandingStage::allClientsReady() const {
    return generationFinished && std::ranges::all_of(readiedPeers, [](auto& entry) {
               return entry.second || std::ranges::none_of(Network->clients, [&](auto& client) {
                          return client->peerId == entry.first;
                      });
           });
}

void LandingStage::showContinueLabel() {
    // Otherwise two fades would pull at the opacity at the same time.
    if (labelFade) labelFade->kill();
    labelFade = &tween().to(continueLabel, "opacity", 1, 1).ease(Easing::Quad, Way::In);
}
void LandingStage::hideContinueLabel() { // called by the clip "end" of the animation
    if (labelFade) labelFade->kill();
    labelFade = &tween().to(continueLabel, "opacity", 0, 0.4);
}
void LandingStage::onInput(InputEvent& event) {
    // Releases and mouse movement don't count, so only a deliberate press cuts the fall short.
    bool press = event.pressed &&
                 (event.kind == InputEvent::Kind::Key || event.kind == InputEvent::Kind::MouseButton ||
                  event.kind == InputEvent::Kind::PadButton);
    if (press && !isResting() && Network->isServer() && allClientsReady()) networkStartEndAnimation(true);
}

// ---- the end of the fall ----

void LandingStage::networkStartEndAnimation(bool fast) {
    playEndAnimation(fast);
    // Sends to the peers in readiedPeers, so a client must be entered there to be told of the
    // ending.
    for (auto& [peer, isReady] : readiedPeers) remote(this, &LandingStage::playEndAnimation, fast).to(peer);
}
void LandingStage::playEndAnimation(bool fast) {
    if (fast || GameWorld->devMode)
        land();
    else
        queueEnd();
}
void LandingStage::queueEnd() {
    // frame() and followClients() may both ask for the ending, but the clip is queued once.
    if (!std::exchange(endQueued, true)) animation->queue("end");
}

void LandingStage::land() {
    // The order matters: a call before the mine is complete must return without setting `ending`,
    // or the real landing would be blocked.
    if (!generationFinished || std::exchange(ending, true)) return;
    StageData data(levelStartData, {restartedRun});
    if (levelStage)
        StageManager->activateStage(levelStage, data);
    else
        StageManager->startStage(LEVEL, data);
}

void LandingStage::beforeEnd() {
    Super::beforeEnd();
    fallingSound->stop();
}
void LandingStage::end() { making.reset(); } // ends the threads

// ---- the picture ----

// Draws the fall in the resolution of the window, or in half of it if the player has chosen so.
void LandingStage::fitWindow() {
    View& window = View::main();
    picture->setSize(window.size() / (Options->renderHalfRes ? 2 : 1), window.logicalSize());
    show->setTexture(picture->texture());
    // Stretches the picture back to the window: at half resolution each of its pixels covers twice
    // the width and height.
    show->setScale(window.logicalSize() / Vec2(picture->size()));
    camera->setZoom(Vec2::ONE * camZoom);
    // A logical size of 640 by 360 at zoom 2 needs 330 by 290. A sky of 300 by 145 is then
    // doubled, as the larger ratio counts and the scale never falls below 1.
    Vec2 needed = window.logicalSize() / camZoom + 2 * SKY_MARGIN;
    sky->setScale(Vec2::ONE * std::max({1.0f, needed.x / sky->size().x, needed.y / sky->size().y}));
}

void LandingStage::physicsStep(double dt) {
    if (shake) {
        streaks->scroll.y += float(STREAK_SPEED * dt);
        // The lines pass 1.5 times as fast as the streaks, which makes them seem nearer.
        lines->scroll.y += float(STREAK_SPEED * dt * 1.5);
        if (Program::current->drawn % FRAMES_BETWEEN_SHAKES == 0) {
            Random& dice = Program::current->random;
            // Divided by the zoom, so that the shaking looks equally strong on screen at any zoom.
            shakeGoal = Vec2(dice.real(-20, 20), dice.real(-20, 20)) / camZoom;
            streaks->scroll.x = float(dice.whole(0, 999));
            streaks->setScale({double(dice.whole(1, 3)), 1});
        }
    }
    // Covers a tenth of the remaining way per step, which turns the jumps of shakeGoal into smooth
    // movement.
    camera->setOffset(camera->offset().lerp(shakeGoal, 0.1));
}

// ---- clients that join during the fall ----

void LandingStage::invite(const Client& client) {
    // The false stands for savegame: a client that joins now waits for the host's ending rather
    // than landing on its own.
    client.startStage("stages/landing/clientlanding", {Level->loadout->toBytes(), Level->levelSeed, false});
}
// Does nothing until the mine is complete, as all clients get it then.
void LandingStage::sendMap(const Client& client) {
    if (!generationFinished) return;
    // Leaves out the upgrades, which such a client gets after the landing and doesn't wait for.
    client.setMapData(getMapData());
    client.setLandmarkData(levelStartData->biomes, levelStartData->chamberPlacements,
                           levelStartData->cavePlacements);
}
