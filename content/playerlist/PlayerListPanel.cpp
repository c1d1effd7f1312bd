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

bool PlayerListPanel::isRight() const {
    auto& all = Tarrows->getAll();
    return all.size() == current_players.size() && std::ranges::all_of(all, [this](Tarrow* tarrow) {
               return std::ranges::find(current_players, tarrow->peerId) != current_players.end();
           });
}

// Updates the list. A Tarrow may exist before the lobby has sent its player's name: that player is added in a
// later frame.
void PlayerListPanel::refresh() {
    for (auto& line : list->children()) line->free();
    current_players.clear();
    for (Tarrow* tarrow : Tarrows->getAll()) {
        auto member = Lobby->get_member_by_player_id(tarrow->playerId);
        if (!member) continue;
        current_players.push_back(tarrow->peerId);
        if (member->platform_user_id == Platform->get_user_id()) continue;
        auto line = makeScene("content/playerlist/PlayerListLine");
        list->add(line);
        line->descendant<GamerTagLabel>("GamerTagLabel")
            ->set_gamer_tag(tarrow->playerName, member->platform_id);
        auto profile = line->descendant<Button>("ProfileButton");
        profile->setVisible(BuildCustomization->has_feature("enable_see_profile_buttons") &&
                            member->platform_id == Platform->get_platform_id());
        profile->pressed.connect(
            line, [user = member->platform_user_id] { Platform->show_player_profile_card(user); });
        Style->init(line);
    }
}
