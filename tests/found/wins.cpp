// A run is won, and the player closes the window while the victory still plays, seven seconds before its panel: the
// saved run is gone by then, so what the win opens must be there.
#include "game/Level.h"
#include "game/SaveGame.h"
#include "systems/data/Data.h"
#include "tests/Trip.h"
#include "tests/title/Player.h"

TEST_CASE("a win holds from its first moment on, whatever ends the program") {
    for (double after : {1.0, 5.0, 9.0}) { // seconds; the panel comes after 7
        CAPTURE(after);
        TemporaryFolder folder;
        {
            Player player(folder);
            player.toTitle();
            player.tapAll({"ui_accept", "ui_accept"});
            REQUIRE(player.reachLevel());
            player.seconds(4);
            SaveGame->saveRollingSavegame(true);
            REQUIRE(SaveGame->has_autosave(true));
            Data->apply("game.ending", "won"); // as the end of the last wave does
            player.seconds(after);
            REQUIRE(GameWorld->won);
            player.takeErrors();
        }
        Player player(folder);
        bool isWon = GameWorld->isUnlocked("world2"), goesOn = SaveGame->has_autosave(true);
        CHECK((isWon || goesOn)); // the reward, or at least the run that can be won again
    }
}

TEST_CASE("a guest keeps what a win opens, also if the host is gone before the panel comes") {
    Trip party(1);
    party.setOff();
    party.seconds(3);
    party[0];
    Data->apply("game.ending", "won");
    party.seconds(2);
    party[0];
    Network->close_session(); // the host has closed the window
    party.seconds(6);
    party[0].takeErrors();
    party[1].takeErrors();
    CHECK(GameWorld->isUnlocked("world2"));
}
