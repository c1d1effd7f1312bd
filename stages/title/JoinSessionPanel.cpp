/*
 * Lists the games that Discovery reports between onReady() and onLeave(), and joins by address or
 * by code. Local servers and platform lobbies both go through list(), which refreshes a known row
 * or adds a new one. A row that expires reports it by `freed`, and the panel then forgets its
 * pointer and passes the focus on. The typed address and the lobby server are kept outside the
 * panel, so they are still there when it opens again. `waitsForGame` decides whether a new row may
 * take the focus.
 */
#include "stages/title/JoinSessionPanel.h"
#include "engine/scene/Scene.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "game/GameWorld.h"
#include "gui/panels/numpad_panel/NumpadPanel.h"
#include "stages/title/LobbyEntry.h"
#include "stages/title/TitleStage.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"
#include <cmath>

REGISTER(JoinSessionPanel, c) {}

void JoinSessionPanel::onBuilt() {
    lobbies = descendant("Lobbies");
    cancel = descendant<Control>("CancelButton");
    address = descendant<TextField>("Address");
    address->confirmed.connect(this, [this](std::string) { join(); });
    descendant<Button>("JoinButton")->pressed.connect(this, &JoinSessionPanel::join);
    descendant<Button>("JoinWithCode")->pressed.connect(this, &JoinSessionPanel::joinByCode);
    descendant<NumpadPanel>("NumPadPanel")->accepted.connect(this, &JoinSessionPanel::joinByCode);
    address->changed.connect(this, [](const std::string& typed) { Discovery->typedAddress = typed; });
    auto server = descendant<TextField>("LobbyServer");
    // Stored with every change, so that isReady() in joinByCode() is about the text in the field.
    server->changed.connect(this, [](const std::string& typed) { OnlineLobbies->setServer(typed); });
    server->confirmed.connect(this, [this](std::string) { joinByCode(); });
    descendant<Button>("LocalOnly")->pressed.connect(this, [this] {
        auto keys = ancestor<TitleStage>()->openTelemetryPopup();
        // The popup can give or withhold consent, so everything that depends on it is set anew,
        // also the mode that the panel for hosting starts with. With consent, showOnline() hides
        // LocalOnly, so the focus has to go to JoinWithCode.
        keys->stopping.connect(this, [this] {
            GameWorld->lastHostMode = GameWorld->isAllowOnlineMultiplayer() ? "online" : "local";
            showOnline();
            bool isAllowed = GameWorld->isAllowOnlineMultiplayer();
            InputSystem->grabFocus(descendant<Control>(isAllowed ? "JoinWithCode" : "LocalOnly"));
        });
    });
    OnlineLobbies->joinCodeFailed.connect(this, &JoinSessionPanel::codeFailed);
    descendant<CheckBox>("SplitscreenCheckBox")->changed.connect(this, [](bool on) {
        Options->enableSplitScreen = on;
    });
}
void JoinSessionPanel::onReady() {
    Style->init(this);
    descendant<CheckBox>("SplitscreenCheckBox")->setOnSilently(Options->enableSplitScreen);
    descendant<TextField>("LobbyServer")->setText(OnlineLobbies->server());
    showOnline();
    address->setText(Discovery->typedAddress);
    // An address typed earlier suggests that the player wants it again, so the field gets the
    // focus and new rows leave it there.
    waitsForGame = Discovery->typedAddress.empty();
    InputSystem->grabFocus(waitsForGame ? cancel : address);
    // Once the player has moved away from the button, a game found later mustn't pull the focus to
    // itself.
    cancel->lostFocus.connect(this, [this] { waitsForGame = false; });
    Discovery->serverFound.connect(this, [this](const LocalServer& server) {
        list(foundServers, server.ipAddress, server, &LobbyEntry::setServer);
    });
    Discovery->lobbyFound.connect(this, [this](const PlatformLobby& lobby) {
        list(foundLobbies, lobby.lobbyId, lobby, &LobbyEntry::setLobby);
    });
    // Comes last, so that a game reported at once finds both signals connected.
    Discovery->startDiscovering();
}
void JoinSessionPanel::onLeave() {
    Discovery->stopDiscovering();
    OnlineLobbies->giveUp();
}

void JoinSessionPanel::frame(double) {
    // Pulses between 0.2 and 1, once in about 3.1 seconds.
    descendant<Control>("DiscoverLabel")
        ->setOpacity(0.6 + 0.4 * std::sin(0.002 * double(Program::current->milliseconds())));
}

// Adds new games at the end, so that no row moves while a player chooses it.
template <class Found> void JoinSessionPanel::list(Entries& entries, const std::string& key,
                                                   const Found& found,
                                                   void (LobbyEntry::*set)(const Found&)) {
    // A game found again only restarts its row's time; the row keeps the texts it was made with.
    if (auto known = entries.find(key); known != entries.end()) return known->second->touch();
    // The limit counts both kinds together. A game left out gets its row if it is found again
    // after another has gone.
    if (foundServers.size() + foundLobbies.size() >= MOST_ENTRIES) return;
    // The row is filled before it is added to the list, because LobbyEntry::onReady() looks at its
    // lobby to show or hide the profile button.
    auto entry = makeScene<LobbyEntry>("stages/title/lobby_entry");
    (entry->*set)(found);
    entries[key] = entry;
    // `entries` is one of the two maps of this panel, so the reference holds as long as the panel
    // does. `key` is copied, as the caller's string may be gone by then.
    entry->freed.connect(this, [this, &entries, key, entry] {
        entries.erase(key);
        handOnFocus(entry);
    });
    lobbies->add(entry);
    Audio->sound("lobby_found");
    if (std::exchange(waitsForGame, false)) InputSystem->grabFocus(entry);
}

// Moves the focus to a neighbour when a game disappears; without one, the next game found gets it.
void JoinSessionPanel::handOnFocus(const LobbyEntry* from) {
    if (!from->hasFocus()) return;
    Control* next = nullptr; // the row above, or else below
    // Remembers the latest living row on the way down. Of rows A, B and C, if B goes, A is
    // remembered and the loop stops at B. Dying rows are passed over, as several can expire
    // together.
    for (auto& child : lobbies->children()) {
        if (child.get() == from && next) break;
        if (child.get() != from && !child->isDying()) next = as<Control>(child.get());
    }
    InputSystem->grabFocus(next ? next : cancel);
    // Set after the focus has moved, since a `lostFocus` of the cancel button clears it.
    waitsForGame = !next;
}

// Developers may set an address that both buttons for joining lead to.
static bool joinFixed() {
    if (GameWorld->fixedIpJoin.empty()) return false;
    Network->createEnetClient(GameWorld->fixedIpJoin);
    return true;
}
void JoinSessionPanel::join() {
    if (joinFixed()) return;
    if (address->text().empty()) return InputSystem->grabFocus(address);
    Audio->sound("gui_title_newgame");
    Network->createEnetClient(address->text());
}

// ---- games over the internet ----

void JoinSessionPanel::showOnline() {
    bool allowed = GameWorld->isAllowOnlineMultiplayer();
    for (auto name : {"JoinCodeContainer", "CrossplayPanelContainer"})
        descendant<Control>(name)->setVisible(allowed);
    // The field for the server only appears when it is needed: with consent, but without a usable
    // server.
    askForServer(allowed && !OnlineLobbies->isReady());
    descendant<Control>("LocalOnly")->setVisible(!allowed);
}
// Shows the field for the lobby server, or hides it. When the focus moves up, it skips the field for the
// code, which would open the pad of digits and block the way to the list.
void JoinSessionPanel::askForServer(bool asks) {
    auto server = descendant<Control>("LobbyServer"), button = descendant<Control>("JoinWithCode");
    server->setVisible(asks);
    server->focusUp = button;
    address->focusUp = asks ? server : button;
}
void JoinSessionPanel::joinByCode() {
    if (joinFixed()) return;
    auto code = descendant<TextField>("JoinCode"), server = descendant<TextField>("LobbyServer");
    if (code->text().empty()) return InputSystem->grabFocus(code);
    if (!OnlineLobbies->isReady()) return InputSystem->grabFocus(server);
    auto button = descendant<Button>("JoinWithCode");
    // A disabled button means that a code is being tried. The check is needed because the pad of
    // digits and the server field lead here without the button.
    if (button->isDisabled()) return;
    button->setDisabled(true);
    OnlineLobbies->joinFromCode(code->text());
}
void JoinSessionPanel::codeFailed(const std::string& reason) {
    auto button = descendant<Button>("JoinWithCode");
    button->setDisabled(false);
    // Any other reason hides the field again.
    askForServer(reason == "network.error.offline"); // the address may be wrong
    ancestor<TitleStage>()->openMessagePopup(reason, "", button, false);
}
