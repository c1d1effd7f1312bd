// The actions of the buttons in the title.
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "stages/title/PrestigeMenu.h"
#include "stages/title/TitleStage.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/telemetry/Backend.h"
#include "systems/telemetry/CrashReports.h"
#include <algorithm>

void TitleStage::connectMenus() {
    // Takes a method of the stage as well as a lambda, and several handlers can be connected to
    // one button.
    auto on = [this](std::string_view name, auto press) { button(name)->pressed.connect(this, press); };
    on("ContinueButton", &TitleStage::continueGame);
    // continueRun() asks for the save to be loaded, and the next stage starts from this signal.
    SaveGame->tarrowDataLoaded.connect(
        this, [] { StageManager->startStage("stages/deviceselection/deviceselection"); });
    on("ContinueSingleplayerButton", [this] { continueRun("singleplayer"); });
    on("ContinueMultiplayerButton", [this] {
        // The platform answers through the callback, perhaps after another stage has begun to
        // start; continueRun() checks for that itself.
        Platform->checkOnlinePrivilege([this](bool granted) {
            if (granted) continueRun("multiplayer");
        });
    });
    on("NewGameButton", &TitleStage::newGame);
    on("SingleplayerButton", &TitleStage::playAlone);
    on("SplitscreenButton", &TitleStage::playTogether);
    on("HostMultiplayerButton", &TitleStage::hostGame);
    on("JoinMultiplayerButton", &TitleStage::joinGame);
    for (auto [name, scene] : {std::pair{"OptionsButton", "systems/options/OptionsPanel"},
                               {"ModdingButton", "systems/modding/ModdingPopup"}})
        on(name, [this, name, scene] {
            Audio->sound("gui_title_options");
            openScene(scene, button(name));
        });
    auto panel = [&](std::string_view name, const char* panel, const char* sound) {
        on(name, [this, name, panel, sound] {
            Audio->sound(sound);
            openPanel(panel, button(name));
        });
    };
    panel("PrestigeLeaderboardButton", "PrestigePanel", "gui_select");
    // A second handler for the same button: the one above opens the panel, this one fills it.
    on("PrestigeLeaderboardButton", [this] { descendant<PrestigeMenu>("PrestigePanel")->loadData(); });
    panel("WhatsNewButton", "PatchNotesPanel", "gui_select");
    panel("CreditsButton", "CreditsPanel", "gui_title_credits");
    on("QuitButton", &TitleStage::quitGame);
    on("UnlockEverythingButton", [this] {
        Audio->sound("gui_select");
        GameWorld->unlockEverything();
        button("UnlockEverythingButton")->setDisabled(true);
    });
    on("SendLogButton", &TitleStage::sendLog);
}

// ---- the two small menus beside the main one, of which one is open at a time ----

void TitleStage::openMenu(Control* menu) {
    Audio->sound("gui_select");
    newGameMenu->setVisible(menu == newGameMenu);
    continueGameMenu->setVisible(menu == continueGameMenu);
}
void TitleStage::closeMenus() {
    // Read before both menus are hidden, as it decides which button of the main menu gets the
    // focus back. With no menu open, the focus stays where it is.
    bool wasNewGame = newGameMenu->isVisible();
    if (!wasNewGame && !continueGameMenu->isVisible()) return;
    newGameMenu->hide();
    continueGameMenu->hide();
    InputSystem->grabFocus(button(wasNewGame ? "NewGameButton" : "ContinueButton"));
}

// ---- continuing a run ----

bool TitleStage::canContinue(bool alone) const {
    // A saved multiplayer run doesn't count in builds without multiplayer, while a single-player
    // run needs nothing but its save.
    return SaveGame->hasAutosave(alone) && (alone || !BuildCustomization->hasFeature("disable_multi"));
}
void TitleStage::continueGame() {
    // Without a multiplayer run there is nothing to choose: a single-player run continues at once,
    // and with neither nothing happens. If there is only a multiplayer run, the menu still opens,
    // with the single-player button disabled and the focus on the other.
    if (!canContinue(false)) return canContinue(true) ? continueRun("singleplayer") : void();
    openMenu(continueGameMenu);
    auto alone = button("ContinueSingleplayerButton");
    alone->setDisabled(!canContinue(true));
    InputSystem->grabFocus(alone->isDisabled() ? button("ContinueMultiplayerButton") : alone);
}
void TitleStage::continueRun(const std::string& folder) {
    // The buttons can still be pressed while the stage is ending, and a load must not begin then.
    if (stageEnding) return;
    Audio->sound("gui_title_continue");
    SaveGame->loadRollingSavegame(folder);
    for (auto name : {"ContinueButton", "ContinueSingleplayerButton", "ContinueMultiplayerButton"})
        button(name)->setDisabled(true);
}

// ---- new games ----

void TitleStage::newGame() {
    if (BuildCustomization->hasFeature("disable_multi")) return playAlone();
    openMenu(newGameMenu);
    InputSystem->grabFocus(button("SingleplayerButton"));
}
// Returns true if this press must not start a game yet. With a saved run of the same kind, the
// first press only shows the notice and returns true. Further presses also return true until
// `replacesReading` is over; the next one returns false and the caller goes on. Without a saved
// run it is false at once.
bool TitleStage::replacesRun(bool alone, Button* pressed) {
    auto notice = descendant<Control>("ReplacesNotice");
    if (!canContinue(alone)) return false;
    if (notice->isVisible()) return !replacesReading.isOver();
    constexpr double GAP_BETWEEN_MENUS = 48;
    Audio->sound("gui_quit_ask");
    Rect place = pressed->shownArea();
    // To the right of the button and level with its middle: for a button that ends at x = 300 with
    // its centre at y = 200, a notice 80 high is placed at {348, 160}.
    notice->setPosition({place.end().x + GAP_BETWEEN_MENUS, place.centre().y - notice->size().y / 2});
    notice->show();
    replacesReading.begin();
    // All buttons share one notice. Hiding it when the focus leaves makes the next button ask for
    // itself, instead of taking this notice as already read. Each showing connects anew, so the
    // connection must end after one use.
    pressed->lostFocus.connect(notice, [notice] { notice->hide(); }).once();
    return true;
}
void TitleStage::playAlone() {
    // newGame() calls this directly in builds without multiplayer. The small menu is closed then,
    // so the notice belongs beside NewGameButton.
    bool hasMenu = newGameMenu->isVisible();
    if (replacesRun(true, button(hasMenu ? "SingleplayerButton" : "NewGameButton"))) return;
    Audio->sound("gui_title_newgame");
    startLoadout();
}
// Sets the mode and the first player now, as the next stage needs both when it is built. The first player is
// the one who pressed the button.
void TitleStage::playTogether() {
    if (replacesRun(false, button("SplitscreenButton"))) return;
    Audio->sound("gui_title_newgame_splitscreen");
    // If another stage is already starting, the mode and the players must stay as that stage needs
    // them.
    if (!startLoadout()) return;
    Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
    Options->setUseGamepad(false); // in split screen, this accepts presses of all pads
    auto pads = input().pads();
    // Pads count from 0 but input devices from 1, so pad 0 joins as 1. If no pad has just pressed
    // ui_accept, the player joins as 0. This has to run while the press is still new, or
    // justPressed() finds nothing.
    auto inHand =
        std::ranges::find_if(pads, [](int pad) { return input().justPressed("ui_accept", pad + 1); });
    Lobby->simpleAdd(inHand == pads.end() ? 0 : *inHand + 1);
}
bool TitleStage::startLoadout() {
    if (stageEnding) return false; // another stage is starting already, for example by an invitation
    StageManager->startStage("stages/loadout/multiplayerloadout");
    for (auto name :
         {"SingleplayerButton", "SplitscreenButton", "HostMultiplayerButton", "JoinMultiplayerButton"})
        button(name)->setDisabled(true);
    return true;
}

// ---- playing with others ----

void TitleStage::hostGame() {
    auto host = button("HostMultiplayerButton");
    if (!replacesRun(false, host)) goOnline(host, "stages/title/host_session_panel");
}
void TitleStage::joinGame() { goOnline(button("JoinMultiplayerButton"), "stages/title/join_session_panel"); }

void TitleStage::goOnline(Button* from, const std::string& panel) {
    Audio->sound("gui_select");
    // While the platform is being asked, a further press can't reach the button. Losing the focus
    // also hides a notice that replacesRun() has shown beside it.
    from->releaseFocus();
    Platform->checkOnlinePrivilege([=, this](bool granted) {
        later([=, this] {
            // Comes before the check, so that a refusal doesn't leave the title without a focus.
            InputSystem->grabFocus(from);
            if (!granted) return;
            // A lambda, because it is asked twice: now, and again after the popup, when the
            // consent may have changed.
            auto mayOpen = [] {
                return !BuildCustomization->hasFeature("disable_lan_multiplayer") ||
                       GameWorld->isAllowOnlineMultiplayer();
            };
            if (mayOpen()) return openScene(panel, from);
            // This build has no local network play, so it needs online services.
            auto keys = openTelemetryPopup();
            keys->canClose = true;
            // Without consent the player is simply back at the button, and no panel opens.
            keys->stopping.connect(this, [=, this] {
                InputSystem->grabFocus(from);
                if (mayOpen()) openScene(panel, from);
            });
        });
    });
}

void TitleStage::sendLog() {
    // The same random number goes into the report, the program's log and the message, so that a
    // player's report can be matched with its log.
    std::string id = std::to_string(Program::current->random.whole());
    std::string report = CrashReports->send("Remote Upload: Log " + id);
    // An empty result means that the upload failed.
    if (report.empty()) return void(openMessagePopup("title.sendlog.failed", "", button("NewGameButton")));
    Program::current->log.info("uploaded the log with the id " + id);
    openMessagePopup("Log successfully uploaded with ID " + id +
                         ". Please give this ID to the developer when reporting the issue.",
                     "Report: " + report, button("NewGameButton"));
}

void TitleStage::quitGame() {
    Audio->sound("gui_quit_confirm");
    Backend->event("game_quit");
    // Events are collected before they are sent, so the rest has to go out now, game_quit
    // included.
    Backend->sendBufferedEvents();
    // The short delay lets the sound be heard before the program ends.
    after(0.4, [] { Program::current->quit(); });
}
