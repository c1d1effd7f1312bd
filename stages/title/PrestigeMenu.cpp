#include "stages/title/PrestigeMenu.h"
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboard.h"
#include "game/GameWorld.h"
#include "stages/title/TitleStage.h"
#include "systems/network/Network.h"

REGISTER(PrestigeMenu, c) {}

void PrestigeMenu::loadData() { descendant<PrestigeLeaderboard>("PrestigeLeaderboard")->startForMenu(); }

void PrestigeMenu::frame(double) {
    bool isThere = !isVisible() || !GameWorld->is_allowOnlineMultiplayer() || Network->is_network_ready();
    if (std::exchange(last_network_status, isThere) == isThere || !isVisible()) return;
    if (isThere) return descendant<PrestigeLeaderboard>("PrestigeLeaderboard")->refresh_selection();
    ancestor<TitleStage>()->openMessagePopup("network.error.offline", "", descendant<Control>("CancelButton"),
                                             false);
}
