/*
 * Shows the pause menu, chooses which buttons appear and carries out what they do. onBuilt finds
 * the parts and connects the buttons, and onReady fills them in and starts the fade. Resuming
 * raises the close signal, and fadeOut later frees the menu. Buttons that end or leave the run
 * need two presses: the first shows a notice through ask, the second acts if that notice is still
 * up and the time to read it is over. `asking` holds the current notice, while `closed` and
 * `concluded` make the handlers ignore late presses.
 */
#include "content/pause/PauseMenu.h"
#include "content/pause/HelpCard.h"
#include "content/playerlist/PlayerListPanel.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/AllTutorialsPopup.h"
#include "engine/input/Input.h"
#include "engine/net/Call.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/network/PlayerNews.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"

REGISTER(PauseMenu, c) { c.field("chatAddress", &PauseMenu::chatAddress); }

namespace {
constexpr double FADE_IN_SECONDS = 0.3, NOTICE_FADE_SECONDS = 0.2, QUIT_DELAY_SECONDS = 0.4;
constexpr auto OPTIONS_SCENE = "systems/options/OptionsPanel",
               TUTORIALS_SCENE = "content/tutorials/AllTutorialsPopup",
               PLAYERS_SCENE = "content/playerlist/PlayerListPanel";

bool has(std::string_view feature) { return bool(BuildCustomization->hasFeature(feature)); }
} // namespace

void PauseMenu::onBuilt() {
    join("pauseMenu");
    join("gamepadListeners");
    menu = child<Control>("Menu");
    title = menu->descendant<Label>("Title");
    left = child<Control>("Left"), right = child<Control>("Right");
    backdrop = child<ColourRect>("Backdrop");
    help = descendant<HelpCard>("SupportBox");
    makerBox = descendant<Control>("MakerBox");
    quitNotice = child<Control>("ReallyQuitToTitlePopup");
    restartNotice = child<Control>("ReallyRestartPopup");
    leaveNotice = child<Control>("ReallyLeavePopup");
    connectButtons();
}

void PauseMenu::connectButtons() {
    // Finds a button by its name in the scene and connects it, so these names must match those in
    // the scene.
    auto button = [this](std::string_view name, auto act) {
        auto found = descendant<Button>(name);
        found->pressed.connect(this, act);
        return found;
    };
    resumeButton = button("ButtonResume", &PauseMenu::resume);
    restartButton = button("ButtonRestartRun", &PauseMenu::restartRun);
    titleButton = button("ButtonBackToTitle", &PauseMenu::backToTitle);
    quitButton = button("ButtonQuitGame", &PauseMenu::quitGame);
    for (auto [name, scene] : {std::pair("ButtonOptions", OPTIONS_SCENE),
                               {"ButtonTutorials", TUTORIALS_SCENE},
                               {"ButtonPlayerList", PLAYERS_SCENE}}) {
        auto from = descendant<Button>(name);
        from->pressed.connect(this, [=, this] { openScreen(scene, from); });
    }
    button("ButtonInvite", [] {
        Audio->sound("gui_select");
        Platform->showInviteUi();
    });
    button("ButtonChat", [this] {
        Audio->sound("gui_select");
        Platform->openWebPage(chatAddress);
    });
    leaveButton = descendant<Button>("ButtonDisconnect");
    // Uses the raw event instead of `pressed`, because leave has to know which device pressed the
    // button.
    leaveButton->received.connect(this, &PauseMenu::leave);
    // The check is put off until the focus has settled. Done at once, it could find no button
    // focused while the focus moves from "title" to "quit", and would dismiss the notice that both
    // share.
    for (auto each : {restartButton, titleButton, quitButton, leaveButton})
        each->lostFocus.connect(this, [this] { later([this] { dismissWithoutFocus(); }); });
}

void PauseMenu::onReady() {
    Style->init(this);
    chooseButtons();
    showVersion();
    onInputMethodChanged();
    fadeIn(FADE_IN_SECONDS);
}

void PauseMenu::chooseButtons() {
    bool withPlatform = Network->multiplayerMode == ONLINE_PLATFORM || Network->inCrossplayGame();
    bool exhibition = GameWorld->buildType == Const::EXHIBITION;
    Tarrow* own = Tarrows->getLocalTarrowByDeviceId(deviceId);
    // A device without a Tarrow of its own is treated as one of "team1".
    std::string team = own ? own->teamId : "team1";
    // Leaving alone makes sense if others at this machine play on and the team keeps at least one
    // Tarrow.
    bool mayLeave = Tarrows->isLocalMultiplayer() && Tarrows->getAllOfTeam(team).size() > 1;

    auto show = [this](std::string_view name, bool shown) { descendant<Control>(name)->setVisible(shown); };
    show("ButtonOptions", sceneExists(OPTIONS_SCENE) && (!exhibition || GameWorld->devMode));
    show("ButtonTutorials", sceneExists(TUTORIALS_SCENE));
    show("ButtonInvite", withPlatform && has("enable_invite_friend_button") && StageManager->isInLoadout());
    show("ButtonChat", chatAddress.starts_with("https://") && !has("disable_pc_options"));
    show("ButtonPlayerList", withPlatform && has("enable_player_list"));
    show("ButtonDisconnect", mayLeave);
    show("ButtonRestartRun", Network->isServer() && StageManager->isInLevel());
    show("ButtonQuitGame", !has("disable_pc_options") && (!exhibition || GameWorld->devMode));
    show("Logo", !exhibition);
}

// The code is shown in two groups of three, as people read it out. It arrives a moment after hosting began.
void PauseMenu::showJoinCode() {
    descendant<Control>("JoinCodeContainer")->setVisible(Network->inCrossplayGame());
    const std::string& code = OnlineLobbies->joinCode;
    // The empty code has to be caught first, as substr(3) throws for a text shorter than three
    // characters.
    descendant<Label>("JoinCode")
        ->setText(code.empty() ? "multiplayer.host.joincodeunavailable"
                               : code.substr(0, 3) + " " + code.substr(3));
}

// In a game with others the world goes on until all of them have opened this menu.
void PauseMenu::showTitle() {
    // The title stays as it is while the menu fades out.
    if (closed) return;
    title->setText(!GameWorld->paused ? "pause.title.goeson" : "pause.title");
}

// In test builds a click copies the version, for reports.
void PauseMenu::showVersion() {
    auto label = descendant<Label>("VersionLabel");
    label->setText(GameWorld->getVersionPrint());
    if (!GameWorld->qaOptions && !GameWorld->devMode) return;
    label->mouse = Control::Mouse::Take;
    label->received.connect(this, [label](InputEvent& event) {
        if (event.kind == InputEvent::Kind::MouseButton) input().setClipboard(label->text());
    });
}

void PauseMenu::onInputMethodChanged() { help->fill(deviceId); }

// ---- opening and closing ----

void PauseMenu::fadeIn(double t) {
    constexpr double START_IN_WIDTHS = 1.5; // how far outside the boxes begin, in their own widths
    concluded = false;
    Audio->sound("gui_pause_start");
    Audio->muteSounds();
    for (auto notice : {quitNotice, restartNotice, leaveNotice}) notice->hide();

    menu->setScale({0, 0});
    // The focus comes when the menu has reached its full size. If the menu was closed in the
    // meantime, the focus is left alone.
    tween().to(menu, "scale", Vec2::ONE, t).ease(Easing::Cubic, Way::Out).call([this] {
        if (!closed) InputSystem->grabFocus(resumeButton);
    });
    backdrop->colour = Style->OVERLAY_COLOR_OUT;
    tween().to(backdrop, "colour", Style->OVERLAY_COLOR_IN, t / 2);
    // With a help card 400 wide, the left side starts at -600. The sides take 2 * t to arrive,
    // twice as long as the menu itself.
    left->setPosition({-START_IN_WIDTHS * help->size().x, 0});
    right->setPosition({START_IN_WIDTHS * makerBox->size().x, 0});
    for (auto side : {left, right}) tween().to(side, "position", Vec2(), 2 * t).ease(Easing::Cubic, Way::Out);
}

void PauseMenu::fadeOut(double t) {
    quit("pauseMenu"); // pictures of keys show the devices of their own players again
    // From here on the handlers of the buttons return at once, although the menu stays visible
    // until the tween ends.
    closed = true;
    Audio->sound("gui_pause_stop");
    Audio->unmuteSounds();
    // The backdrop waits for half the time and so ends together with the rest: for t = 0.3 it
    // changes from 0.15 to 0.3 seconds.
    tween().to(backdrop, "colour", Style->OVERLAY_COLOR_OUT, t / 2).delay(t / 2);
    tween().to(left, "position", Vec2(-help->size().x, 0), t);
    tween().to(right, "position", Vec2(makerBox->size().x, 0), t);
    // The menu frees itself at the end of this tween, so nothing may use it after that.
    tween().to(menu, "scale", Vec2(), t).ease(Easing::Cubic, Way::Out).call([this] { free(); });
    for (auto notice : {quitNotice, restartNotice, leaveNotice}) notice->hide();
}

// ---- notices that ask for a second press ----

void PauseMenu::ask(Control* notice, const Button* beside) {
    Audio->sound("gui_quit_ask");
    // A fade from dismiss that is still running would hide its notice at the end, even if that
    // notice has just been asked for again.
    if (noticeFade) noticeFade->kill();
    for (auto each : {quitNotice, restartNotice, leaveNotice}) each->setVisible(each == notice);
    asking = notice, askingBeside = beside;
    // Starts the time in which a second press is ignored, so that a quick double press can't
    // confirm a notice nobody has read.
    reading.begin();
    makerBox->hide(); // the notice would cover half of it
    notice->setOpacity(0);
    Tween& fade = tween();
    noticeFade = &fade;
    fade.to(notice, "opacity", 1, NOTICE_FADE_SECONDS);
}
// The menu moves when the window changes its size.
void PauseMenu::placeNotice() {
    constexpr double NOTICE_DISTANCE = 24;
    if (!asking) return;
    // Right of the menu and centred on the button: for a button centre at y = 300 and a notice 100
    // high, the notice starts at y = 250.
    asking->setPosition({menu->shownArea().end().x + NOTICE_DISTANCE,
                         askingBeside->shownArea().centre().y - asking->size().y / 2});
}
void PauseMenu::dismiss(Control* notice) {
    // Does nothing unless this very notice is the current one, so callers can dismiss a notice
    // without checking whether it is shown.
    if (closed || asking != notice) return;
    // Cleared before the fade ends, so a press during the fade asks again instead of confirming.
    asking = nullptr;
    makerBox->show();
    if (noticeFade) noticeFade->kill();
    Tween& fade = tween();
    noticeFade = &fade;
    // The time shrinks with the opacity: a notice that is half visible takes 0.1 seconds instead
    // of 0.2.
    fade.to(notice, "opacity", 0, NOTICE_FADE_SECONDS * notice->opacity()).call([notice] { notice->hide(); });
}
// A match of two teams ends for all when the last players of a team leave.
static bool isTeamHere() {
    return Level->teams.size() > 1 && std::ranges::any_of(Level->teams, [](auto& team) {
               auto& all = Tarrows->getAllOfTeam(team);
               // The check for an empty team is needed because all_of is true for an empty list,
               // and a team without players would count as being here.
               return !all.empty() && std::ranges::all_of(all, &Tarrow::isPlayedHere);
           });
}
// Tells what happens to the run. A run that is left during a wave continues before that wave.
void PauseMenu::enterQuitConfirmation() {
    SaveGame->saveRollingSavegame(true); // now, as it may fail
    auto isAttacked = [](auto& team) { return Data->flag(team, ".monsters.wavepresent"); };
    std::string text = "pause.reallyquit.kept";
    // The first case that fits decides, so the order matters: a guest is never told about saving,
    // and a run that isn't kept is reported before a wave is considered.
    if (!StageManager->isInLevel())
        text = "pause.reallyleave.hall";
    else if (!Network->isServer())
        text = isTeamHere() ? "pause.reallyquit.match" : "pause.reallyleave";
    else if (!SaveGame->allowSaving)
        text = "pause.reallyquit";
    else if (!SaveGame->isKept)
        text = "pause.reallyquit.full";
    else if (std::ranges::any_of(Level->teams, isAttacked))
        text = "pause.reallyquit.wave";
    bool endsForOthers = Network->isServer() && !Network->clients.empty();
    // Both parts are translated here, since the joined text is no longer a key that the label
    // could look up.
    if (endsForOthers) text = translated("pause.reallyquit.others") + " " + translated(text);
    quitNotice->child<Label>("Label")->setText(text);
    // The title and quit buttons share this notice, and it stands beside the title button
    // whichever of them was pressed. Once it is up, a press on either one confirms that button's
    // own action.
    ask(quitNotice, titleButton);
}
void PauseMenu::exitQuitConfirmation() { dismiss(quitNotice); }
void PauseMenu::hideRestartConfirmation() { dismiss(restartNotice); }

void PauseMenu::dismissWithoutFocus() {
    if (!restartButton->hasFocus()) hideRestartConfirmation();
    // Moving between the two buttons that share the notice keeps it open.
    if (!titleButton->hasFocus() && !quitButton->hasFocus()) exitQuitConfirmation();
    if (!leaveButton->hasFocus()) dismiss(leaveNotice);
}

// ---- the buttons ----

void PauseMenu::resume() {
    // The exchange lets just the first press through, as `closed` isn't set until fadeOut runs.
    if (closed || std::exchange(concluded, true)) return;
    Audio->sound("gui_back");
    close();
}

// Opens a screen over the menu. When it closes, the menu shows again and `from` has the focus.
void PauseMenu::openScreen(const std::string& scene, Button* from) {
    if (closed) return;
    Audio->sound("gui_select");
    Control* screen = makeScene<Control>(scene);
    // If the scene can't be made, the menu stays visible and keeps working.
    if (!screen) return;
    auto keys = PopupInput::makeFor(screen, deviceId);
    keys->blockStickMove = true;
    if (auto tutorials = as<AllTutorialsPopup>(screen))
        tutorials->tarrow = Tarrows->getLocalTarrowByDeviceId(deviceId);
    // The player list can close itself. Its signal ends the processor, which leads to the same
    // clean-up as closing by key.
    if (auto players = as<PlayerListPanel>(screen))
        players->close.connect(keys, &InputProcessor::desintegrate);
    // The screen is held weakly because it may be gone before the processor stops. The menu's own
    // parts come back before the focus is given, as the button lies inside one of them.
    keys->stopping.connect(this, [this, from, screen = Weak<Control>(screen)] {
        if (screen) screen->free();
        for (auto own : {menu, left, right}) own->show();
        InputSystem->grabFocus(from);
    });
    for (auto own : {menu, left, right}) own->hide();
    add(screen);
    keys->integrate(this);
}

// Called for each button that leaves the run. `event` records which one it was, for balancing the game;
// empty: records nothing.
void PauseMenu::depart(std::string_view event) {
    Audio->sound("gui_quit_confirm");
    // Set at once, so that no second press can start another way out while this one is under way.
    closed = true;
    for (auto button : {titleButton, quitButton, restartButton}) button->setDisabled(true);
    if (event.empty()) return;
    Backend->event(event);
    // Sent right away, because the run or the whole program is about to end.
    Backend->sendBufferedEvents();
}

void PauseMenu::restartRun() {
    if (closed) return;
    // The first press ends here. A press that comes too early is dropped below, and the notice
    // stays up for another one.
    if (asking != restartNotice) return ask(restartNotice, restartButton);
    if (!reading.isOver()) return;
    depart("game_restarted");
    Audio->stopMusic();
    // Takes back the muting from fadeIn, as this handler doesn't go through fadeOut.
    Audio->unmuteSounds();
    Network->restartRun();
}

void PauseMenu::backToTitle() {
    if (closed) return;
    if (asking != quitNotice) return enterQuitConfirmation();
    if (!reading.isOver()) return;
    // Saves again, since a game with others may have gone on while the notice was up.
    SaveGame->saveRollingSavegame(true);
    depart("");
    if (Network->isServer() && Level->loadout) Level->loadout->updateTemplates();
    bool exhibition = GameWorld->buildType == Const::EXHIBITION;
    // A session with others is closed through the network. Offline games and exhibition builds
    // reset the lobby and change the stage here, the latter to the loadout instead of the title.
    if (!exhibition && !Network->isOfflineMode()) return Network->closeSession();
    Lobby->resetState();
    StageManager->startStage(exhibition ? "stages/loadout/multiplayerloadout" : "stages/title/title");
}

void PauseMenu::quitGame() {
    if (closed) return;
    if (asking != quitNotice) return enterQuitConfirmation();
    if (!reading.isOver()) return;
    SaveGame->saveRollingSavegame(true);
    PlayerNews->sayGoodbye();
    depart("game_quit");
    // The delay gives the farewell and the recorded event a moment to go out before the program
    // ends.
    after(QUIT_DELAY_SECONDS, [] { Program::current->quit(); });
}

// Only the player whose device pressed the button leaves; the others at this machine play on.
void PauseMenu::leave(const InputEvent& event) {
    // This gets all events of the button, including releases and other keys, so it acts just when
    // "ui_select" begins.
    if (closed || concluded || !input().begins(event, "ui_select")) return;
    if (asking != leaveNotice) return ask(leaveNotice, leaveButton);
    if (!reading.isOver()) return;
    // A device that no local Tarrow uses can't name a player, so ANY_DEVICE is sent instead.
    int device = Tarrows->getLocalTarrowByDeviceId(event.device()) ? event.device() : ANY_DEVICE;
    Network->rpcServer(remote(Lobby.get(), &LobbyService::remove, device, int(Tarrows->local.getCount())));
    // Blocks resume and further presses here until fadeOut sets `closed`.
    concluded = true;
    close();
}
