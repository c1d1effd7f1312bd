// Which mines a won run unlocks.
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/loadout/Loadout.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "systems/data/Data.h"
#include "tests/title/Player.h"

// Wins a prestige run and checks that it doesn't unlock the next larger mine. The whole way is
// played, from the title through the hall and the landing to the win, because the unlocking
// depends on what the hall has left in the loadout.
TEST_CASE("a prestige run unlocks no mine that nobody has won in") {
    TemporaryFolder folder;
    Player player(folder);
    player.toTitle();
    for (auto id : {"prestige", "regular-medium"}) GameWorld->unlockElement(id);
    GameWorld->figuredOutMovementInLoadout = true;
    player.tapAll({"ui_accept", "ui_accept"});
    player.seconds(2);
    auto hall = as<MultiplayerLoadoutStage>(StageManager->currentStage);
    REQUIRE(hall);
    hall->choices->gameModeSelected("relichunt");
    player.seconds(1);
    // The size is chosen in relichunt and left behind by the change to prestige. The win must not
    // count for this mine.
    hall->choices->mapSizeSelected("regular-medium");
    player.seconds(1);
    hall->choices->gameModeSelected("prestige");
    player.seconds(1);
    hall->startRun();
    player.seconds(2);
    REQUIRE(player.reachLevel());
    player.seconds(5);
    REQUIRE(Level->loadout->modeId == "prestige");
    Data->apply("team1.inventory.iron", 100);
    GameWorld->buyUpgrade("team1.prestigetakeoff", "team1", "player1");
    player.seconds(7);
    REQUIRE(GameWorld->won);
    CHECK_FALSE(GameWorld->isUnlocked("regular-large"));
}
