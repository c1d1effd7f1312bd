/*
 * Lets the player choose between local and online play, and opens the session in start(). A local
 * host or a platform lobby is known to work or not as soon as the call returns, and then leads
 * straight to enter(). The lobby server answers later, by the signals `hosted` and `hostFailed`,
 * which lead to enter() or fail(). Until then StartButton is disabled; fail() enables it again,
 * and so does a change to local play.
 */
#include "stages/title/HostSessionPanel.h"
#include "engine/net/Addresses.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "stages/title/TitleStage.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(HostSessionPanel, c) {}

void HostSessionPanel::onBuilt() {
    descendant<Button>("StartButton")->pressed.connect(this, &HostSessionPanel::start);
    for (bool online : {false, true})
        descendant<Toggle>(online ? "CloudButton" : "LANButton")->pressed.connect(this, [this, online] {
            Audio->sound("gui_select");
            choose(online);
        });
    descendant<TextField>("LobbyServer")->confirmed.connect(this, [this](std::string) { start(); });
    OnlineLobbies->hosted.connect(this, &HostSessionPanel::enter);
    OnlineLobbies->hostFailed.connect(this, &HostSessionPanel::fail);
    descendant<CheckBox>("SplitscreenCheckBox")->changed.connect(this, [](bool on) {
        Audio->sound("gui_select");
        Options->enableSplitScreen = on;
    });
}
void HostSessionPanel::onReady() {
    Style->init(this);
    // Silently, as this isn't a press by the player and shouldn't click.
    descendant<CheckBox>("SplitscreenCheckBox")->setOnSilently(Options->enableSplitScreen);
    std::string addresses;
    for (auto& each : ownAddresses()) addresses += (addresses.empty() ? "" : "   ") + each;
    descendant<Label>("AddressLabel")
        ->setText(addresses.empty() ? translated("multiplayer.error.connection") : addresses);
    descendant<TextField>("LobbyServer")->setText(OnlineLobbies->server());
    bool isLocalGone(BuildCustomization->hasFeature("disable_lan_multiplayer"));
    descendant<Control>("Kinds")->setVisible(!isLocalGone);
    // Online comes first only if the player chose it last time, still consents and a lobby server
    // is set. Builds without local play have no choice; there, TitleStage::goOnline() opens this
    // panel only with consent. Calls show() and not choose(), which would overwrite lastHostMode.
    show(isLocalGone || (GameWorld->lastHostMode == "online" && GameWorld->isAllowOnlineMultiplayer() &&
                         OnlineLobbies->isReady()));
    InputSystem->grabFocus(descendant<Button>("StartButton"));
}
void HostSessionPanel::onLeave() { OnlineLobbies->giveUp(); }

bool HostSessionPanel::isOnline() const { return descendant<Toggle>("CloudButton")->isOn(); }

// Asks for the player's consent before online play. Without it the local network is used.
void HostSessionPanel::choose(bool online) {
    if (online && !GameWorld->isAllowOnlineMultiplayer()) {
        auto keys = ancestor<TitleStage>()->openTelemetryPopup();
        // When the popup ends, choose() runs again with the consent itself as its argument. So it
        // can't ask twice: with consent it passes the check above, without it `online` is false
        // and the local network is shown.
        keys->stopping.connect(this, [this] {
            choose(GameWorld->isAllowOnlineMultiplayer());
            InputSystem->grabFocus(descendant<Button>("StartButton"));
        });
        return;
    }
    GameWorld->lastHostMode = online ? "online" : "local";
    show(online);
}
void HostSessionPanel::show(bool online) {
    descendant<Toggle>(online ? "CloudButton" : "LANButton")->setOn(true);
    descendant<Control>("OnlineContainer")->setVisible(online);
    descendant<Control>("LANContainer")->setVisible(!online);
    if (online) return;
    OnlineLobbies->giveUp(); // the lobby server's answer may still be on its way
    // start() may have disabled it while waiting for the server that has just been given up.
    descendant<Button>("StartButton")->setDisabled(false);
}

void HostSessionPanel::start() {
    if (!isOnline()) {
        if (Network->createEnetHost()) enter(); // if it fails, it has shown a message
        return;
    }
    if (!GameWorld->isCrossplayEnabled() && Platform->canCreatePlatformLobby()) {
        Platform->createPlatformLobby();
        // The mode tells whether the lobby came about. If it didn't, the panel stays open and the
        // button can be pressed again.
        if (Network->multiplayerMode == ONLINE_PLATFORM) enter();
        return;
    }
    auto server = descendant<TextField>("LobbyServer");
    // Stored before isReady() is asked, so that the check is about the address typed now.
    OnlineLobbies->setServer(server->text());
    if (!OnlineLobbies->isReady()) return InputSystem->grabFocus(server);
    // Disabled before the request, so that a failure reported during the call can still enable it
    // in fail().
    descendant<Button>("StartButton")->setDisabled(true);
    OnlineLobbies->host();
}
void HostSessionPanel::enter() {
    for (auto name : {"LANButton", "CloudButton", "StartButton"}) // a second press would open another session
        descendant<Button>(name)->setDisabled(true);
    Options->saveOptions();
    Audio->sound("gui_title_newgame");
    StageManager->startStage("stages/loadout/multiplayerloadout");
}
void HostSessionPanel::fail(const std::string& reason) {
    auto start = descendant<Button>("StartButton");
    start->setDisabled(false);
    ancestor<TitleStage>()->openMessagePopup(reason, "", start, false);
}
