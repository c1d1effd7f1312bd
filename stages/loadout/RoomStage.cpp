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
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(RoomStage, c) {
    // The name may have any length, as `Lobby` shortens it.
    c.remote("addMember", &RoomStage::addMember, FromMember)
        .accepts(between(ANY_DEVICE, 127), usualLimit, usualLimit, usualLimit, unlimited)
        .onlyIf(&RoomStage::isHost)
        .remote("rejectNewDevice", &RoomStage::rejectNewDevice, FromHost);
}

namespace {
constexpr double MUTED_SECONDS = 0.1;
constexpr double USE_DELAY_SECONDS = 0.3; // the key that led here must not use a panel as well
constexpr double ARRIVAL_DISTANCE = 10;   // scatters players who arrive together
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
}
void RoomStage::onEnter() { Level->stage = this; }

void RoomStage::beforeReady() {
    Audio->muteSoundAndUI();
    spawner->spawned.connect(this, &RoomStage::tarrowSpawned);
    spawner->tarrow_replaced.connect(this, &RoomStage::tarrowReplaced);
    spawner->tarrow_removed.connect(this, [](Tarrow* tarrow) { Tarrows->unregisterTarrow(tarrow); });
    Tarrows->tarrow_unregistered.connect(this, &RoomStage::killTarrow);
    Lobby->member_added.connect(this, &RoomStage::spawnMember);
    Lobby->member_removed.connect(this, &RoomStage::memberRemoved);
    Lobby->member_color_updated.connect(this, &RoomStage::memberColoured);
    Lobby->member_device_updated.connect(this, &RoomStage::memberMoved);
}

void RoomStage::putUp() {
    Style->additionalPalettes.clear();
    Style->setPalette("palette_1_1");
    Level->viewports = viewports;
    viewports->addElement(MAP);
    Level->map = MAP;
    Level->drops = as<Drops>(MAP->drop_system);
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

// Drawn from the seed, so that all machines show the same plants.
void RoomStage::decorate() {
    constexpr double SHARE_OF_PLANTS = 0.7;
    MAP->decorations()->runDecoration();
    Random dice{uint64_t(Level->levelSeed)};
    tree().each<Node2D>("decoration", [&](Node2D& each) { each.setVisible(dice.real() < SHARE_OF_PLANTS); });
}

void RoomStage::beforeStart() {
    after(MUTED_SECONDS, [] { Audio->unmuteSoundAndUI(); });
    if (playsAlone) return Network->update_local_connection_state(DEVICE_SELECTION_CLIENT_ONLY);
    auto takePart = [this] { Network->update_local_connection_state(spawner->get_sync_connection_state()); };
    Network->update_local_connection_state(spawner->get_spawn_connection_state());
    if (Network->is_server())
        takePart();
    else
        spawner->initial_spawned.connect(this, takePart);
}

void RoomStage::beforeEnd() {
    Super::beforeEnd();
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
void RoomStage::openOverAll(Node* popup) { canvas->add_popup(popup); }
void RoomStage::openOver(Node* popup, const Tarrow* tarrow) {
    auto view = viewports->getViewportContainer(tarrow);
    if (!view) return openOverAll(popup);
    PlayerCanvas* player = view->getPlayerUICanvas();
    player->getHud()->hide(); // no ore, health or waves to show
    player->show();
    player->updateScaling();
    player->add_popup(popup);
}

void RoomStage::pause(bool byPlayer) {
    if (Tarrows->isMultiplayer()) return;
    pausedByPlayer = byPlayer;
    GameWorld->pause();
}
void RoomStage::unpause(bool) {
    pausedByPlayer = false;
    GameWorld->unpause();
}

// ---- devices ----

bool RoomStage::isHost() const { return Network->is_server(); }
bool RoomStage::hearsEachDevice() const { return GameWorld->isSplitScreen(); }
// Must come before any player has keys: an input processor below a player's keys hears only that player.
void RoomStage::letIn() {
    auto present = Lobby->members;
    loadoutInputProcessor = make<MultiplayerLoadoutInputProcessor>();
    loadoutInputProcessor->integrate(this);
    if (hearsEachDevice()) {
        loadoutInputProcessor->new_device_detected.connect(this, &RoomStage::addNewDevice);
        loadoutInputProcessor->joystick_disconnected.connect(this, &RoomStage::deviceGone);
    } else
        addNewDevice(ANY_DEVICE);
    if (!Network->is_server()) return;
    for (auto& member : present) spawnMember(member);
    for (auto& client : Network->clients) invite(*client);
}

std::pair<std::string, std::string> RoomStage::accountOf(int device_id) {
    if (BuildCustomization->has_feature("enable_multiple_local_account"))
        return {Platform->get_user_id_per_device_id(device_id),
                Platform->get_username_per_device_id(device_id)};
    return {Platform->get_user_id(), Platform->get_username()};
}

void RoomStage::addNewDevice(int device_id) {
    if (stage_ending || Lobby->get_member(Network->peerId(), device_id)) return;
    auto [userId, userName] = accountOf(device_id);
    ask(remote(this, &RoomStage::addMember, device_id, CloudServices->get_entity_id(),
               Platform->get_platform_id(), userId, userName));
}
void RoomStage::ask(const Call& call) const { playsAlone ? call.here() : call.toHost(); }
void RoomStage::addMember(int device_id, std::string cloud_id, std::string platform_id,
                          std::string platform_user_id, std::string platform_user_name) {
    int peer = net().sender();
    if (!canAddNewDevice(peer)) return remote(this, &RoomStage::rejectNewDevice, device_id).to(peer);
    Lobby->add(peer, device_id, cloud_id, platform_id, platform_user_id, platform_user_name,
               numberOfNewPlayer(), !playsAlone);
}
bool RoomStage::canAddNewDevice(int peerId) const {
    auto ofPeer = std::ranges::count(Lobby->members, peerId, [](auto& member) { return member->peer_id; });
    return Lobby->can_add_new_member() && ofPeer < MOST_LOCAL_PLAYERS;
}
void RoomStage::rejectNewDevice(int device_id) { // the next press on this device asks again
    if (loadoutInputProcessor) loadoutInputProcessor->unregisterDevice(device_id);
}

void RoomStage::deviceGone(int device_id) {
    if (stage_ending || !Lobby->get_member(Network->peerId(), device_id)) return;
    if (!playsAlone)
        return remote(Lobby.get(), &LobbyService::remove, device_id, int(Tarrows->local.getCount())).toHost();
    auto member = Lobby->get_member(Network->peerId(), device_id);
    memberRemoved(member);
    std::erase(Lobby->members, member);
}

// ---- members ----

Vec2 RoomStage::spawnPlace() const { return child<Node2D>("TarrowSpawnPosition")->position(); }
Vec2 RoomStage::startPosition() const {
    return spawnPlace() + Vec2(1, 1).rotated(Program::current->random.real(-PI, PI)) * ARRIVAL_DISTANCE;
}

void RoomStage::spawnMember(std::shared_ptr<Member> member) {
    if (stage_ending) return;
    if (!Level->loadout->tarrows.empty()) Audio->sound("loadout_tarrow_join");
    auto record = recordOf(*member);
    record->playerId = Utils::decode_player_id(member->player_id);
    record->playerName = Utils::get_player_name(record->playerId, member->peer_id, member->device_id);
    record->deviceId = member->device_id;
    record->peerId = member->peer_id;
    record->teamId = Utils::decode_team_id(member->team_id);
    record->platformId = member->platform_user_id;
    record->cloudId = member->cloud_id;
    record->position = startPosition();
    Lobby->send_lobby_update();
    playsAlone ? spawner->spawn(record) : spawner->network_spawn(*record);
}

void RoomStage::memberRemoved(std::shared_ptr<Member> member) {
    if (stage_ending) return;
    if (member->peer_id == Network->peerId()) rejectNewDevice(member->device_id);
    memberLeft(*member);
    if (playsAlone)
        spawner->despawn(member->peer_id, member->device_id);
    else if (Network->is_server())
        spawner->network_despawn(member->peer_id, member->device_id);
    Audio->sound("loadout_tarrow_leave");
}

// Players who share an account are numbered. When one leaves, the others move up.
void RoomStage::updatePlayerNames() {
    for (auto& record : Level->loadout->tarrows) {
        record->playerName = Utils::get_player_name(record->playerId, record->peerId, record->deviceId);
        if (record->tarrow) record->tarrow->updatePlayerName(record->playerName);
    }
}

void RoomStage::memberColoured(std::shared_ptr<Member> member) {
    for (auto& record : Level->loadout->tarrows) {
        if (Utils::encode_player_id(record->playerId) != member->player_id) continue;
        record->colorId = Utils::decode_color_id(member->color_id);
        if (record->tarrow) record->tarrow->setSkin(record->skinId, record->colorId);
    }
}

void RoomStage::memberMoved(int peerId, int oldDevice, int newDevice) {
    for (auto& record : Level->loadout->tarrows) {
        if (record->peerId != peerId || record->deviceId != oldDevice) continue;
        record->deviceId = newDevice;
        if (!record->tarrow) return;
        record->tarrow->deviceId = newDevice;
        if (record->tarrow->isPlayedHere()) giveKeys(record->tarrow);
        return;
    }
}

// Sends a new client all Tarrows at their present places.
void RoomStage::sendStageSpawnPackets(int peerId) {
    for (auto& record : Level->loadout->tarrows)
        if (record->tarrow) record->position = record->tarrow->position();
    remote(spawner, &TarrowSpawner::spawn_initial, TarrowSpawner::stageSpawnData()).to(peerId);
}

// ---- their Tarrows ----

void RoomStage::tarrowSpawned(Tarrow* tarrow) {
    tarrow->setAuthority(tarrow->peerId);
    tarrow->init();
    if (auto arms = tarrow->descendant<Tentacles>("Tentacles")) arms->grid_attach_enabled = true;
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
    if (Network->is_offline_mode() || playsAlone) return;
    tarrow->synchronizer->paused = true;
    tarrow->after(UNTIL_CREATED_SECONDS, [tarrow] { tarrow->synchronizer->paused = false; });
}

TarrowInputProcessor* RoomStage::keysOf(const Tarrow* tarrow) const {
    for (auto& input : inputs)
        if (auto keys = as<TarrowInputProcessor>(input.get()); keys && keys->tarrow == tarrow) return keys;
    return nullptr;
}
void RoomStage::giveKeys(Tarrow* tarrow) {
    if (auto former = keysOf(tarrow)) former->desintegrate();
    auto keys = TarrowInputProcessor::makeFor(tarrow, true);
    keys->usesAfter = USE_DELAY_SECONDS;
    keys->integrate(this);
}
void RoomStage::killTarrow(Tarrow* tarrow) {
    if (auto keys = keysOf(tarrow)) keys->desintegrate();
    if (!tarrow->killed) tarrow->kill();
    if (stage_ending) return;
    onTarrowsChanged();
    later([this] { updatePlayerNames(); }); // later: the new list of members arrives with this call
}

void RoomStage::frame(double) {
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        auto area = tarrow->child("UseArea");
        auto reach = area ? area->child<Shape>() : nullptr;
        double radius = tarrow->position().y < 0 ? REACH_ABOVE_GROUND : REACH_BELOW_GROUND;
        if (reach && reach->radius() != radius) reach->setCircle(radius);
    }
}
