/*
 * Shows a line for each other player whom the lobby knows and keeps the lines in step with the
 * Tarrows. Each frame compares the Tarrows' peer ids with `currentPlayers` and rebuilds the whole
 * list on a mismatch, so nothing here has to listen for players who join or leave.
 */
#include "content/playerlist/PlayerListPanel.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "game/Tarrows.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Lobby.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(PlayerListPanel, c) {}

void PlayerListPanel::onBuilt() {
    list = descendant("PlayerList");
    descendant<Button>("BackButton")->pressed.connect(this, [this] { close(); });
}
void PlayerListPanel::onReady() {
    Style->init(this);
    InputSystem->grabFocus(descendant<Button>("BackButton"));
    refresh();
}
void PlayerListPanel::frame(double) {
    if (!isRight()) refresh();
}

// With 3 Tarrows but only 2 known to the lobby, the sizes differ, so `refresh` runs each frame
// until the third is known.
bool PlayerListPanel::isRight() const {
    auto& all = Tarrows->getAll();
    return all.size() == currentPlayers.size() && std::ranges::all_of(all, [this](Tarrow* tarrow) {
               return std::ranges::find(currentPlayers, tarrow->peerId) != currentPlayers.end();
           });
}

// Updates the list. A Tarrow may exist before the lobby has sent its player's name: that player is added in a
// later frame.
void PlayerListPanel::refresh() {
    for (auto& line : list->children()) line->free();
    currentPlayers.clear();
    for (Tarrow* tarrow : Tarrows->getAll()) {
        auto member = Lobby->getMemberByPlayerId(tarrow->playerId);
        if (!member) continue;
        currentPlayers.push_back(tarrow->peerId);
        // This machine's own user gets no line, but the peer id has to be recorded first: without
        // it the sizes would never match and the list would be rebuilt each frame.
        if (member->platformUserId == Platform->getUserId()) continue;
        auto line = makeScene("content/playerlist/PlayerListLine");
        list->add(line);
        line->descendant<GamerTagLabel>("GamerTagLabel")->setGamerTag(tarrow->playerName, member->platformId);
        auto profile = line->descendant<Button>("ProfileButton");
        profile->setVisible(BuildCustomization->hasFeature("enable_see_profile_buttons") &&
                            member->platformId == Platform->getPlatformId());
        // Copies the id, as `member` is out of scope by the time the button is pressed.
        profile->pressed.connect(line,
                                 [user = member->platformUserId] { Platform->showPlayerProfileCard(user); });
        Style->init(line);
    }
}
