#include "systems/network/Network.h"
#include "engine/net/Net.h"
#include "engine/render/Window.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/data/DataSynchronizer.h"
#include "systems/network/Chunker.h"
#include "systems/network/Discovery.h"
#include "systems/network/Lobby.h"
#include "systems/network/PlayerNews.h"
#include "systems/network/Rights.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include <algorithm>
#include <cmath>

REGISTER(NetworkService, c) {
    using N = NetworkService;
    // Calls for joining a session.
    constexpr size_t LONGEST_MOD_LIST_BYTES = 100'000;
    c.remote("client_handshake_request", &N::clientHandshakeRequest, FromAnyone)
        .remote("finish_show_crossplay_system_popup", &N::finishShowCrossplaySystemPopup, FromAnyone)
        .remote("set_handshake_info", &N::setHandshakeInfo, FromAnyone)
        .remote("remote_accept_handshake", &N::remoteAcceptHandshake, FromHost)
        .accepts(tickNumber)
        .remote("remote_reject_handshake", &N::remoteRejectHandshake, FromHost)
        .remote("remote_mods_mismatch", &N::remoteModsMismatch, FromHost)
        .accepts(longest(LONGEST_MOD_LIST_BYTES))
        .remote("remote_show_crossplay_system_popup", &N::remoteShowCrossplaySystemPopup, FromHost);
    // Calls that tell the states of peers.
    constexpr Limit onePerPlayer = longest(Const::MAX_NMB_OF_PLAYERS);
    c.remote("set_connection_state", &N::setConnectionState, FromMember)
        .accepts(between(0, CONNECTION_STATES - 1))
        .remote("connect_state_update", &N::connectStateUpdate, FromHost)
        .remote("finish_device_selection", &N::finishDeviceSelection, FromMember)
        .accepts(onePerPlayer, onePerPlayer, usualLimit, usualLimit, onePerPlayer, onePerPlayer)
        .remote("set_viewport_sizes", &N::setViewportSizes, FromMember)
        .accepts(onePerPlayer);
    // Calls that bring data from the host.
    c.remote("remote_start_stage", &N::remoteStartStage, FromHost)
        .remote("remote_full_data_sync", &N::remoteFullDataSync, FromHost)
        .remote("remote_sync_ticks", &N::remoteSyncTicks,
                FromHost | Unreliable) // unreliable, as a tick that is sent again would be outdated
        .accepts(tickNumber)
        .remote("remote_set_map_data", &N::remoteSetMapData, FromHost)
        .remote("remote_set_landmark_data", &N::remoteSetLandmarkData, FromHost)
        .remote("remote_set_upgrade_data", &N::remoteSetUpgradeData, FromHost)
        .remote("remote_set_gadgets", &N::remoteSetGadgets, FromHost)
        .remote("remote_set_tile_state_data", &N::remoteSetTileStateData, FromHost)
        .remote("remote_set_chamber_ids", &N::remoteSetChamberIds, FromHost)
        .remote("remote_set_run_stats", &N::remoteSetRunStats, FromHost)
        .remote("remote_reject_due_game_end", &N::remoteRejectDueGameEnd, FromHost)
        .remote("team_empty_close", &N::teamEmptyClose, FromHost);
}

namespace {
const std::string TITLE = "stages/title/title", LOADING = "stages/client/loading",
                  LANDING = "stages/landing/landing", LOADOUT = "stages/loadout/multiplayerloadout";
constexpr int64_t TICKS_BETWEEN_SYNCS = 60;
constexpr double REQUEST_WITHIN_SECONDS = 10; // time for a new connection to ask to join
constexpr double LEAST_VIEW_SIDE = 10, LARGEST_VIEW_SIDE = 20'000;

Log& log() { return Program::current->log; }
void showRole(const std::string& role) { // shows host or client in the window's title, for developers
    Window& window = Program::current->room<Window>();
    if (GameWorld->devMode) window.setTitle("Kolv" + role);
}
auto withId(int peerId) {
    return [peerId](auto& client) { return client->peerId == peerId; };
}
// Tells a client to leave its stage. The client gets no more updates there, as those of the next run don't
// fit its level.
void callAway(Client& client) {
    client.connectionState = STAGE_TRANSITION;
    client.startStage(LOADING);
}
} // namespace

void NetworkService::onBuilt() {
    setPriority(255); // runs last, so that packets contain the results of this step
    setStepping(false);
    chunker = add(make<Chunker>());
    chunker->setName("chunker");
    net().peerJoined.connect(this, &NetworkService::peerJoined);
    net().peerLeft.connect(this, &NetworkService::peerLeft);
    net().connected.connect(this, &NetworkService::connected);
    net().hostGone.connect(this, &NetworkService::hostGone);
    net().isMember = [this](int peerId) { return std::ranges::any_of(clients, withId(peerId)); };
}

// ---- this peer and the others ----

bool NetworkService::isNetworkReady() const {
    return Platform->isNetworkAvailable() && CloudServices->isInitialized();
}

void NetworkService::setMultiplayerMode(MultiplayerMode mode) {
    multiplayerMode = mode;
    if (GameWorld->devMode) log().info("multiplayer mode set to " + std::to_string(mode));
}
int NetworkService::peerId() const { return net().ownId(); }
bool NetworkService::isServer() const { return net().isHost(); }
double NetworkService::timeout() const { return GameWorld->devMode ? TIMEOUT_DEV : TIMEOUT; }

Client* NetworkService::getClient(int peerId) const {
    auto found = std::ranges::find_if(clients, withId(peerId));
    if (found != clients.end()) return found->get();
    log().error("Don't have client for peer_id " + std::to_string(peerId));
    return nullptr;
}
std::vector<int> NetworkService::peersIn(ConnectionStates states) const {
    std::vector<int> peers;
    for (auto& client : clients)
        if (states.has(client->connectionState)) peers.push_back(client->peerId);
    return peers;
}
bool NetworkService::allClientsIn(ConnectionStates states) const {
    return std::ranges::all_of(clients, [&](auto& client) { return states.has(client->connectionState); });
}
bool NetworkService::senderControls(std::string_view playerId) const {
    int sender = net().sender();
    if (sender == peerId() || sender == HOST) return true;
    if (Tarrow* tarrow = Tarrows->getTarrow(playerId)) return tarrow->peerId == sender;
    auto member = Lobby->getMemberByPlayerId(playerId);
    return member && member->peerId == sender;
}

// Sends to other clients first, then to the host, and runs the call here last: calls that result from it may
// not arrive earlier.
void NetworkService::rpcForStates(const Call& call, ConnectionStates states, bool hereToo) const {
    if (localConnectionState == DEVICE_SELECTION_CLIENT_ONLY) states = {}; // no other peer has this stage
    auto peers = peersIn(states);
    std::ranges::stable_partition(peers, [](int peer) { return peer != HOST; });
    if (hereToo) peers.push_back(peerId());
    call.to(peers);
}

// ---- the tick ----

void NetworkService::physicsStep(double) {
    ++tickCount;
    if (!waitingForLevel.empty()) tellLevel();
    // Clients take over the host's tick once a second: else one long frame would delay remote movement for
    // the rest of the run.
    if (tickCount % TICKS_BETWEEN_SYNCS == 0 && isServer())
        remote(this, &NetworkService::remoteSyncTicks, tickCount).to(peersIn(SYNC_STATES));
    int64_t frame = int64_t(Program::current->frames);
    if (std::exchange(tickProcessFrame, frame) != frame) networkTick(tickCount);
}
// The tick also counts steps that this machine has skipped in a long frame, as other machines have made them.
void NetworkService::frame(double dt) {
    double passed = dt / Program::current->timeScale;
    tickCount += std::max(int64_t(passed / STEP) - MOST_STEPS_PER_FRAME, int64_t(0));
}

// ---- a session begins ----

bool NetworkService::createEnetHost() {
    log().warn("Starting IP Server");
    if (!host(enetHost(ENET_LISTEN_PORT), ONLINE_ENET)) return false;
    Discovery->startDiscoveryServer();
    return true;
}
bool NetworkService::host(std::unique_ptr<Transport> transport, MultiplayerMode mode) {
    forgetOthers();
    setMultiplayerMode(mode);
    if (auto fault = net().open(std::move(transport)); fault != NetFault::None) {
        displayError(std::string("hosting failed: ") + toText(fault), "multiplayer.error.lobby.host");
        return false;
    }
    showRole(" [HOST]");
    Data->trackChanges();
    tickCount = 0;
    setStepping(true);
    Discovery->stopDiscovering();
    return true;
}

void NetworkService::createEnetClient(const std::string& address, int port) {
    log().warn("Connecting to IP Server: " + address + ":" + std::to_string(port));
    join(enetClient(address, port), ONLINE_ENET);
}
// A failed connection isn't reported to the player at once: the loading stage gives up after `timeout`.
void NetworkService::join(std::unique_ptr<Transport> transport, MultiplayerMode mode) {
    forgetOthers();
    setMultiplayerMode(mode);
    StageManager->startStage(LOADING);
    if (auto fault = net().open(std::move(transport)); fault != NetFault::None)
        log().error(std::string("joining failed: ") + toText(fault));
    showRole(" [CLIENT]");
    setStepping(true);
    Discovery->stopDiscovering();
}

// ---- other peers join and leave ----

void NetworkService::peerJoined(int peerId) {
    if (isClient()) return void(clients.push_back(std::make_shared<Client>(peerId)));
    newcomers.push_back(std::make_shared<Client>(peerId, HANDSHAKE));
    after(REQUEST_WITHIN_SECONDS, [this, peerId] { cutOffIfSilent(peerId); });
}

void NetworkService::connected() {
    if (!StageManager->isInLoading() && StageManager->pendingStageName != LOADING)
        StageManager->startStage(LOADING);
    Lobby->resetState();
    Level->loadout->tarrows.clear();
    sendHandshakeRequest();
}

void NetworkService::peerLeft(int peerId) {
    std::erase_if(newcomers, withId(peerId));
    if (!std::erase_if(clients, withId(peerId))) return;
    PlayerNews->peerLeft(peerId);
    log().info("Remove client " + std::to_string(peerId));
    chunker->forget(peerId);
    Data->synchronizer->forget(peerId);
    if (isServer()) {
        Tarrows->unregisterRemoteTarrows(peerId);
        Lobby->removeFromPeer(peerId);
    }
    clientLeft(peerId);
}
void NetworkService::hostGone() { closeSession("multiplayer.error.disconnected", true); }

// ---- a session ends ----

void NetworkService::forgetOthers() {
    for (auto& client : clients) Data->synchronizer->forget(client->peerId);
    clients.clear();
    newcomers.clear();
    waitingForLevel.clear();
    isLetIn = false;
    chunker->reset();
}

// Packets that were already sent still arrive. A client stays one until its stage has faded out: as a host it
// would go on with the run, perhaps without all of its data.
void NetworkService::leaveNet() {
    Stage* stage = StageManager->currentStage;
    if (!stage || StageManager->isInLoading()) return net().close();
    net().leave();
    stage->ended.connect(this, [] {
        if (net().kind() == TransportKind::Offline) net().close(); // unless another session has begun
    });
}

void NetworkService::resetSessionState(bool kicked) {
    if (!kicked) {
        PlayerNews->sayGoodbye();
        for (auto& member : std::vector(Lobby->members))
            if (member->peerId == peerId())
                rpcServer(
                    remote(Lobby.get(), &LobbyService::remove, member->deviceId, Tarrows->local.getCount()));
    }
    Lobby->resetState();
    leaveNet();
    forgetOthers();
    Data->stopTracking();
    Platform->leaveLobby();
    showRole("");
    GameWorld->clientUpgradePending = false; // the host's answer to a purchase won't come any more
    SaveGame->currentLoadingSavegame = false;
    Discovery->stopDiscoveryServer();
}

// Only shows the first message, as a failing session may report several.
void NetworkService::closeSession(std::string message, bool kicked, std::string additional) {
    if (std::exchange(closing, true)) return;
    bool wasJoining = isOnWayIn();
    resetSessionState(kicked);
    leaveForTitle(message, additional, wasJoining);
}
Task NetworkService::leaveForTitle(std::string message, std::string additional, bool wasJoining) {
    if (!StageManager->isInLoading() && StageManager->pendingStageName != LOADING)
        StageManager->startStage(LOADING);
    co_await until([] { return StageManager->isInLoading(); });
    SaveGame->loadRollingMetaState(); // back to the player's own progress
    StageManager->startStage(TITLE,
                             {message.empty() ? "" : Const::SHOW_MESSAGE, message, additional, wasJoining});
    co_await until([] { return !StageManager->isTitleStagePending(); });
    closing = false;
}
void NetworkService::displayError(const std::string& error, const std::string& message) {
    log().error(error);
    closeSession(message, false, GameWorld->devMode ? "ERROR: " + error : "");
}

void NetworkService::networkTeamEmptyClose() {
    if (isServer()) remote(this, &NetworkService::teamEmptyClose).toAll();
    teamEmptyClose();
}

// ---- the host leads all players to another stage ----

void NetworkService::returnPartyToLoadout() {
    for (auto& client : clients) callAway(*client);
    StageManager->startStage(LOADOUT);
}

void NetworkService::restartRun() {
    Lobby->seatEverybody();
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Level->loadout->asLoadoutWithTemplates();
    if (GameWorld->buildType == Const::EXHIBITION) start->tileDataPresetId = "Exhibition";
    Level->randomizeSeed();
    for (auto& client : clients)
        if (client->isInDeviceSelectionScreen()) // the client was joining the run that has ended
            client->sessionEnded();
        else
            callAway(*client);
    StageManager->startStage(LANDING, {start, {true}});
}

// ---- what each player sees ----

void NetworkService::networkMainWindowSizeChanged(const std::map<std::string, Vec2>& sizes) {
    Dict all;
    for (auto& [playerId, size] : sizes) all.set(playerId, size);
    setViewportSizes(all);
    if (isClient()) remote(this, &NetworkService::setViewportSizes, all).toHost();
}
void NetworkService::setViewportSizes(Dict sizes) {
    for (auto& [playerId, value] : sizes) {
        Vec2 size = value.vec2();
        if (!size.isFinite() || std::min(size.x, size.y) < LEAST_VIEW_SIDE)
            continue; // the window is being minimised
        bool isPlayed = Tarrows->getTarrow(playerId.text()) || Lobby->getMemberByPlayerId(playerId.text());
        if (!isPlayed) continue; // the player has left or chosen another Tarrow since the size was sent
        if (std::max(size.x, size.y) > LARGEST_VIEW_SIDE || !senderControls(playerId.text()))
            net().refuse("a view size", "not its to set");
        else
            viewportSizesByPlayerId[playerId.text()] = size;
    }
}
double NetworkService::getDropSyncDistance(const std::string& playerId) const {
    auto known = viewportSizesByPlayerId.find(playerId);
    if (known == viewportSizesByPlayerId.end()) return 2000;
    return std::max(known->second.x, known->second.y) / 2 + 200;
}
