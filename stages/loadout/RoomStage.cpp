/*
 * Keeps a Tarrow in the room for each member of the lobby. A new device goes through
 * `addNewDevice` and `ask` to `addMember` on the host; the lobby then reports the member,
 * `spawnMember` fills its record, and the spawner creates the Tarrow, which `tarrowSpawned` gives
 * keys on the machine that plays it. Leaving runs the other way, from `memberRemoved` over the
 * spawner to `killTarrow`. Subclasses call `putUp`, then `layOut`, and `letIn` before any player
 * has keys. With `playsAlone`, the same steps run on this machine without the host.
 */
#include "stages/loadout/RoomStage.h"
#include "content/hud/Hud.h"
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "content/tarrow/TarrowSpawner.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/net/Limits.h"
#include "engine/net/Net.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "stages/level/LevelCanvas.h"
#include "stages/loadout/MultiplayerLoadoutInputProcessor.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/PlayerNews.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(RoomStage, c) {
    // A player's name may have any length, as `Lobby` shortens it.
    c.remote("addMember", &RoomStage::addMember, FromMember)
        .accepts(between(ANY_DEVICE, 127), usualLimit, usualLimit, usualLimit, unlimited)
        .onlyIf(&RoomStage::isHost)
        .remote("rejectNewDevice", &RoomStage::rejectNewDevice, FromHost);
}

namespace {
constexpr double MUTED_SECONDS = 0.1;
constexpr double USE_DELAY_SECONDS = 0.3; // the key that led here must not use a panel as well
constexpr double REACH_ABOVE_GROUND = 22, REACH_BELOW_GROUND = 1; // below, panels are close together
} // namespace

// ---- building the room ----

void RoomStage::onBuilt() {
    MAP = child<Map>("Map");
    viewports = descendant<Viewports>("Viewports");
    spawner = child<TarrowSpawner>();
    canvas = child<LevelCanvas>("LevelCanvas");
    // The game pauses here only for menus, which need no further label.
    canvas->child<Control>("PauseLabel")->hide();
    // `rejectNewDevice` looks this notice up by its name in the canvas.
    canvas->add(makeScene("stages/loadout/FullNotice"));
}
void RoomStage::onEnter() { Level->stage = this; }

void RoomStage::beforeReady() {
    // Stays muted until `beforeStart` has run and `MUTED_SECONDS` have passed.
    Audio->muteSoundAndUI();
    spawner->spawned.connect(this, &RoomStage::tarrowSpawned);
    spawner->tarrowReplaced.connect(this, &RoomStage::tarrowReplaced);
    // The spawner's signal only takes the Tarrow off the list. The cleaning up hangs on
    // `tarrowUnregistered`, so that it also happens when something else unregisters a Tarrow.
    spawner->tarrowRemoved.connect(this, [](Tarrow* tarrow) { Tarrows->unregisterTarrow(tarrow); });
    Tarrows->tarrowUnregistered.connect(this, &RoomStage::killTarrow);
    Lobby->memberAdded.connect(this, &RoomStage::spawnMember);
    Lobby->memberRemoved.connect(this, &RoomStage::memberRemoved);
    Lobby->memberColorUpdated.connect(this, &RoomStage::memberColoured);
    Lobby->memberDeviceUpdated.connect(this, &RoomStage::memberMoved);
    PlayerNews->told.connect(
        this, [](const std::string&) { tree().each<PlayerCanvas>("player-canvas", &RoomStage::showCanvas); });
}

void RoomStage::putUp() {
    Style->additionalPalettes.clear();
    Style->setPalette("palette_1_1");
    Level->viewports = viewports;
    viewports->addElement(MAP);
    Level->map = MAP;
    Level->drops = as<Drops>(MAP->dropSystem);
    MAP->biomes = Map::generateBiomes();
    viewports->init();
    showAfterOneFrame();
}

// The first picture reads many textures and compiles shaders. In the same frame as the building of the room,
// it would stop the game for too long. The screen is still black then.
Task RoomStage::showAfterOneFrame() {
    viewports->hide();
    co_await nextFrame();
    viewports->show();
}

void RoomStage::layOut(MapData grid, Vec2i start) {
    constexpr double UNTIL_MINE_IS_BUILT_SECONDS = 0.05;
    MAP->setTileData(std::move(grid));
    MAP->init(false, false);
    MAP->revealInitialState(start);
    after(UNTIL_MINE_IS_BUILT_SECONDS, [this] { decorate(); });
}

// Shows some of the plants. The seed decides which, so that they are the same on all machines.
void RoomStage::decorate() {
    constexpr double SHARE_OF_PLANTS = 0.7;
    MAP->decorations()->runDecoration();
    // Each plant takes one draw in the order of the group. The result is the same on two machines
    // only if both have the same plants in the same order, so nothing else may draw from these
    // dice.
    Random dice{uint64_t(Level->levelSeed)};
    tree().each<Node2D>("decoration", [&](Node2D& each) { each.setVisible(dice.real() < SHARE_OF_PLANTS); });
}

void RoomStage::beforeStart() {
    after(MUTED_SECONDS, [] { Audio->unmuteSoundAndUI(); });
    if (playsAlone) return Network->updateLocalConnectionState(DEVICE_SELECTION_CLIENT_ONLY);
    auto takePart = [this] { Network->updateLocalConnectionState(spawner->getSyncConnectionState()); };
    // Taking part has two steps: first the state for spawning, then the one for synchronizing. The
    // host takes both at once. A client waits for `initialSpawned`, so that it has the Tarrows of
    // the room before it enters the second state.
    Network->updateLocalConnectionState(spawner->getSpawnConnectionState());
    if (Network->isServer())
        takePart();
    else
        spawner->initialSpawned.connect(this, takePart);
}

void RoomStage::beforeEnd() {
    Super::beforeEnd();
    // Loops over a copy, so that the loop stays valid even if killing a Tarrow changes the list.
    for (Tarrow* tarrow : std::vector(Tarrows->getAll())) killTarrow(tarrow);
    Data->clearListeners();
    Tarrows->clear();
    GameWorld->runId = "";
    GameWorld->runTime = 0;
}
void RoomStage::end() {
    Level->clear();
    Tarrows->clear(); // players may have joined during the fade
}

// ---- popups of the players ----

void RoomStage::addTarrow(Tarrow* tarrow) { viewports->addElement(tarrow); }
void RoomStage::openOverAll(Node* popup) { canvas->addPopup(popup); }
void RoomStage::openOver(Node* popup, const Tarrow* tarrow) {
    auto view = viewports->getViewportContainer(tarrow);
    // A Tarrow may have no view here; its popup then opens over all views instead of being lost.
    if (!view) return openOverAll(popup);
    showCanvas(*view->getPlayerUICanvas());
    view->getPlayerUICanvas()->addPopup(popup);
}
void RoomStage::showCanvas(PlayerCanvas& player) {
    player.getHud()->hide(); // no ore, health or waves to show
    player.show();
    player.updateScaling();
}

void RoomStage::pause(bool byPlayer) {
    // Returns before `pausedByPlayer` is touched, so a call that has no effect leaves no trace in
    // the state either.
    if (Tarrows->isMultiplayer()) return;
    pausedByPlayer = byPlayer;
    GameWorld->pause();
}
// Doesn't ask for the number of players: a pause that began with one player must still end if a
// second one has joined since.
void RoomStage::unpause(bool) {
    pausedByPlayer = false;
    GameWorld->unpause();
}

// ---- devices ----

bool RoomStage::isHost() const { return Network->isServer(); }
bool RoomStage::hearsEachDevice() const { return GameWorld->isSplitScreen(); }
// Must come before any player has keys: an input processor that is added after a player's keys hears only
// that player.
void RoomStage::letIn() {
    // A copy, taken before any device is added. `addNewDevice` below may add a member at once,
    // which `memberAdded` passes to `spawnMember`; a loop over the live list would then spawn that
    // member a second time.
    auto present = Lobby->members;
    loadoutInputProcessor = make<MultiplayerLoadoutInputProcessor>();
    loadoutInputProcessor->integrate(this);
    if (hearsEachDevice()) {
        loadoutInputProcessor->newDeviceDetected.connect(this, &RoomStage::addNewDevice);
        loadoutInputProcessor->joystickDisconnected.connect(this, &RoomStage::deviceGone);
    } else
        addNewDevice(ANY_DEVICE);
    // Clients stop here, as the host spawns the Tarrows for everyone.
    if (!Network->isServer()) return;
    for (auto& member : present) spawnMember(member);
    for (auto& client : Network->clients) invite(*client);
}

std::pair<std::string, std::string> RoomStage::accountOf(int deviceId) {
    // Without this feature, all devices of a machine share one account, and their players can be
    // told apart only by the device.
    if (BuildCustomization->hasFeature("enable_multiple_local_account"))
        return {Platform->getUserIdPerDeviceId(deviceId), Platform->getUsernamePerDeviceId(deviceId)};
    return {Platform->getUserId(), Platform->getUsername()};
}

void RoomStage::addNewDevice(int deviceId) {
    // A device that already has a member on this machine is ignored, so it doesn't ask for a
    // second player. The peer belongs to the search because device ids are only unique within one
    // machine.
    if (stageEnding || Lobby->getMember(Network->peerId(), deviceId)) return;
    auto [userId, userName] = accountOf(deviceId);
    ask(remote(this, &RoomStage::addMember, deviceId, CloudServices->getEntityId(), Platform->getPlatformId(),
               userId, userName));
}
// Both ways lead to the same method, so the limits in `addMember` also hold for a client that
// plays alone.
void RoomStage::ask(const Call& call) const { playsAlone ? call.here() : call.toHost(); }
void RoomStage::addMember(int deviceId, std::string cloudId, std::string platformId,
                          std::string platformUserId, std::string platformUserName) {
    // The peer comes from the call itself and not from an argument, so a machine can add players
    // only for itself.
    int peer = net().sender();
    if (!canAddNewDevice(peer)) return remote(this, &RoomStage::rejectNewDevice, deviceId).to(peer);
    Lobby->add(peer, deviceId, cloudId, platformId, platformUserId, platformUserName, numberOfNewPlayer(),
               !playsAlone);
}
// Two limits apply: the lobby needs a free place, and the peer must have fewer than
// `MOST_LOCAL_PLAYERS` members. A peer with 3 members may add a fourth; with 4 it is refused even
// if the lobby has room.
bool RoomStage::canAddNewDevice(int peerId) const {
    auto ofPeer = std::ranges::count(Lobby->members, peerId, [](auto& member) { return member->peerId; });
    return Lobby->canAddNewMember() && ofPeer < MOST_LOCAL_PLAYERS;
}
void RoomStage::rejectNewDevice(int deviceId) {
    constexpr double SHOWN_SECONDS = 4;
    forgetDevice(deviceId);
    auto notice = canvas->child<Control>("FullNotice");
    notice->show();
    after(SHOWN_SECONDS, [notice] { notice->hide(); });
}
void RoomStage::forgetDevice(int deviceId) {
    // The processor is made in `letIn` and held weakly, so it may be missing before that or once
    // it has been removed.
    if (loadoutInputProcessor) loadoutInputProcessor->unregisterDevice(deviceId);
}

void RoomStage::deviceGone(int deviceId) {
    if (stageEnding || !Lobby->getMember(Network->peerId(), deviceId)) return;
    if (!playsAlone)
        return remote(Lobby.get(), &LobbyService::remove, deviceId, int(Tarrows->local.getCount())).toHost();
    // Does here what otherwise follows from the host's removal. The member is erased last, so it
    // is still in the list while `memberRemoved` runs; this is one reason why `killTarrow` puts
    // off the new names.
    auto member = Lobby->getMember(Network->peerId(), deviceId);
    memberRemoved(member);
    std::erase(Lobby->members, member);
}

// ---- members of the lobby ----

Vec2 RoomStage::spawnPlace() const { return child<Node2D>("TarrowSpawnPosition")->position(); }
// The first free place of a row: players who arrive stand side by side, so that no Tarrow covers another one.
Vec2 RoomStage::startPosition() const {
    constexpr int PLACES_IN_ROW = 5;
    // `OWN_SPACE` is smaller than `DISTANCE`, so a Tarrow that stands exactly on one place doesn't
    // block the places beside it.
    constexpr float DISTANCE = 28, OWN_SPACE = 20;
    auto isTaken = [](Vec2 place) {
        return std::ranges::any_of(Tarrows->getAll(), [place](Tarrow* tarrow) {
            return tarrow->position().distanceTo(place) < OWN_SPACE;
        });
    };
    for (int i = 0; i < Const::MAX_NMB_OF_PLAYERS; ++i) {
        // The columns 0 to 4 become 0, -1, 1, -2 and 2, so a row fills from the middle outwards.
        // After five places the next row starts above: `i` = 7 gives column 2 and the offset (1,
        // -1), which is 28 to the right and 28 up.
        int column = i % PLACES_IN_ROW, fromMiddle = (column + 1) / 2 * (column % 2 ? -1 : 1);
        Vec2 place = spawnPlace() + Vec2(fromMiddle, -i / PLACES_IN_ROW) * DISTANCE;
        if (!isTaken(place)) return place;
    }
    // With every place taken, the new Tarrow shares the middle one.
    return spawnPlace();
}

void RoomStage::spawnMember(std::shared_ptr<Member> member) {
    if (stageEnding) return;
    // Silent while the loadout has no Tarrows yet, so the first arrival makes no sound.
    if (!Level->loadout->tarrows.empty()) Audio->sound("loadout_tarrow_join");
    auto record = recordOf(*member);
    // The lobby holds ids in encoded form. They are decoded for the record, and `memberColoured`
    // has to encode them again to compare.
    record->playerId = Utils::decodePlayerId(member->playerId);
    record->playerName = Utils::getPlayerName(record->playerId, member->peerId, member->deviceId);
    record->deviceId = member->deviceId;
    record->peerId = member->peerId;
    record->teamId = Utils::decodeTeamId(member->teamId);
    record->platformId = member->platformUserId;
    record->cloudId = member->cloudId;
    // Chosen before the spawn, while the list holds only the other Tarrows; the new one can't
    // block its own place.
    record->position = startPosition();
    Lobby->sendLobbyUpdate();
    playsAlone ? spawner->spawn(record) : spawner->networkSpawn(*record);
}

void RoomStage::memberRemoved(std::shared_ptr<Member> member) {
    if (stageEnding) return;
    // Another machine's member may have the same device id, so only members of this peer release a
    // device here.
    if (member->peerId == Network->peerId()) forgetDevice(member->deviceId);
    memberLeft(*member);
    // A client that follows the host despawns nothing itself, as `networkDespawn` on the host does
    // it for all.
    if (playsAlone)
        spawner->despawn(member->peerId, member->deviceId);
    else if (Network->isServer())
        spawner->networkDespawn(member->peerId, member->deviceId);
    Audio->sound("loadout_tarrow_leave");
}

// Players who share an account are numbered. When one leaves, the others move up.
void RoomStage::updatePlayerNames() {
    for (auto& record : Level->loadout->tarrows) {
        record->playerName = Utils::getPlayerName(record->playerId, record->peerId, record->deviceId);
        if (record->tarrow) record->tarrow->updatePlayerName(nameTagOf(*record->tarrow));
    }
}
std::string RoomStage::nameTagOf(const Tarrow& tarrow) const {
    return Utils::getPlayerName(tarrow.playerId, tarrow.peerId, tarrow.deviceId);
}

void RoomStage::memberColoured(std::shared_ptr<Member> member) {
    for (auto& record : Level->loadout->tarrows) {
        // The search is by player and doesn't stop at the first match, unlike in `memberMoved`,
        // where peer and device name a single record.
        if (Utils::encodePlayerId(record->playerId) != member->playerId) continue;
        record->colorId = Utils::decodeColorId(member->colorId);
        if (record->tarrow) record->tarrow->setSkin(record->skinId, record->colorId);
    }
}

void RoomStage::memberMoved(int peerId, int oldDevice, int newDevice) {
    for (auto& record : Level->loadout->tarrows) {
        if (record->peerId != peerId || record->deviceId != oldDevice) continue;
        record->deviceId = newDevice;
        if (!record->tarrow) return;
        // Must be set before `giveKeys`, which makes the new keys from the Tarrow.
        record->tarrow->deviceId = newDevice;
        if (record->tarrow->isPlayedHere()) giveKeys(record->tarrow);
        return;
    }
}

// Sends a new client all Tarrows at their present places.
void RoomStage::sendStageSpawnPackets(int peerId) {
    // A record holds the place given at the spawn, and players have moved since. The places are
    // refreshed before the data for the new client are gathered.
    for (auto& record : Level->loadout->tarrows)
        if (record->tarrow) record->position = record->tarrow->position();
    remote(spawner, &TarrowSpawner::spawnInitial, TarrowSpawner::stageSpawnData()).to(peerId);
}

// ---- Tarrows of the members ----

void RoomStage::tarrowSpawned(Tarrow* tarrow) {
    tarrow->setAuthority(tarrow->peerId);
    tarrow->init();
    if (auto arms = tarrow->descendant<Tentacles>("Tentacles")) arms->gridAttachEnabled = true;
    if (tarrow->isPlayedHere()) giveKeys(tarrow);
    onTarrowsChanged();
}

// Sends no movement of a new Tarrow until the other machines have created it.
void RoomStage::tarrowReplaced(Tarrow* tarrow, Tarrow* old) {
    killTarrow(old);
    keepStill(tarrow);
}
void RoomStage::keepStill(Tarrow* tarrow) {
    constexpr double UNTIL_CREATED_SECONDS = 0.5;
    if (Network->isOfflineMode() || playsAlone) return;
    tarrow->synchronizer->paused = true;
    // The timer runs on the Tarrow and not on the stage, because its callback uses the Tarrow,
    // which may be removed within this half second.
    tarrow->after(UNTIL_CREATED_SECONDS, [tarrow] { tarrow->synchronizer->paused = false; });
}

TarrowInputProcessor* RoomStage::keysOf(const Tarrow* tarrow) const {
    // The list also holds other kinds of input processors, hence the cast.
    for (auto& input : inputs)
        if (auto keys = as<TarrowInputProcessor>(input.get()); keys && keys->tarrow == tarrow) return keys;
    return nullptr;
}
void RoomStage::giveKeys(Tarrow* tarrow) {
    // The former keys go first, or two processors would steer one Tarrow after a change of device.
    if (auto former = keysOf(tarrow)) former->desintegrate();
    auto keys = TarrowInputProcessor::makeFor(tarrow, true);
    keys->usesAfter = USE_DELAY_SECONDS;
    keys->integrate(this);
}
// Can be reached twice for one Tarrow, for example when it is replaced and then unregistered. The
// second call finds no keys and skips `kill`. While the stage ends, subclasses aren't told and no
// names are renewed.
void RoomStage::killTarrow(Tarrow* tarrow) {
    if (auto keys = keysOf(tarrow)) keys->desintegrate();
    if (!tarrow->killed) tarrow->kill();
    if (stageEnding) return;
    onTarrowsChanged();
    later([this] { updatePlayerNames(); }); // later, when the list of members is up to date again
}

void RoomStage::frame(double) {
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        auto area = tarrow->child("UseArea");
        auto reach = area ? area->child<Shape>() : nullptr;
        // Above ground `y` is negative: at -5 the radius is 22, at 0 or deeper it is 1. It is
        // checked each frame, as a Tarrow can cross the surface at any time, but the shape is set
        // only when the radius differs.
        double radius = tarrow->position().y < 0 ? REACH_ABOVE_GROUND : REACH_BELOW_GROUND;
        if (reach && reach->radius() != radius) reach->setCircle(radius);
    }
}
