// The prestige leaderboards, as the panel at the end of a run uses them.
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboard.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "game/Services.h"
#include "systems/options/Options.h"
#include "systems/platform/CloudServices.h"
#include "tests/Game.h"

TEST_CASE("a score is sent though the list of friends can't be loaded") {
    Game game;
    makeServices(game);
    Options->allowOnlineMultiplayer = true;
    CloudServices->loginWithCustomId("a", "b", "Digger");
    game.steps(3);
    auto show = [&] {
        auto board = game.root()->add(
            makeScene<PrestigeLeaderboard>("content/gamemode/prestige/leaderboard/PrestigeLeaderboard"));
        board->start("prestige-countdown");
        return board;
    };
    // The failure is reported by hand before a single step has run since the upload was asked for,
    // so the score has to get through in spite of it.
    show()->uploadScore(500);
    CloudServices->loadLeaderboardFailed("no friends there");
    game.steps(12);
    // The rows are counted in a second panel, opened 12 steps later, and not in the one that sent
    // the score.
    auto board = show();
    game.steps(12);
    CHECK(board->descendant("LeaderboardContainer")->children().size() == 6);
}
