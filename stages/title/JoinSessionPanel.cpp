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
    descendant<TextField>("LobbyServer")->changed.connect(this, [](const std::string& typed) {
        OnlineLobbies->setServer(typed);
    });
    descendant<Button>("LocalOnly")->pressed.connect(this, [this] {
        auto keys = ancestor<TitleStage>()->openTelemetryPopup();
        keys->onStop.connect(this, [this] {
            GameWorld->lastHostMode = GameWorld->is_allowOnlineMultiplayer() ? "online" : "local";
            showOnline();
            InputSystem->grabFocus(cancel);
        });
    });
    OnlineLobbies->join_code_failed.connect(this, &JoinSessionPanel::codeFailed);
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
    waitsForGame = Discovery->typedAddress.empty();
    InputSystem->grabFocus(waitsForGame ? cancel : address);
    cancel->lostFocus.connect(this, [this] { waitsForGame = false; });
    Discovery->server_found.connect(this, [this](const LocalServer& server) {
        list(found_servers, server.ip_address, server, &LobbyEntry::setServer);
    });
    Discovery->lobby_found.connect(this, [this](const PlatformLobby& lobby) {
        list(found_lobbies, lobby.lobby_id, lobby, &LobbyEntry::setLobby);
    });
    Discovery->start_discovering();
}
void JoinSessionPanel::onLeave() {
    Discovery->stop_discovering();
    OnlineLobbies->giveUp();
}

void JoinSessionPanel::frame(double) {
    descendant<Control>("DiscoverLabel")
        ->setOpacity(0.6 + 0.4 * std::sin(0.002 * double(Program::current->milliseconds())));
}

// Adds new games at the end, so that no row moves while a player chooses it.
template <class Found> void JoinSessionPanel::list(Entries& entries, const std::string& key,
                                                   const Found& found,
                                                   void (LobbyEntry::*set)(const Found&)) {
    if (auto known = entries.find(key); known != entries.end()) return known->second->touch();
    if (found_servers.size() + found_lobbies.size() >= MOST_ENTRIES) return;
    auto entry = makeScene<LobbyEntry>("stages/title/lobby_entry");
    (entry->*set)(found);
    entries[key] = entry;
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
    for (auto& child : lobbies->children()) {
        if (child.get() == from && next) break;
        if (child.get() != from && !child->isDying()) next = as<Control>(child.get());
    }
    InputSystem->grabFocus(next ? next : cancel);
    waitsForGame = !next;
}

// Developers may set an address that all buttons lead to.
static bool joinFixed() {
    if (GameWorld->fixedIpJoin.empty()) return false;
    Network->create_enet_client(GameWorld->fixedIpJoin);
    return true;
}
void JoinSessionPanel::join() {
    if (joinFixed()) return;
    if (address->text().empty()) return InputSystem->grabFocus(address);
    Audio->sound("gui_title_newgame");
    Discovery->typedAddress = address->text();
    Network->create_enet_client(address->text());
}

// ---- friends far away ----

void JoinSessionPanel::showOnline() {
    bool allowed = GameWorld->is_allowOnlineMultiplayer();
    for (auto name : {"JoinCodeContainer", "CrossplayPanelContainer"})
        descendant<Control>(name)->setVisible(allowed);
    askForServer(allowed && !OnlineLobbies->isReady());
    descendant<Control>("LocalOnly")->setVisible(!allowed);
}
// Skips the field for the code when the focus moves up: it would open the pad of digits and block the way to
// the list.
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
    if (button->isDisabled()) return;
    button->setDisabled(true);
    OnlineLobbies->join_from_code(code->text());
}
void JoinSessionPanel::codeFailed(const std::string& reason) {
    auto button = descendant<Button>("JoinWithCode");
    button->setDisabled(false);
    askForServer(reason == "network.error.offline"); // the address may be wrong
    ancestor<TitleStage>()->openMessagePopup(reason, "", button, false);
}
