// At the first start there was no room for the folder of the saved runs; later there is.
#include "game/SaveGame.h"
#include "tests/title/Player.h"

TEST_CASE("the next save with room succeeds, also if none could be made before") {
    TemporaryFolder folder;
    Folder own(folder.path);
    own.writeText("singleplayer", "in the way"); // as a full disk would be
    Player player(folder);
    player.toTitle();
    player.tapAll({"ui_accept", "ui_accept"});
    REQUIRE(player.reachLevel());
    player.seconds(4);
    SaveGame->saveRollingSavegame(true);
    CHECK(player.takeErrors().size() == 1);
    own.remove("singleplayer");
    SaveGame->saveRollingSavegame(true);
    CHECK(SaveGame->has_autosave(true));
    CHECK(player.takeErrors().empty());
}
