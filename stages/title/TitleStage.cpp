/*
 * Builds the title, asks or tells the player what can't wait, then slides the menus in. onBuilt()
 * finds the nodes that the later steps use, build() takes the start data and clears what a session
 * left behind, and beforeStart() leads to greet(), which opens a popup or calls moveMenuIn().
 * After a popup the menus come in through its closing or its answer, and isMenuIn lets them do so
 * once.
 */
#include "stages/title/TitleStage.h"
#include "content/shared/Overlay.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "gui/savefallback/SaveFallbackPopup.h"
#include "stages/title/TitleInputProcessor.h"
#include "systems/Const.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/logger/Logger.h"
#include "systems/modding/Mods.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include <ranges>

REGISTER(TitleStage, c) {}

void TitleStage::onBuilt() {
    canvas = child("Canvas");
    overlay = canvas->child<Overlay>("Overlay");
    newGameMenu = canvas->descendant<Control>("NewGameMenu");
    continueGameMenu = canvas->descendant<Control>("ContinueGameMenu");
    connectMenus();
    connectFocus();
}
Button* TitleStage::button(std::string_view name) const { return canvas->descendant<Button>(name); }

void TitleStage::build(const StageData& data) {
    if (!Network->activeMods.empty()) Logger->info("active mods: " + Network->activeMods);
    startMode = data.value(0).text();
    messageToShow = data.value(1).text();
    additionalMessageToShow = data.value(2).text();
    triesAgain = bool(data.value(3));
    Lobby->resetState();
    Tarrows->clear();
    Level->loadout->tarrows.clear();
    Style->setPalette("palette_1_1");
    Style->init(this);
    showBuild();

    auto keys = make<TitleInputProcessor>();
    keys->closePanel.connect(this, &TitleStage::closeMenus);
    keys->integrate(this);
    // Marked as decided with online play off, so greet() passes over the online question.
    if (GameWorld->buildType == Const::EXHIBITION) {
        Options->onlineMultiplayerDecided = true;
        Options->allowOnlineMultiplayer = false;
        canvas->add(makeScene("stages/title/VideoPlayer"))->setName("VideoStreamPlayer");
    }
}

// Shows the kind of build, and hides the buttons of features that this build lacks.
void TitleStage::showBuild() {
    // buildType is the index here: 1 gives "Demo Build ", and dev mode makes that "Demo Build Dev
    // mode ". A new kind needs its entry at the matching place.
    constexpr const char* KINDS[] = {"", "Demo Build ", "Playtest Build ", "Exhibition Build "};
    std::string text = KINDS[GameWorld->buildType];
    if (GameWorld->devMode) text += "Dev mode ";
    if (GameWorld->qaOptions) text += "QA Build ";
    if (GameWorld->unlockAllButton) text += "Preview Build ";
    canvas->descendant<Label>("BuildLabel")->setText(text);
    auto version = canvas->descendant<Label>("VersionLabel");
    version->setText(GameWorld->getVersionPrint());
    if (GameWorld->qaOptions || GameWorld->devMode) {
        version->mouse = Control::Mouse::Take;
        version->received.connect(this, [version](InputEvent& event) {
            if (event.kind == InputEvent::Kind::MouseButton) input().setClipboard(version->text());
        });
    }

    // Negated because several features switch something off: lacks("disable_modding") is true
    // where modding may be shown.
    auto lacks = [](std::string_view feature) { return !BuildCustomization->hasFeature(feature); };
    bool exhibited = GameWorld->buildType == Const::EXHIBITION;
    button("OptionsButton")->setVisible(!exhibited && sceneExists("systems/options/OptionsPanel"));
    button("ModdingButton")
        ->setVisible(lacks("disable_modding") && sceneExists("systems/modding/ModdingPopup"));
    button("WhatsNewButton")->setVisible(!exhibited && lacks("disable_update_menu"));
    button("QuitButton")->setVisible(!exhibited && lacks("disable_pc_options"));
    button("PrestigeLeaderboardButton")->setVisible(GameWorld->isUnlocked(Const::MODE_PRESTIGE));
    button("UnlockEverythingButton")->setVisible(GameWorld->unlockAllButton);
    button("SendLogButton")->setVisible(GameWorld->devMode);
    for (auto part : {"HSeparator", "TitleLabel", "DescLabel"})
        canvas->descendant<Control>("Moding" + std::string(part))
            ->setVisible(lacks("porting_credits_splashscreen"));
    for (auto part : {"HSeparator", "TitleLabel", "HBoxContainer"})
        canvas->descendant<Control>("Porting" + std::string(part))
            ->setVisible(!lacks("porting_credits_splashscreen"));
    canvas->descendant<Control>("NoStreamContainer")->setVisible(GameWorld->buildType == Const::PLAYTEST);
    // slideIn() shows whatever it finds, so hiding wouldn't last. Once the container is freed,
    // slideIn() gets null and returns.
    if (lacks("enable_gamer_tag"))
        canvas->child("GamerTagContainer")->free();
    else
        canvas->descendant<GamerTagLabel>("GamerTagLabel")
            ->setGamerTag(Platform->getUsername(), Platform->getPlatformId());
}

// Links the two menus; going back returns to the last button.
void TitleStage::connectFocus() {
    // Asked anew at each focus change, as moveMenuIn() decides later whether the continue button
    // is visible.
    auto first = [this] {
        return button("ContinueButton")->isVisible() ? button("ContinueButton") : button("NewGameButton");
    };
    auto eachButton = [this](std::string_view menu, auto visit) {
        for (auto& child : canvas->descendant(menu)->children())
            if (auto found = as<Button>(child.get())) found->gotFocus.connect(this, [=] { visit(found); });
    };
    // Whichever side button got the focus last becomes the left neighbour of the first main
    // button, and right leads back from it.
    eachButton("AdditionalButtons", [first](Button* left) {
        first()->focusLeft = left;
        left->focusRight = first();
    });
    // From a small menu the way back leads to the button that opened it, never on to "Quit" beside it.
    eachButton("MainMenuButtons", [this](Button* opener) {
        for (auto menu : {newGameMenu, continueGameMenu})
            for (auto& inside : menu->child("Buttons")->children())
                as<Control>(inside.get())->focusLeft = opener;
    });
}

// ---- messages and questions before the menu ----

void TitleStage::beforeStart() {
    Options->updateWindowMode(true);
    GameWorld->setShowMouse(Options->useMouseMenus);
    Network->setMultiplayerMode(OFFLINE_SINGLEPLAYER);
    Audio->startIntro();
    // With a damaged file the notice comes first, and greet() waits for its closing, so two popups
    // don't compete for the keys.
    if (!GameWorld->notifyDamagedMetaFile) return greet();
    auto notice = makeScene<SaveFallbackPopup>("gui/savefallback/SaveFallbackPopup");
    canvas->add(notice);
    notice->closed.connect(this, &TitleStage::greet);
}

// The branches are in order of priority, and one at most is taken. If mods were switched off, for
// example, that message is shown in place of the one from the start data, and the online question
// isn't asked this time.
void TitleStage::greet() {
    const Folder& player = Program::current->settings.files.player;
    Mods::reachedTitle(player);
    if (Mods::wereSwitchedOff(player))
        openMessagePopup("modding.switchedoff", "", button("NewGameButton"));
    else if (startMode == Const::SHOW_MESSAGE) {
        auto keys = openMessagePopup(messageToShow, additionalMessageToShow, button("NewGameButton"));
        // Runs on the same signal as closePopup(), which was connected before it.
        if (triesAgain) keys->stopping.connect(this, &TitleStage::joinGame);
    } else if (!Options->onlineMultiplayerDecided &&
               !BuildCustomization->hasFeature("disable_allow_online_option"))
        openTelemetryPopup();
    else if (GameWorld->notifyKeybindingsReset)
        openKeybindingPopup();
    else
        moveMenuIn();
    // Outside the chain, so the panel can open on top of a question or while the menu is still on
    // its way.
    if (startMode == JOIN) joinGame();
}

// ---- the menus slide in ----

void TitleStage::moveMenuIn(double delay) {
    // The first caller sets the delay. Later calls, such as those from closePopup(), end here.
    if (std::exchange(isMenuIn, true)) return;
    // With the default delay the main menu starts at 1.6 s, the additional one at 1.8 s, version
    // and gamer tag at 2.2 s, and the focus is set at 1.9 s, halfway through the main menu's
    // slide.
    slideIn("MainMenu", delay);
    slideIn("AdditionalMenu", delay + 0.2);
    slideIn("VersionContainer", delay + moveDuration, true);
    slideIn("GamerTagContainer", delay + moveDuration, true);

    auto next = button("ContinueButton");
    next->setVisible(canContinue(true) || canContinue(false));
    if (!next->isVisible()) next = button("NewGameButton");
    // Each visible button overwrites the one before. Walking backwards therefore leaves the first
    // in the list as the left neighbour.
    for (auto& beside : canvas->descendant("AdditionalButtons")->children() | std::views::reverse)
        if (auto found = as<Button>(beside.get()); found && found->isVisible()) next->focusLeft = found;
    after(delay + moveDuration / 2, [next] { InputSystem->grabFocus(next); });
}

// Slides a menu in. Until then the menu is hidden, as its place is only known after the layout.
void TitleStage::slideIn(std::string_view name, double delay, bool fromAbove) {
    auto menu = canvas->child<Control>(name);
    if (!menu) return;
    menu->after(delay, [menu, fromAbove] {
        constexpr double GAP = 5;
        menu->show();
        Vec2 rest = menu->position();
        // Starts just outside the view: a container 40 high comes from y = -45, and in a view 1080
        // high a menu from below starts at 1085.
        menu->setPosition({rest.x, fromAbove ? -menu->size().y - GAP : View::of(menu).logicalSize().y + GAP});
        menu->tween().to(menu, "position", rest, moveDuration).ease(Easing::Cubic, Way::Out);
    });
}
