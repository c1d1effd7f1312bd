#include "stages/deviceselection/DeviceSelectionStage.h"
#include "content/map/Map.h"
#include "content/map/tile/Tiles.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowSpawner.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/view/Viewports.h"
#include "engine/core/Text.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "stages/deviceselection/MoveableDevice.h"
#include "stages/loadout/LoadoutChoice.h"
#include "stages/loadout/MapPiece.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(DeviceSelectionStage, c) {
    using S = DeviceSelectionStage;
    c.remote("updateTarrowChoices", &S::updateTarrowChoices, FromHost)
        .remote("serverChangeTarrow", &S::serverChangeTarrow, FromMember)
        .accepts(sendersPlayer)
        .onlyIf(&S::isHost)
        .remote("cancelTarrowSelection", &S::cancelTarrowSelection, FromMember)
        .accepts(sendersPlayer)
        .onlyIf(&S::isHost)
        .remote("serverStartRunSelected", &S::serverStartRunSelected, FromMember)
        .onlyIf(&S::isHost);
}

namespace {
constexpr int FIRST_MARKER_NUMBER = 101; // lower player numbers belong to the Tarrows of the run

std::string keyOf(const Tarrow& tarrow) {
    return Utils::get_peer_device_composite_key(tarrow.peerId, tarrow.deviceId);
}
std::shared_ptr<LoadoutTarrow> templateOf(std::string_view playerId) {
    auto& known = Level->loadout->tarrowTemplates;
    auto found = std::ranges::find(known, playerId, &LoadoutTarrow::playerId);
    return found == known.end() ? nullptr : (*found)->duplicate();
}

// Properties of the Tarrows in this room. The upgrades of the saved run don't count here, and a client may
// not have the run's properties at all.
using Setting = std::pair<std::string_view, Value>;
const Setting SETTINGS[] = {{"tarrow.speedbuff", 0.0},
                            {"tarrow.drillbuff", 0.0},
                            {"tarrow.zoominmine", 0.0},
                            {"tarrow.additionalupwardsspeed", 0.0},
                            {"tarrow1.drillstrength", 2},
                            {"tarrow1.maxspeed", 180},
                            {"tarrow1.slowdownrecovery", 4},
                            {"tarrow1.acceleration", 5},
                            {"tarrow1.deceleration", 4},
                            {"tarrow1.speedlosspercarry", 4},
                            {"tarrow1.jetpackstage", 0},
                            {"tarrow1.tileknockback", 7},
                            {"tarrow1.tilehitcooldown", 0.35},
                            {"tarrow1.hardtilesmodifier", 1.0},
                            {"tarrow1.destroyindestructibletiles", false},
                            {"tarrow2.maxspeed", 200},
                            {"tarrow2.acceleration", 110},
                            {"tarrow2.deceleration", 5},
                            {"tarrow2.minspeed", 1.0},
                            {"tarrow2.totalspheres", 1},
                            {"tarrow2.spherereload", 10.0},
                            {"tarrow2.directminingdamage", 0.4},
                            {"tarrow2.directmininghardness", 1.0},
                            {"tarrow2.directminingstage", 1},
                            {"tarrow2.spherebasedamage", 1.2},
                            {"tarrow2.spherefractiondamage", 0.03},
                            {"tarrow2.spherebaselifetime", 9.0},
                            {"tarrow2.sphereadditionalfirsthitdamage", 2.0},
                            {"tarrow2.spherespeed", 200.0},
                            {"tarrow2.actioncooldown", 0.0},
                            {"tarrow2.actionstage", 0},
                            {"tarrow2.spheresplit", false},
                            {"tarrow2.splitlifetime", 0.0},
                            {"tarrow2.explodespheres", false},
                            {"tarrow2.explodespheresradius", 0.0},
                            {"tarrow2.reflectsphere", false},
                            {"tarrow2.reflectspeed", 0.0},
                            {"tarrow2.reflectnexthitdamage", 0.0},
                            {"tarrow2.reflectlifetime", 0.0},
                            {"tarrow2.bundleduration", 15.0},
                            {"tarrow2.bundlespeed", 30.0},
                            {"tarrow2.bundlestopcenter", false},
                            {"tarrow2.bundleguide", false},
                            {"tarrow2.pinballdestroyadjacenttiles", false},
                            {"tarrow2.bundlecentralmarker", false},
                            {"tarrow4.movespeed", 300}};
void setUp(const std::string& playerId, std::string_view techId) {
    for (auto& [key, value] : SETTINGS)
        if (key.starts_with("tarrow.") || key.starts_with(techId))
            Network->is_server() ? Data->apply(playerId + ".", key, value)
                                 : Data->server_apply(playerId + "." + std::string(key), value);
}
} // namespace

// ---- the room ----

void DeviceSelectionStage::onBuilt() {
    Super::onBuilt();
    startArea = descendant<StartRunArea>("StartRunChoiceGroup");
}

void DeviceSelectionStage::beforeReady() {
    Super::beforeReady();
    startArea->select.connect(this, [this] {
        playsAlone ? clientStartRunSelected()
                   : Network->rpc_server(remote(this, &DeviceSelectionStage::serverStartRunSelected));
    });
    Data->full_sync_received.connect(this, [] { // the host's properties overwrite those of this room
        for (Tarrow* tarrow : Tarrows->getAll()) setUp(tarrow->playerId, tarrow->techId);
    });
}

void DeviceSelectionStage::build(const StageData& data) {
    MapPiece::stack(grid, "stages/deviceselection/TileDataDeviceSelection");
    if (Network->is_client() && !takeOver(data))
        return Network->display_error("Invalid data sent to DeviceSelectionStage.",
                                      "multiplayer.error.connection");
    GameWorld->prepareCleanData();
    if (Network->is_server()) Data->apply("map.tileHealthMultiplierPerLayer", 1);
    putUp();
    viewports->addElement(child<Node2D>("Panels"));
    GameWorld->setShowMouse(false);
    layOut(grid, {0, 3});
    Audio->startIntro();
    startArea->clientOnlyMode = playsAlone;
    spawner->hasAll = playsAlone;
    showTemplates();
    // If several players shared this machine in the saved run, each needs a device of their own.
    auto isOurs = [](auto& known) { return known->platformId == Platform->get_user_id(); };
    if (Network->is_server() && std::ranges::count_if(Level->loadout->tarrowTemplates, isOurs) > 1)
        Options->enableSplitScreen = true;
    Level->loadout->tarrows.clear();
    updateTarrowChoices(claimsToSend());
    if (Lobby->members.empty())
        viewports->showPlace(spawnPlace(), 4); // without any player there is no camera yet
    letIn();
}

bool DeviceSelectionStage::takeOver(const StageData& data) {
    auto loadout = Loadout::from_bytes(data.value(1).bytes());
    if (!loadout) return false;
    Level->loadout = loadout;
    loadout->loadout_tarrows_from_bytes(data.value(2).bytes());
    for (auto& [key, player] : data.value(0).dict()) playerIdByPeerDeviceId[key.text()] = player.text();
    playsAlone = bool(data.value(3));
    GameWorld->unlocks->deserialize(data.value(4).dict());
    for (auto& [layer, cells] : data.value(5).dict())
        if (!grid.set_layer_data(layer.as<int>(), cells.as<std::vector<int32_t>>())) return false;
    return true;
}

void DeviceSelectionStage::beforeEnd() {
    Super::beforeEnd();
    if (!startedRun && !playsAlone && Network->is_server()) SaveGame->continue_loading_save(true);
}

void DeviceSelectionStage::invite(const Client& client) {
    client.start_stage("stages/deviceselection/deviceselection",
                       {claimsToSend(), Level->loadout->to_bytes(),
                        Level->loadout->loadout_tarrows_to_bytes(), false, GameWorld->unlocks->serialize(),
                        MAP->getMapData()});
}
void DeviceSelectionStage::catchUp(const Client& client) {
    MAP->tiles_node->network_tiles_to_destroy(client.peer_id);
    remote(this, &DeviceSelectionStage::updateTarrowChoices, claimsToSend()).to(client.peer_id);
}

// ---- the choices ----

void DeviceSelectionStage::showTemplates() {
    std::set<std::string> teams;
    for (auto& known : Level->loadout->tarrowTemplates) teams.insert(known->teamId);
    descendant<Control>("OneTeamContainer")->setVisible(teams.size() < 2);
    descendant<Control>("TwoTeamsContainer")->setVisible(teams.size() > 1);
    for (auto& known : Level->loadout->tarrowTemplates) {
        std::string path =
            "content/tarrow/" + known->tarrowId + "/spriteframes-" + known->skinId + "-" + known->colorId;
        if (!Utils::is_plain_id(known->tarrowId) || !Texture::exists(path)) {
            Logger->error("skin does not exist, cannot offer to play tarrow", "DeviceSelectionStage", path);
            continue;
        }
        auto choice = makeScene<LoadoutChoice>("stages/loadout/LoadoutChoice");
        choice->setMinSize({200, 0});
        choice->takesHolds = true;
        std::string icon = "content/icons/loadout_" + known->tarrowId;
        if (Texture::exists(icon + "-" + known->skinId)) icon += "-" + known->skinId;
        choice->setChoice("", known->playerId,
                          Texture::exists(icon) ? Texture::load(icon) : Shared<Texture>());
        choice->setChoiceNoTr(GamerTagLabel::shown(known->playerName));
        choice->select.connect(this,
                               [this, id = known->playerId](Tarrow* tarrow) { changeTarrow(tarrow, id); });
        std::string grid = teams.size() > 1 ? upperCamel(known->teamId) : "AllTeams";
        descendant("GridContainer" + grid)->add(choice);
        containerByPlayerId[known->playerId] = choice;
    }
    descendant<LoadoutChoice>("CancelTarrowLoadoutChoice")->setChoice("deviceselection.back", "back", {});
    descendant<LoadoutChoice>("CancelTarrowLoadoutChoice")->select.connect(this, [this](Tarrow* tarrow) {
        on_cancel_tarrow_select(tarrow);
    });
    Style->init(descendant("Panels"));
    onLocaleChanged();
}
void DeviceSelectionStage::onLocaleChanged() {
    for (auto number : {"1", "2"})
        descendant<Label>(std::string("LabelTeam") + number)
            ->setText(formatted(translated("loadout.team"), number));
}

Dict DeviceSelectionStage::claimsToSend() const {
    Dict claims;
    for (auto& [key, player] : playerIdByPeerDeviceId) claims.set(key, player);
    return claims;
}
void DeviceSelectionStage::updateTarrowChoices(Dict claims) {
    playerIdByPeerDeviceId.clear();
    for (auto& [key, player] : claims) playerIdByPeerDeviceId[key.text()] = player.text();
    for (auto& [player, choice] : containerByPlayerId)
        choice->set_enabled(std::ranges::none_of(playerIdByPeerDeviceId,
                                                 [&](auto& claim) { return claim.second == player; }));
    updateStartRunButton();
}
void DeviceSelectionStage::tellClaims() {
    auto call = remote(this, &DeviceSelectionStage::updateTarrowChoices, claimsToSend());
    playsAlone ? call.here() : Network->rpc_for_states(call, spawner->get_connection_states(), HERE_TOO);
}
bool DeviceSelectionStage::isClaimed(const Tarrow& tarrow) const {
    return playerIdByPeerDeviceId.contains(keyOf(tarrow));
}

// ---- markers for devices ----

// A run has no more players than Tarrows. One Tarrow stays free for each client that has none yet.
bool DeviceSelectionStage::canAddNewDevice(int peerId) const {
    size_t places = Level->loadout->tarrowTemplates.size(), theirs = Tarrows->get_peer(peerId).getCount();
    if (playsAlone) return theirs < MOST_LOCAL_PLAYERS && theirs < containerByPlayerId.size();
    size_t clients = Network->clients.size();
    return theirs < MOST_LOCAL_PLAYERS && theirs + clients < places && clients + 1 <= places &&
           Tarrows->getAll().size() < places;
}
int DeviceSelectionStage::numberOfNewPlayer() const {
    int number = FIRST_MARKER_NUMBER;
    while (Lobby->get_member_by_player_id(Utils::decode_player_id(number))) ++number;
    return number;
}

std::shared_ptr<LoadoutTarrow> DeviceSelectionStage::recordOf(Member& member) const {
    auto record = Level->loadout->getLoadoutTarrowByDeviceId(member.device_id);
    record->tarrowId = "tarrow1";
    record->skinId = "skin0";
    member.skin_id = 0, member.tarrow_id = 1;
    member.color_id = Utils::get_next_player_color();
    record->colorId = Utils::decode_color_id(member.color_id);
    record->temporaryBuffs.clear();
    setUp(Utils::decode_player_id(member.player_id), record->tarrowId);
    return record;
}

void DeviceSelectionStage::tarrowSpawned(Tarrow* tarrow) {
    setUp(tarrow->playerId, tarrow->techId);
    Super::tarrowSpawned(tarrow);
    if (playsAlone) tarrow->synchronizer->paused = true;
    if (isClaimed(*tarrow)) return;
    tarrow->as_movement_dummy();
    tarrow->add(makeScene<MoveableDevice>("stages/deviceselection/MoveableDevice"))
        ->showDevice(tarrow->deviceId);
    tarrow->updatePlayerName(tarrow->playerName);
}

// ---- taking a Tarrow over, and giving it back ----

void DeviceSelectionStage::changeTarrow(Tarrow* tarrow, const std::string& playerId) {
    if (tarrow) ask(remote(this, &DeviceSelectionStage::serverChangeTarrow, tarrow->playerId, playerId));
}
void DeviceSelectionStage::on_cancel_tarrow_select(Tarrow* tarrow) {
    if (tarrow && isClaimed(*tarrow))
        ask(remote(this, &DeviceSelectionStage::cancelTarrowSelection, tarrow->playerId));
}

void DeviceSelectionStage::serverChangeTarrow(std::string currentPlayerId, std::string newPlayerId) {
    Tarrow* tarrow = Tarrows->getTarrow(currentPlayerId);
    if (!tarrow) return; // the Tarrow has just left
    if (std::ranges::any_of(playerIdByPeerDeviceId, [&](auto& claim) { return claim.second == newPlayerId; }))
        return tellClaims(); // another marker has just taken the player over
    auto record = templateOf(newPlayerId);
    if (!record) return net().refuse("a Tarrow", "the run has none such");
    playerIdByPeerDeviceId[keyOf(*tarrow)] = newPlayerId;
    exchange(*tarrow, record);
}
void DeviceSelectionStage::cancelTarrowSelection(std::string playerId) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (!tarrow || !playerIdByPeerDeviceId.erase(keyOf(*tarrow))) return;
    auto record = Loadout::createDefaultTarrow();
    record->playerId = Utils::decode_player_id(numberOfNewPlayer());
    exchange(*tarrow, record);
}

void DeviceSelectionStage::exchange(Tarrow& former, std::shared_ptr<LoadoutTarrow> record) {
    tellClaims(); // before the new Tarrow appears, as the claims decide whether it is shown as a marker
    record->deviceId = former.deviceId;
    record->peerId = former.peerId;
    record->playerName = Utils::get_player_name(record->playerId, record->peerId, record->deviceId);
    record->temporaryBuffs.clear();
    Lobby->update_member(record->peerId, record->deviceId, Utils::encode_player_id(record->playerId),
                         Utils::encode_team_id(record->teamId), Utils::encode_tech_id(record->tarrowId),
                         Utils::encode_color_id(record->colorId), Utils::encode_skin_id(record->skinId));
    std::string formerId = former.playerId;
    setUp(record->playerId, record->tarrowId);
    if (playsAlone) return spawner->replace(record, formerId);
    Lobby->send_lobby_update();
    spawner->network_replace_player_id(*record, formerId);
}

void DeviceSelectionStage::memberLeft(const Member& member) {
    if (playerIdByPeerDeviceId.erase(
            Utils::get_peer_device_composite_key(member.peer_id, member.device_id)) &&
        (playsAlone || Network->is_server()))
        tellClaims();
}

// ---- starting the run ----

void DeviceSelectionStage::updateStartRunButton() {
    const Loadout& loadout = *Level->loadout;
    auto isThere = [this](std::string_view team) {
        auto& theirs = Tarrows->getAllOfTeam(team);
        return std::ranges::any_of(theirs, [this](Tarrow* tarrow) { return isClaimed(*tarrow); });
    };
    auto& here = Tarrows->getAll();
    auto hasChosen = [this](Tarrow* tarrow) { return isClaimed(*tarrow); };
    bool isReady = playsAlone ? std::ranges::any_of(here, hasChosen) : std::ranges::all_of(here, hasChosen);
    std::string_view missing = !isReady || here.empty() ? "deviceselection.hint"
                               : playsAlone             ? ""
                               : loadout.modeId == Const::MODE_PRESTIGE && loadout.tarrows.size() != 2
                                   ? "loadout.hint.multiplayer.playerminimum"
                               : teamsIn(loadout.modeId) > 1 && !(isThere("team1") && isThere("team2"))
                                   ? "loadout.hint.teams"
                                   : "";
    startArea->set_enabled(missing.empty() && !startedRun);
    startArea->setChoice(missing.empty() ? "loadout.secondstage.start" : std::string(missing));
}
void DeviceSelectionStage::onTarrowsChanged() { updateStartRunButton(); }

void DeviceSelectionStage::serverStartRunSelected() {
    if (startArea->isAnyPeerOutsideStartButton())
        return net().refuse("the start of a run", "somebody isn't ready");
    startRun();
}
void DeviceSelectionStage::startRun() {
    if (startedRun || startArea->disabled) return;
    startedRun = true;
    startArea->set_enabled(false);
    Audio->sound("gui_loadout_startrun");
    for (Tarrow* tarrow : std::vector(Tarrows->getAll())) killTarrow(tarrow);
    Tarrows->clear();
    auto& loadout = *Level->loadout;
    loadout.tarrows.clear();
    for (auto& known : loadout.tarrowTemplates)
        if (auto member = Lobby->get_member_by_player_id(known->playerId)) {
            loadout.tarrows.push_back(known->duplicate());
            loadout.tarrows.back()->peerId = member->peer_id;
            loadout.tarrows.back()->deviceId = member->device_id;
        }
    for (auto& client : Network->clients) client->start_stage("stages/client/loading");
    SaveGame->continue_loading_save(false);
}

// Tells the host which Tarrows the devices of this machine took over. Devices without a Tarrow are left out.
void DeviceSelectionStage::clientStartRunSelected() {
    std::vector<int> devices;
    std::vector<std::string> players, users, names;
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        if (!isClaimed(*tarrow)) continue;
        devices.push_back(tarrow->deviceId);
        players.push_back(tarrow->playerId);
        auto [userId, userName] = accountOf(tarrow->deviceId);
        users.push_back(userId);
        names.push_back(userName);
    }
    if (players.empty() || std::exchange(startedRun, true)) return;
    Network->rpc_server(remote(Network.get(), &NetworkService::finish_device_selection, devices, players,
                               CloudServices->get_entity_id(), Platform->get_platform_id(), users, names));
    StageManager->startStage("stages/client/loading");
}

void DeviceSelectionStage::takeFirstFree() {
    if (!playsAlone || startedRun || stage_ending || Tarrows->local.getAll().empty()) return;
    Tarrow* tarrow = Tarrows->local.first();
    if (isClaimed(*tarrow)) return clientStartRunSelected();
    for (auto& known : Level->loadout->tarrowTemplates)
        if (containerByPlayerId.contains(known->playerId) && !containerByPlayerId[known->playerId]->disabled)
            return changeTarrow(tarrow, known->playerId);
}
