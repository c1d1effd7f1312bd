/*
 * Builds the hall, keeps its players' Tarrows and turns the choices into the start of a run. The
 * host decides: players ask it through changeTarrow and serverStartRunSelected, and a client
 * builds its hall from the loadout, dug cells, seed and unlocks that startForClients packs.
 * startHint finds the first thing that is still missing, and updateStartRunButton enables the
 * start area only if nothing is. startRun asks startHint once more, completes the loadout held by
 * Level and hands it to the landing stage. From then on startedRun blocks a second start.
 */
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "content/gamemode/unlockables/UnlockablesPopup.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowSpawner.h"
#include "content/view/Viewports.h"
#include "engine/core/Text.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Sides.h"
#include "game/stage/StageManager.h"
#include "stages/level/Supplies.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/LoadoutPanels.h"
#include "stages/loadout/MonstersMock.h"
#include "stages/loadout/MultiplayerLoadoutCamera.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include "systems/options/Options.h"

REGISTER(MultiplayerLoadoutStage, c) {
    using S = MultiplayerLoadoutStage;
    c.remote("serverStartRunSelected", &S::serverStartRunSelected, FromMember)
        .onlyIf(&S::isHost)
        .remote("changeTarrow", &S::changeTarrow, FromMember)
        .accepts(sendersPlayer, longest(50))
        .remote("setDug", &S::setDug, FromHost);
}

namespace {
const std::string LOADOUT = "stages/loadout/multiplayerloadout", READY_HINT = "loadout.secondstage.start";
} // namespace

// ---- building the hall ----

void MultiplayerLoadoutStage::onBuilt() {
    Super::onBuilt();
    choices = child<LoadoutChoices>();
    panels = child<LoadoutPanels>();
    monsters = child<MonstersMock>();
    startArea = descendant<StartRunArea>("StartRunChoiceGroup");
}

void MultiplayerLoadoutStage::beforeReady() {
    Super::beforeReady();
    // At exhibitions any device may be used.
    if (GameWorld->buildType == Const::EXHIBITION && Network->isOfflineMode()) {
        Network->setMultiplayerMode(NetworkService::OFFLINE_SPLITSCREEN);
        Options->setUseGamepad(false);
    }
    choices->changed.connect(this, &MultiplayerLoadoutStage::showLoadout);
    Lobby->memberColorUpdated.connect(choices, [this](auto) {
        if (Network->isServer()) choices->updateClientLoadout();
    });
    // The request goes through the server call on the host's machine too, so that one method
    // decides about the start, whoever pressed the button.
    startArea->select.connect(
        this, [this] { Network->rpcServer(remote(this, &MultiplayerLoadoutStage::serverStartRunSelected)); });
}

void MultiplayerLoadoutStage::build(const StageData& data) {
    // A client replaces its own loadout, dug cells, seed and unlocks first, as the steps below
    // build from them. If the data is refused, it shows the error and builds nothing.
    if (Network->isClient() && !takeOver(data))
        return Network->displayError("Invalid data sent to MultiplayerLoadoutStage.",
                                     "multiplayer.error.connection");
    choices->begin();
    GameWorld->prepareCleanData();
    if (Network->isServer()) Data->apply("map.tileHealthMultiplierPerLayer", 1);
    auto world = child<Node2D>("World1");
    Level->worldsByTeamId["team1"] = world;
    Level->monstersByTeamId["team1"] = monsters;
    viewports->addElement(world);
    putUp();
    viewports->addElement(panels);
    GameWorld->setShowMouse(false);
    GameWorld->levelInitialized();
    // The Kolv of the hall repairs itself, so that players can try weapons without end.
    if (Network->isServer()) {
        Data->apply("team1.kolv.autohealdamagethreshold", 400);
        Data->apply("team1.kolv.autohealamount", 1000);
    }
    panels->fill(*this);
    showKolv();
    updateBlockVisibility(true);
    fetchOffers();
    Audio->startIntro();
    descendant<Control>("FpsLabel")
        ->setVisible(GameWorld->devMode || bool(BuildCustomization->hasFeature("enable_cheats")));

    if (hearsEachDevice() && Lobby->members.empty()) { // at exhibitions there may be no player yet
        viewports->showPlace(spawnPlace(), GameWorld->goalCameraZoomLoadout);
        updateStartRunButton();
    }
    letIn();
}

void MultiplayerLoadoutStage::start() {
    Super::start();
    offerOpenChoice();
}
// Offers the rewards of wins again that weren't chosen, as when the program ended before, one after the other.
void MultiplayerLoadoutStage::offerOpenChoice() {
    // Ids that were unlocked in the meantime are dropped first, and then the choices that became
    // empty through this. The offers end once no choice is left. This tidying happens on clients
    // too, but only the server opens the popup.
    auto& open = SaveGame->openChoices;
    for (auto& choice : open) std::erase_if(choice, [](auto& id) { return GameWorld->isUnlocked(id); });
    std::erase_if(open, &Ids::empty);
    if (!Network->isServer() || open.empty()) return;
    GameWorld->unlockableElements = open.back();
    auto popup = makeScene<UnlockablesPopup>("content/gamemode/unlockables/UnlockablesPopup");
    auto keys = PopupInput::makeFor(popup);
    // The popup is taken down when its input stops, not when a reward is chosen: proceed merely
    // closes the input. The loadout is sent again afterwards, as a new reward may change what can
    // be chosen.
    keys->stopping.connect(this, [this, popup] {
        popup->free();
        unpause(false);
        choices->updateClientLoadout();
    });
    popup->proceed.connect(keys, [this, keys] {
        keys->close();
        // Put off with later, so that the next popup isn't built while this one is still handling
        // its own signal.
        later([this] { offerOpenChoice(); });
    });
    openOverAll(popup);
    pause(false);
    keys->integrate(this);
}

void MultiplayerLoadoutStage::beforeEnd() {
    SaveGame->saveRollingMetaState(); // includes the newest choices
    Super::beforeEnd();
}

void MultiplayerLoadoutStage::fetchOffers() {
    auto supplies = add(make<Supplies>());
    // Only unlocked Kolvs and gadgets are loaded, as changing to a locked one isn't possible here.
    for (auto& id : LoadoutChoices::offered(Data->loadoutKolvs))
        if (LoadoutChoices::isUnlocked(id)) supplies->wantKolv(id);
    for (auto& id : LoadoutChoices::offered(Data->loadoutGadgets))
        if (LoadoutChoices::isUnlocked(id)) supplies->want("gadgets", id);
    supplies->fetch();
}

// Takes the host's loadout. The Tarrows of this machine are spawned by the host later.
bool MultiplayerLoadoutStage::takeOver(const StageData& data) {
    // Both checks come before the first assignment, so a refused loadout leaves the state of this
    // machine as it was. A loadout without a Kolv counts as invalid.
    auto loadout = Loadout::fromBytes(data.value(0).bytes(), false);
    if (!loadout || loadout->kolvs.empty()) return false;
    // The templates belong to the players of this machine, so they are carried over from the old
    // loadout before it is replaced.
    loadout->tarrowTemplates = Level->loadout->tarrowTemplates;
    Level->loadout = loadout;
    for (Vec2i cell : data.value(1).as<std::vector<Vec2i>>()) dug.insert(cell);
    Level->levelSeed = data.value(2).whole();
    GameWorld->unlocks->deserialize(data.value(3).dict());
    return true;
}
// takeOver reads these four entries by their index: 0 is the loadout, 1 the dug cells, 2 the seed
// and 3 the unlocks. A change of the order must be made in both methods.
List MultiplayerLoadoutStage::startForClients() {
    auto& cells = dugTileCoordinates();
    return {Level->loadout->toBytes(), std::vector<Vec2i>(cells.begin(), cells.end()), Level->levelSeed,
            GameWorld->unlocks->serialize()};
}
void MultiplayerLoadoutStage::invite(const Client& client) { client.startStage(LOADOUT, startForClients()); }

// Sends a new client what was chosen and dug while it was loading.
void MultiplayerLoadoutStage::catchUp(const Client& client) {
    auto& cells = dugTileCoordinates();
    remote(this, &MultiplayerLoadoutStage::setDug, std::vector<Vec2i>(cells.begin(), cells.end()))
        .to(client.peerId);
    choices->tell(client);
}

// ---- the view: one for all players of this machine while they are in the same part of the hall ----

void MultiplayerLoadoutStage::frame(double dt) {
    constexpr double UNTIL_MERGED_SECONDS = 1;
    Super::frame(dt);
    // The views split at once but merge only after more than a second together, so that they don't
    // flicker at the border of two parts. With frames of 0.25 seconds, the fourth frame together
    // gives 1.0, which isn't enough, and the fifth gives 1.25 and merges them. The value starts at
    // infinity, so players who begin together share one view from the first frame.
    secondsTogether =
        !Tarrows->isLocalMultiplayer() || MultiplayerLoadoutCamera::sharedPart() ? secondsTogether + dt : 0;
    viewports->setMerged(secondsTogether > UNTIL_MERGED_SECONDS);
}

// ---- players ----

// Returns the Tarrow that this player had the last time.
std::shared_ptr<LoadoutTarrow> MultiplayerLoadoutStage::recordOf(Member& member) const {
    auto record = Level->loadout->getLoadoutTarrowByPlayerId(Utils::decodePlayerId(member.playerId));
    // A stored Tarrow or skin may no longer be on offer, so each falls back to a default. The
    // Tarrow is settled first, as the list of skins depends on it. The member then gets the same
    // values in encoded form, to keep lobby and loadout equal.
    if (!holds(LoadoutChoices::offered(Data->loadoutTarrows), record->tarrowId)) record->tarrowId = "tarrow1";
    if (!holds(LoadoutChoices::skinsOf(record->tarrowId), record->skinId)) record->skinId = "skin0";
    member.skinId = Utils::encodeSkinId(record->skinId);
    member.tarrowId = Utils::encodeTechId(record->tarrowId);
    // In a game of several players, each keeps the colour of the last time, unless somebody else has it by
    // now.
    bool isAlone = Network->multiplayerMode == NetworkService::OFFLINE_SINGLEPLAYER,
         isTaken = std::ranges::any_of(Tarrows->getAll(),
                                       [&](Tarrow* tarrow) { return tarrow->colorId == record->colorId; });
    int own = isAlone || isTaken ? Utils::getNextPlayerColor() : Utils::encodeColorId(record->colorId);
    // With more than one team, the colour of the side wins over the player's own. The result is
    // written back to the record, so a colour that was taken by somebody else is replaced there
    // too.
    member.colorId =
        teamsIn(Level->loadout->modeId) > 1
            ? Utils::encodeColorId(sideColour(*Level->loadout, Utils::decodeTeamId(member.teamId)))
            : own;
    record->colorId = Utils::decodeColorId(member.colorId);
    record->remapColorIdPerPalette = Network->multiplayerMode != NetworkService::OFFLINE_SINGLEPLAYER;
    return record;
}

void MultiplayerLoadoutStage::networkChangeTarrow(Tarrow* tarrow, const std::string& techId) {
    if (!tarrow) return;
    keepStill(tarrow);
    Network->rpcServer(remote(this, &MultiplayerLoadoutStage::changeTarrow, tarrow->playerId, techId));
}

void MultiplayerLoadoutStage::changeTarrow(std::string playerId, std::string techId) {
    auto parts = split(techId, "-");
    auto& records = Level->loadout->tarrows;
    auto known = std::ranges::find(records, playerId, &LoadoutTarrow::playerId);
    // The techId must have exactly two parts: "tarrow3-skin1" gives "tarrow3" and "skin1". The
    // number of parts is tested first, as the later conditions read both of them and are skipped
    // if it is wrong.
    bool isOffered = parts.size() == 2 && holds(LoadoutChoices::offered(Data->loadoutTarrows), parts[0]) &&
                     LoadoutChoices::isUnlocked(parts[0]) &&
                     holds(LoadoutChoices::skinsOf(parts[0]), parts[1]);
    if (!choices->allows("a Tarrow", isOffered)) return;
    if (known == records.end() || !(*known)->tarrow) return; // the player has just left
    // Works on a copy: the record in the loadout still describes the Tarrow that is flying now,
    // and this method leaves it alone. The spawner receives the copy together with the player's
    // id.
    auto record = std::make_shared<LoadoutTarrow>(**known);
    record->tarrowId = parts[0], record->skinId = parts[1];
    record->tutorialsActive = true;
    if (auto member = Lobby->getMemberByPlayerId(playerId)) {
        member->tarrowId = Utils::encodeTechId(record->tarrowId);
        member->skinId = Utils::encodeSkinId(record->skinId);
        Lobby->sendLobbyUpdate();
    }
    choices->networkSound("loadout_skin");
    spawner->networkReplacePlayerId(*record, playerId);
}

void MultiplayerLoadoutStage::tarrowReplaced(Tarrow* tarrow, Tarrow* old) {
    // The techId of a Tarrow doesn't contain the skin, so a change of the skin alone plays no
    // sound here and leaves the music as it is.
    if (tarrow->techId != old->techId) {
        Audio->sound(LoadoutChoices::soundOf(tarrow->techId, Data->loadoutTarrows));
        GameWorld->ostTarrowId = tarrow->techId;
        Audio->fadeIntro();
    }
    Super::tarrowReplaced(tarrow, old);
    // Runs later, once the replacement that is under way has been finished.
    later([] { Level->loadout->saveTarrowsToTemplates(); });
}

void MultiplayerLoadoutStage::onTarrowsChanged() {
    constexpr std::pair<std::string_view, double> HALL_SPEEDS[] = {{"tarrow1.maxspeed", 180},
                                                                   {"tarrow2.maxspeed", 200},
                                                                   {"tarrow2.acceleration", 110},
                                                                   {"tarrow2.deceleration", 5},
                                                                   {"tarrow4.movespeed", 300}};
    // Each value is applied under the player's id, so it affects this player's Tarrow alone. A
    // player with "tarrow2" gets the three values whose keys start with it: 200, 110 and 5. A
    // Tarrow without an entry, such as "tarrow3", keeps its usual speed.
    if (Network->isServer())
        for (Tarrow* tarrow : Tarrows->getAll())
            for (auto& [key, value] : HALL_SPEEDS)
                if (key.starts_with(tarrow->techId)) Data->apply(tarrow->playerId + ".", key, value);
    if (Network->isServer() && LoadoutChoices::openEmptySides()) choices->updateClientLoadout();
    panels->mark();
    updateStartRunButton();
}

// ---- the run ----

std::string MultiplayerLoadoutStage::startHint() {
    const Loadout& loadout = *Level->loadout;
    auto config = [&](std::string_view key) { return loadout.modeConfig.get(key).text(); };
    auto isIncomplete = [](auto& kolv) { return kolv->kolvId.empty() || kolv->primaryGadgetId.empty(); };
    bool isVersus = teamsIn(loadout.modeId) > 1, isPrestige = loadout.modeId == Const::MODE_PRESTIGE;
    size_t players = loadout.tarrows.size();
    // The limits for the number of players don't count for a single offline player or at
    // exhibitions.
    bool counts = Network->multiplayerMode != NetworkService::OFFLINE_SINGLEPLAYER &&
                  GameWorld->buildType != Const::EXHIBITION;
    auto plays = [&](std::string_view team) {
        return std::ranges::find(loadout.tarrows, team, &LoadoutTarrow::teamId) != loadout.tarrows.end();
    };
    // A mode can name one key of its configuration that must be filled in before the run, such as
    // a choice that belongs to this mode.
    std::string needed = traitOf(loadout.modeId, "needs").text();
    if (loadout.modeId.empty()) return "loadout.hint.gamemode";
    if (!needed.empty() && config(needed).empty()) return "loadout.hint.gamemodecompletion";
    // The order of the checks decides which hint players see, as the first one that applies is
    // returned. The first Kolv is checked before the number of players, the others after it: if
    // one player is alone and the second Kolv has no gadget, the hint asks for more players. This
    // line also makes sure that kolvs[0] exists for the next one.
    if (loadout.kolvs.empty() || loadout.kolvs[0]->kolvId.empty()) return "loadout.hint.kolv";
    if (loadout.kolvs[0]->primaryGadgetId.empty()) return "loadout.hint.loadout";
    if (counts && players < 2) return "loadout.hint.multiplayer.playerminimum";
    if (counts && players > Const::MAX_NMB_OF_PLAYERS) return "loadout.hint.multiplayer.playermaximum";
    if (isPrestige && players > 2) return "loadout.hint.playerlimitprestige";
    if (std::ranges::any_of(loadout.kolvs, isIncomplete)) return "loadout.hint.loadout";
    if (isVersus && (!plays("team1") || !plays("team2"))) return "loadout.hint.teams";
    return READY_HINT;
}

void MultiplayerLoadoutStage::updateStartRunButton() {
    std::string hint = startHint();
    // Decided before the hint is reworded below, as only the unchanged key can equal READY_HINT.
    // The replacements change the text that is shown, not whether the area is enabled.
    startArea->setEnabled(hint == READY_HINT && !startedRun);
    if (hearsEachDevice() && Tarrows->local.getAll().empty())
        hint = "loadout.hint.device";
    else if (hearsEachDevice() && hint == "loadout.hint.multiplayer.playerminimum")
        hint = "loadout.hint.friend";
    else if (Network->isClient() && hint == "loadout.hint.gamemode")
        hint = "loadout.hint.gamemode.guest";
    startArea->setChoice(hint);
}

void MultiplayerLoadoutStage::serverStartRunSelected() {
    // Two players may press almost together. The second request then finds startedRun set and is
    // dropped without a refusal.
    if (startedRun || stageEnding) return;
    if (startArea->disabled || startArea->isAnyPeerOutsideStartButton())
        return net().refuse("the start of a run", "somebody isn't ready");
    startRun();
}

void MultiplayerLoadoutStage::startRun() {
    Loadout& loadout = *Level->loadout;
    // Each record needs a living Tarrow, as the loop below reads the player's id from it.
    bool isComplete = std::ranges::all_of(loadout.tarrows, [](auto& record) { return bool(record->tarrow); });
    if (startedRun || stageEnding || startHint() != READY_HINT || !isComplete) return;
    // Set before all other steps, so that a call that arrives during them returns at the top.
    startedRun = choices->settled = true;
    startArea->setEnabled(false);
    choices->networkSound("gui_loadout_startrun");
    for (auto& record : loadout.tarrows) {
        record->playerId = record->tarrow->playerId;
        // Each record overwrites this, so the Tarrow of the last one remains.
        GameWorld->ostTarrowId = record->tarrowId;
    }
    if (loadout.modeId != Const::MODE_ASSIGNMENTS)
        for (auto& kolv : loadout.kolvs) kolv->additionalGadgets.clear();
    // A reference to the entry of team1: the branches below change the loadout itself. Prestige
    // sets -2 in friendly mode and otherwise 0, assignments set 0, and the remaining modes keep
    // what was chosen. The result is then copied to the entry of the map.
    int& difficulty = loadout.difficultyByTeamId["team1"];
    if (loadout.modeId == Const::MODE_PRESTIGE) {
        difficulty = loadout.modeConfig.get(Const::MODE_CONFIG_PRESTIGE_FRIENDLY_MODE, false) ? -2 : 0;
        GameWorld->lastLeaderboardSection = GameWorld->lastLeaderboardMultiplayer = "";
    } else if (loadout.modeId == Const::MODE_ASSIGNMENTS)
        difficulty = 0;
    else if (loadout.modeId == Const::MODE_VERSUS) {
        // Both sides play with the modifiers of both, each listed once: "a, b" of team1 and "b, c"
        // of team2 become "a, b, c".
        Ids modifiers;
        for (auto team : {"team1", "team2"})
            for (auto& id :
                 loadout.modeConfig.get(std::string(Const::MODE_CONFIG_VERSUSMODIFIERS) + team).as<Ids>())
                if (!holds(modifiers, id)) modifiers.push_back(id);
        loadout.modeConfig.set(Const::MODE_CONFIG_WORLDMODIFIERS, modifiers);
    }
    loadout.difficultyByTeamId["map"] = difficulty;
    loadout.saveTarrowsToTemplates();
    choices->keep("last");

    auto start = std::make_shared<LevelStartData>();
    start->loadout = loadout.asLoadoutWithTemplates();
    if (GameWorld->buildType == Const::EXHIBITION) start->tileDataPresetId = "Exhibition";
    Level->randomizeSeed(); // a new mine for each run
    Audio->stopMusic();
    // Clients are sent to a loading stage, while the landing is started on this machine alone.
    for (auto& client : Network->clients) client->startStage("stages/client/loading");
    StageManager->startStage("stages/landing/landing", start);
}
