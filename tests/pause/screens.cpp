// Panels over the menus: the list of players, and the notice about a damaged file.
#include "content/playerlist/PlayerListPanel.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/network/Lobby.h"
#include "systems/platform/Platform.h"
#include "tests/Game.h"

namespace {
// Sets up Tarrows and lobby members separately, so that a test can let one arrive before the
// other.
struct Desk : Game {
    Desk() { makeServices(*this); }
    void tarrow(int player, int peer) {
        auto made = root()->add(make<Tarrow>());
        // The Tarrow is needed only as an entry with a name and numbers, so it neither steps nor
        // draws.
        made->setStepping(false), made->setFraming(false);
        made->playerId = "player" + std::to_string(player), made->peerId = peer;
        // The name contains markup on purpose: the list must show "[b]" as text and not turn it
        // into bold letters.
        made->playerName = "[b]Player " + std::to_string(player);
        Tarrows->registerTarrow(made);
    }
    // Puts the member into the lobby without any signal, so the panel has to notice the change by
    // itself.
    void member(int player, int peer, const std::string& user, const std::string& platform) {
        Member made{.peerId = peer, .playerId = player, .platformId = platform, .platformUserId = user};
        Lobby->members.push_back(std::make_shared<Member>(made));
    }
};
} // namespace

TEST_CASE("the list of players shows a newcomer once the lobby knows the player") {
    Desk desk;
    // This is the player at this machine, known to the lobby and with a Tarrow, and still not
    // listed.
    desk.member(1, 1, Platform->getUserId(), "dummy"), desk.tarrow(1, 1);
    auto panel = makeScene<PlayerListPanel>("content/playerlist/PlayerListPanel");
    desk.root()->add(panel);
    auto list = panel->descendant("PlayerList");
    desk.steps(2);
    CHECK(list->children().empty());
    desk.tarrow(2, 7);
    desk.steps(2);
    // The second Tarrow has no lobby member with its number yet, so the list must wait.
    CHECK(list->children().empty());
    desk.member(2, 7, "somebody", "steam");
    desk.steps(2);
    REQUIRE(list->children().size() == 1);
    // The name must be shown as the player wrote it.
    CHECK(list->descendant<GamerTagLabel>("GamerTagLabel")->shownText() == "[b]Player 2");
}

TEST_CASE("players of another platform get a neutral icon beside their name") {
    Desk desk;
    CHECK(GamerTagLabel::getIcon("dummy").empty());
    // Switched on only after the first check, which expects no icon for the platform that the
    // tests run on.
    BuildCustomization->features["enable_gamertag_platform_logo"] = true;
    CHECK(GamerTagLabel::getIcon("steam") == "gui/platform/Platform_icon_non_defined");
}

TEST_CASE("the notice about a damaged file halts the game until it is confirmed") {
    Desk desk;
    GameWorld->notifyDamagedMetaFile = true;
    StageManager->loadSaveFallbackPopup();
    desk.steps(2);
    CHECK(GameWorld->paused);
    desk.tap("ui_accept");
    desk.steps(2);
    CHECK(!GameWorld->paused);
    // The flag must be cleared with the confirmation, or the notice would be due again.
    CHECK(!GameWorld->notifyDamagedMetaFile);
    CHECK(!StageManager->descendant("SaveFallbackPopup"));
}
