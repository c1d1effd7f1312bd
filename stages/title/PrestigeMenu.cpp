/*
 * Compares the network's state with that of the last frame and acts only on a change, so a loss
 * brings one message. A hidden panel counts as connected; opening it without a network is
 * therefore a change and shows the message at once.
 */
#include "stages/title/PrestigeMenu.h"
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboard.h"
#include "game/GameWorld.h"
#include "stages/title/TitleStage.h"
#include "systems/network/Network.h"

REGISTER(PrestigeMenu, c) {}

void PrestigeMenu::loadData() { descendant<PrestigeLeaderboard>("PrestigeLeaderboard")->startForMenu(); }

void PrestigeMenu::frame(double) {
    bool isThere = !isVisible() || !GameWorld->isAllowOnlineMultiplayer() || Network->isNetworkReady();
    if (std::exchange(lastNetworkStatus, isThere) == isThere || !isVisible()) return;
    if (isThere) return descendant<PrestigeLeaderboard>("PrestigeLeaderboard")->refreshSelection();
    ancestor<TitleStage>()->openMessagePopup("network.error.offline", "", descendant<Control>("CancelButton"),
                                             false);
}
