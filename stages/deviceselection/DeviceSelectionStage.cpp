/*
 * Runs the room in which each device takes over one of the run's Tarrows before the start. The
 * central state is playerIdByPeerDeviceId, which maps a device to the player id it has claimed; a
 * Tarrow whose device has no entry is only a marker. serverChangeTarrow() and
 * cancelTarrowSelection() change that map, then exchange() makes the claims known and swaps the
 * Tarrow, and updateTarrowChoices() applies them on each machine that receives them. With
 * playsAlone the claims stay on this machine until clientStartRunSelected() hands them to the
 * host.
 */
#include "stages/deviceselection/DeviceSelectionStage.h"
#include "content/map/Map.h"
#include "content/map/tile/Tiles.h"
#include "content/shared/TarrowInUi.h"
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
    // Claims travel from the host outwards, requests from members to the host. The two requests
    // that name the sender's Tarrow also go through sendersPlayer; the start of the run names
    // none.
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

// Claims are kept per device and not per machine, so two players at one machine have an entry
// each.
std::string keyOf(const Tarrow& tarrow) {
    return Utils::getPeerDeviceCompositeKey(tarrow.peerId, tarrow.deviceId);
}
// Hands out a duplicate, because exchange() writes device, peer and name into it and the template
// must stay as it is. Null if no template has this player id.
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
// Writes the common entries and those of one tech. For player1 with tarrow2, the entry
// tarrow2.maxspeed becomes player1.tarrow2.maxspeed = 200, while the entries of tarrow1 and
// tarrow4 are skipped. The server applies the values directly, any other machine through
// serverApply().
void setUp(const std::string& playerId, std::string_view techId) {
    for (auto& [key, value] : SETTINGS)
        if (key.starts_with("tarrow.") || key.starts_with(techId))
            Network->isServer() ? Data->apply(playerId + ".", key, value)
                                : Data->serverApply(playerId + "." + std::string(key), value);
}
} // namespace

// ---- the room ----

void DeviceSelectionStage::onBuilt() {
    Super::onBuilt();
    startArea = descendant<StartRunArea>("StartRunChoiceGroup");
}

void DeviceSelectionStage::beforeReady() {
    Super::beforeReady();
    // Alone, the claims are known only here and have to be sent along; otherwise the host has them
    // already and just needs the request.
    startArea->select.connect(this, [this] {
        playsAlone ? clientStartRunSelected()
                   : Network->rpcServer(remote(this, &DeviceSelectionStage::serverStartRunSelected));
    });
    Data->fullSyncReceived.connect(this, [] { // the host's properties have overwritten those of this room
        for (Tarrow* tarrow : Tarrows->getAll()) setUp(tarrow->playerId, tarrow->techId);
    });
}

void DeviceSelectionStage::build(const StageData& data) {
    // Has to come first, since takeOver() writes the host's layers into the same grid.
    MapPiece::stack(grid, "stages/deviceselection/TileDataDeviceSelection");
    if (Network->isClient() && !takeOver(data))
        return Network->displayError("Invalid data sent to DeviceSelectionStage.",
                                     "multiplayer.error.connection");
    // From here on the steps rely on what takeOver() has set on a client: the loadout, the claims
    // and playsAlone.
    GameWorld->prepareCleanData();
    if (Network->isServer()) Data->apply("map.tileHealthMultiplierPerLayer", 1);
    putUp();
    viewports->addElement(child<Node2D>("Panels"));
    GameWorld->setShowMouse(false);
    layOut(grid, {0, 3});
    Audio->startIntro();
    startArea->clientOnlyMode = playsAlone;
    spawner->hasAll = playsAlone;
    showTemplates();
    Level->loadout->tarrows.clear();
    // Goes the same way as a call from the host, to set the choices and the start button. It must
    // follow showTemplates(), which fills containerByPlayerId. claimsToSend() returns a copy, so
    // the map can be cleared and filled again from it.
    updateTarrowChoices(claimsToSend());
    if (Lobby->members.empty())
        viewports->showPlace(spawnPlace(), 4); // without any player there is no camera yet
    letIn();
}

// Reads the values by position, just as invite() packs them: claims, loadout, its Tarrows,
// playsAlone, unlocks and map layers. A change to one method needs the same change in the other.
// False means that the loadout or a layer couldn't be used; whatever was read before a bad layer
// stays in place, and build() stops with an error.
bool DeviceSelectionStage::takeOver(const StageData& data) {
    // Checked before anything is stored, so that unreadable data leaves the present loadout alone.
    auto loadout = Loadout::fromBytes(data.value(1).bytes());
    if (!loadout) return false;
    Level->loadout = loadout;
    loadout->loadoutTarrowsFromBytes(data.value(2).bytes());
    for (auto& [key, player] : data.value(0).dict()) playerIdByPeerDeviceId[key.text()] = player.text();
    playsAlone = bool(data.value(3));
    GameWorld->unlocks->deserialize(data.value(4).dict());
    for (auto& [layer, cells] : data.value(5).dict())
        if (!grid.setLayerData(layer.as<int>(), cells.as<std::vector<int32_t>>())) return false;
    return true;
}

void DeviceSelectionStage::beforeEnd() {
    Super::beforeEnd();
    // startRun() makes this call itself with false; startedRun keeps it from being made a second
    // time on the way out.
    if (!startedRun && !playsAlone && Network->isServer()) SaveGame->continueLoadingSave(true);
}

void DeviceSelectionStage::invite(const Client& client) {
    client.startStage("stages/deviceselection/deviceselection",
                      {claimsToSend(), Level->loadout->toBytes(), Level->loadout->loadoutTarrowsToBytes(),
                       false, GameWorld->unlocks->serialize(), MAP->getMapData()});
}
// The claims in invite() date from the moment the client was called in. They may have changed
// while it was loading, so they are sent again.
void DeviceSelectionStage::catchUp(const Client& client) {
    MAP->tilesNode->networkTilesToDestroy(client.peerId);
    remote(this, &DeviceSelectionStage::updateTarrowChoices, claimsToSend()).to(client.peerId);
}

// ---- the choices ----

void DeviceSelectionStage::showTemplates() {
    // A set, so its size is the number of different teams: with two or more, each team has a grid
    // of its own, otherwise all choices share one.
    std::set<std::string> teams;
    for (auto& known : Level->loadout->tarrowTemplates) teams.insert(known->teamId);
    descendant<Control>("OneTeamContainer")->setVisible(teams.size() < 2);
    descendant<Control>("TwoTeamsContainer")->setVisible(teams.size() > 1);
    for (auto& known : Level->loadout->tarrowTemplates) {
        std::string path =
            "content/tarrow/" + known->tarrowId + "/spriteframes-" + known->skinId + "-" + known->colorId;
        // A template without a usable texture gets no choice and therefore no entry in
        // containerByPlayerId, which canAddNewDevice() and takeFirstFree() consult when playing
        // alone.
        if (!Utils::isPlainId(known->tarrowId) || !Texture::exists(path)) {
            Logger->error("skin does not exist, cannot offer to play tarrow", "DeviceSelectionStage", path);
            continue;
        }
        auto choice = makeScene<LoadoutChoice>("stages/loadout/LoadoutChoice");
        choice->setMinSize({200, 0});
        choice->takesHolds = true;
        auto portrait = choice->descendant("Rows")->add(makeScene<TarrowInUi>("content/shared/TarrowInUi"));
        portrait->setSpriteFrames(Sheet::load(path));
        // It was added behind the rows that the scene already has, and belongs in front of them.
        portrait->moveToIndex(0);
        choice->setChoice("", known->playerId, {});
        choice->setChoiceNoTr(GamerTagLabel::shown(known->playerName));
        // The id is captured by value, because `known` doesn't outlive the loop.
        choice->select.connect(this,
                               [this, id = known->playerId](Tarrow* tarrow) { changeTarrow(tarrow, id); });
        // For team1 the container is GridContainerTeam1. Within the loop this name hides the
        // member `grid`.
        std::string grid = teams.size() > 1 ? upperCamel(known->teamId) : "AllTeams";
        descendant("GridContainer" + grid)->add(choice);
        containerByPlayerId[known->playerId] = choice;
    }
    descendant<LoadoutChoice>("CancelTarrowLoadoutChoice")->setChoice("deviceselection.back", "back", {});
    descendant<LoadoutChoice>("CancelTarrowLoadoutChoice")->select.connect(this, [this](Tarrow* tarrow) {
        onCancelTarrowSelect(tarrow);
    });
    Style->init(descendant("Panels"));
    // Called by hand this once, to fill in the team labels, the names and the start button for the
    // first time.
    onLocaleChanged();
}
void DeviceSelectionStage::onLocaleChanged() {
    for (auto number : {"1", "2"})
        descendant<Label>(std::string("LabelTeam") + number)
            ->setText(formatted(translated("loadout.team"), number));
    updatePlayerNames();
    updateStartRunButton();
}

Dict DeviceSelectionStage::claimsToSend() const {
    Dict claims;
    for (auto& [key, player] : playerIdByPeerDeviceId) claims.set(key, player);
    return claims;
}
// Replaces the whole map rather than adding to it, so a claim that was given back disappears and
// its choice opens again. A choice is enabled exactly when no claim names its player.
void DeviceSelectionStage::updateTarrowChoices(Dict claims) {
    playerIdByPeerDeviceId.clear();
    for (auto& [key, player] : claims) playerIdByPeerDeviceId[key.text()] = player.text();
    for (auto& [player, choice] : containerByPlayerId)
        choice->setEnabled(std::ranges::none_of(playerIdByPeerDeviceId,
                                                [&](auto& claim) { return claim.second == player; }));
    updateStartRunButton();
}
void DeviceSelectionStage::tellClaims() {
    auto call = remote(this, &DeviceSelectionStage::updateTarrowChoices, claimsToSend());
    // HERE_TOO makes the host apply the claims to its own choices as well. Alone, there is nobody
    // else to tell.
    playsAlone ? call.here() : Network->rpcForStates(call, spawner->getConnectionStates(), HERE_TOO);
}
bool DeviceSelectionStage::isClaimed(const Tarrow& tarrow) const {
    return playerIdByPeerDeviceId.contains(keyOf(tarrow));
}

// ---- markers for devices ----

// A run can't have more players than Tarrows. Each other machine keeps at least one of them.
bool DeviceSelectionStage::canAddNewDevice(int peerId) const {
    size_t places = Level->loadout->tarrowTemplates.size(), theirs = Tarrows->getPeer(peerId).getCount();
    // Limited by the choices on show and not by the templates, since a template without a choice
    // can't be taken.
    if (playsAlone) return theirs < MOST_LOCAL_PLAYERS && theirs < containerByPlayerId.size();
    size_t clients = Network->clients.size();
    // With 4 templates and 2 clients, a machine with 1 Tarrow may add another, as 1 + 2 < 4. With
    // 2 it may not: a third would leave a single Tarrow for the two other machines.
    // MOST_LOCAL_PLAYERS and the number of Tarrows in the room can forbid it earlier.
    return theirs < MOST_LOCAL_PLAYERS && theirs + clients < places && clients + 1 <= places &&
           Tarrows->getAll().size() < places;
}
int DeviceSelectionStage::numberOfNewPlayer() const {
    // Takes the lowest number that no member holds: if 101 and 103 are in use, the result is 102.
    // Numbers of players who left are thus used again.
    int number = FIRST_MARKER_NUMBER;
    while (Lobby->getMemberByPlayerId(Utils::decodePlayerId(number))) ++number;
    return number;
}

std::shared_ptr<LoadoutTarrow> DeviceSelectionStage::recordOf(Member& member) const {
    auto record = Level->loadout->getLoadoutTarrowByDeviceId(member.deviceId);
    record->tarrowId = "tarrow1";
    record->skinId = "skin0";
    // The member holds the same choice as numbers, so record and member must be changed together.
    member.skinId = 0, member.tarrowId = 1;
    member.colorId = Utils::getNextPlayerColor();
    record->colorId = Utils::decodeColorId(member.colorId);
    record->temporaryBuffs.clear();
    setUp(Utils::decodePlayerId(member.playerId), record->tarrowId);
    return record;
}

void DeviceSelectionStage::tarrowSpawned(Tarrow* tarrow) {
    // Written before the base class handles the Tarrow, so that its properties are there whichever
    // way it came into the room.
    setUp(tarrow->playerId, tarrow->techId);
    Super::tarrowSpawned(tarrow);
    if (playsAlone) tarrow->synchronizer->paused = true;
    // This decides once, on arrival, whether the Tarrow is a marker. Taking one over therefore
    // replaces the Tarrow instead of changing it.
    if (!isClaimed(*tarrow)) {
        tarrow->asMovementDummy();
        tarrow->add(makeScene<MoveableDevice>("stages/deviceselection/MoveableDevice"))
            ->showDevice(tarrow->deviceId);
    }
    tarrow->updatePlayerName(nameTagOf(*tarrow));
}

// Players of this machine find themselves by "(you)". Markers have made-up numbers, which nobody may see.
std::string DeviceSelectionStage::nameTagOf(const Tarrow& tarrow) const {
    auto member = Lobby->getMember(tarrow.peerId, tarrow.deviceId);
    // Only a marker can be nameless, and only if its member has no name from the platform. A
    // claimed Tarrow bears the name that the base class gives it.
    bool isNameless = !isClaimed(tarrow) && !(member && !member->platformUserName.empty());
    if (isNameless) return translated(tarrow.isPlayedHere() ? "leaderboard.you" : "deviceselection.friend");
    std::string name = GamerTagLabel::shown(Super::nameTagOf(tarrow));
    return tarrow.isPlayedHere() && !Network->isOfflineMode()
               ? formatted(translated("deviceselection.you"), name)
               : name;
}

// ---- taking a Tarrow over, and giving it back ----

void DeviceSelectionStage::changeTarrow(Tarrow* tarrow, const std::string& playerId) {
    // The request names the Tarrow by the player id it bears now, which is a made-up one as long
    // as it is a marker.
    if (tarrow) ask(remote(this, &DeviceSelectionStage::serverChangeTarrow, tarrow->playerId, playerId));
}
void DeviceSelectionStage::onCancelTarrowSelect(Tarrow* tarrow) {
    // A marker has nothing to give back, so no request is sent for it.
    if (tarrow && isClaimed(*tarrow))
        ask(remote(this, &DeviceSelectionStage::cancelTarrowSelection, tarrow->playerId));
}

void DeviceSelectionStage::serverChangeTarrow(std::string currentPlayerId, std::string newPlayerId) {
    Tarrow* tarrow = Tarrows->getTarrow(currentPlayerId);
    if (!tarrow) return; // the player has just left
    if (std::ranges::any_of(playerIdByPeerDeviceId, [&](auto& claim) { return claim.second == newPlayerId; }))
        return tellClaims(); // another device has just taken this Tarrow over
    // Looked up before the map changes, so that a refusal leaves the claims as they were.
    auto record = templateOf(newPlayerId);
    if (!record) return net().refuse("a Tarrow", "the run has none such");
    // The key depends on the device alone. If it had claimed another Tarrow before, that entry is
    // overwritten and the earlier one is free again.
    playerIdByPeerDeviceId[keyOf(*tarrow)] = newPlayerId;
    exchange(*tarrow, record);
}
void DeviceSelectionStage::cancelTarrowSelection(std::string playerId) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    // erase() returns the number of entries removed, so a marker or a repeated request ends here
    // without an exchange.
    if (!tarrow || !playerIdByPeerDeviceId.erase(keyOf(*tarrow))) return;
    auto record = Loadout::createDefaultTarrow();
    // The former id goes back to the run's Tarrow, which others may now take, so the marker needs
    // a number of its own.
    record->playerId = Utils::decodePlayerId(numberOfNewPlayer());
    exchange(*tarrow, record);
}

// Swaps the Tarrow of one device for the one described by `record`. Callers have changed the claim
// already and pass a record that belongs to them, as it is filled in here. The lobby member and
// the properties are brought up to date before the spawner puts the new Tarrow in place.
void DeviceSelectionStage::exchange(Tarrow& former, std::shared_ptr<LoadoutTarrow> record) {
    // before the new Tarrow appears: as long as it isn't known as taken, it would be shown as a marker
    tellClaims();
    // Device and peer stay the same, only the player changes. The name below is looked up with
    // both, so they have to be set first.
    record->deviceId = former.deviceId;
    record->peerId = former.peerId;
    record->playerName = Utils::getPlayerName(record->playerId, record->peerId, record->deviceId);
    record->temporaryBuffs.clear();
    Lobby->updateMember(record->peerId, record->deviceId, Utils::encodePlayerId(record->playerId),
                        Utils::encodeTeamId(record->teamId), Utils::encodeTechId(record->tarrowId),
                        Utils::encodeColorId(record->colorId), Utils::encodeSkinId(record->skinId));
    // Copied, because `former` may no longer exist while the spawner is still working with its id.
    std::string formerId = former.playerId;
    setUp(record->playerId, record->tarrowId);
    if (playsAlone) return spawner->replace(record, formerId);
    Lobby->sendLobbyUpdate();
    spawner->networkReplacePlayerId(*record, formerId);
}

void DeviceSelectionStage::memberLeft(const Member& member) {
    // erase() stands first so that the entry goes on each machine that is told, while only the one
    // in charge of the claims passes them on. A marker had no entry, so nothing needs to be sent
    // for it.
    if (playerIdByPeerDeviceId.erase(Utils::getPeerDeviceCompositeKey(member.peerId, member.deviceId)) &&
        (playsAlone || Network->isServer()))
        tellClaims();
}

// ---- starting the run ----

void DeviceSelectionStage::updateStartRunButton() {
    // Finds the reason why the run can't start yet. The start area shows it as a hint and is
    // enabled only if there is none.
    const Loadout& loadout = *Level->loadout;
    auto isThere = [this](std::string_view team) {
        auto& theirs = Tarrows->getAllOfTeam(team);
        return std::ranges::any_of(theirs, [this](Tarrow* tarrow) { return isClaimed(*tarrow); });
    };
    auto &here = Tarrows->getAll(), &own = Tarrows->local.getAll();
    auto chosenOf = [this](auto& tarrows) {
        return size_t(std::ranges::count_if(tarrows, [this](Tarrow* each) { return isClaimed(*each); }));
    };
    size_t chosen = chosenOf(here);
    // Together, each Tarrow in the room must be claimed; alone, one is enough, since
    // clientStartRunSelected() leaves the markers out. If both local Tarrows are claimed but a
    // third on another machine isn't, the hint changes to waiting.
    bool isReady = chosen > 0 && (playsAlone || chosen == here.size()),
         waitsForOthers = !own.empty() && chosenOf(own) == own.size();
    // The first reason that applies is shown: open choices, then the number of players in prestige
    // mode, then a team without a claimed Tarrow. Playing alone skips the last two.
    std::string_view missing =
        !isReady     ? (waitsForOthers ? "deviceselection.wait" : "deviceselection.hint")
        : playsAlone ? ""
        : loadout.modeId == Const::MODE_PRESTIGE && !Network->isOfflineMode() && loadout.tarrows.size() != 2
            ? "loadout.hint.multiplayer.playerminimum"
        : teamsIn(loadout.modeId) > 1 && !(isThere("team1") && isThere("team2")) ? "loadout.hint.teams"
                                                                                 : "";
    // This is more than display: startRun() does nothing while the area is disabled.
    startArea->setEnabled(missing.empty() && !startedRun);
    startArea->setChoice(missing.empty() ? "loadout.secondstage.start" : std::string(missing));
    // With 3 of 4 Tarrows claimed, the note is given 3 and 4. For a single Tarrow it would say
    // nothing new.
    bool isCounted = !isReady && here.size() > 1;
    startArea->setNote(isCounted ? formatted(translated("deviceselection.count"), chosen, here.size()) : "");
}
// A newcomer arrives without a claim and can make a ready room unready, so the button can't depend
// on changed claims alone.
void DeviceSelectionStage::onTarrowsChanged() { updateStartRunButton(); }

void DeviceSelectionStage::serverStartRunSelected() {
    // Checked again on the host, because a Tarrow may have left the area while the request was on
    // its way.
    if (startArea->isAnyPeerOutsideStartButton())
        return net().refuse("the start of a run", "somebody isn't ready");
    startRun();
}
void DeviceSelectionStage::startRun() {
    // Several members may ask at almost the same time; the flag lets only the first request
    // through.
    if (startedRun || startArea->disabled) return;
    startedRun = true;
    startArea->setEnabled(false);
    Audio->sound("gui_loadout_startrun");
    // Goes through a copy, as getAll() returns a reference to a list that may shrink when a Tarrow
    // is killed.
    for (Tarrow* tarrow : std::vector(Tarrows->getAll())) killTarrow(tarrow);
    Tarrows->clear();
    auto& loadout = *Level->loadout;
    loadout.tarrows.clear();
    // Going through the templates keeps their order and drops the markers, whose numbers belong to
    // no template. Templates that no member has taken are left out of the run.
    for (auto& known : loadout.tarrowTemplates)
        if (auto member = Lobby->getMemberByPlayerId(known->playerId)) {
            loadout.tarrows.push_back(known->duplicate());
            loadout.tarrows.back()->peerId = member->peerId;
            loadout.tarrows.back()->deviceId = member->deviceId;
        }
    // Clients are sent off to wait before the host goes on with loading the save.
    for (auto& client : Network->clients) client->startStage("stages/client/loading");
    SaveGame->continueLoadingSave(false);
}

// Tells the host which Tarrows the devices of this machine took over. Devices without a Tarrow are left out.
void DeviceSelectionStage::clientStartRunSelected() {
    // The four lists belong together by index, so each claimed Tarrow must add exactly one entry
    // to each of them.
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
    // std::exchange() sets the flag and returns its old value, so a second press sends nothing. If
    // nobody has a claim, it isn't reached and the run can still be started later.
    if (players.empty() || std::exchange(startedRun, true)) return;
    Network->rpcServer(remote(Network.get(), &NetworkService::finishDeviceSelection, devices, players,
                              CloudServices->getEntityId(), Platform->getPlatformId(), users, names));
    StageManager->startStage("stages/client/loading");
}

void DeviceSelectionStage::takeFirstFree() {
    if (!playsAlone || startedRun || stageEnding || Tarrows->local.getAll().empty()) return;
    // Takes two calls: the first claims a Tarrow for the first local player, and a later one finds
    // it claimed and starts the run.
    Tarrow* tarrow = Tarrows->local.first();
    if (isClaimed(*tarrow)) return clientStartRunSelected();
    // contains() is asked first because operator[] would add a null entry for a template that has
    // no choice.
    for (auto& known : Level->loadout->tarrowTemplates)
        if (containerByPlayerId.contains(known->playerId) && !containerByPlayerId[known->playerId]->disabled)
            return changeTarrow(tarrow, known->playerId);
}
