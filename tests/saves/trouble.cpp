// Saved runs and progress if the player's folder is full or has damaged files.
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/title/Player.h"

// This happens if the newest progress file is damaged: in the one before it the second Tarrow is still
// locked.
TEST_CASE("a saved run continues with its Tarrow, even if that is locked by now") {
    TemporaryFolder folder;
    {
        Player player(folder);
        player.toTitle();
        GameWorld->unlockElement("tarrow2");
        // the introduction would pause the game
        GameWorld->tutorialStages["tarrow2_intro"] = Const::TUTORIAL_CONFIRMED;
        player.tapAll({"ui_accept", "ui_accept"});
        player.seconds(1);
        setOff();
        for (int i = 0; i < 120; ++i) { // repeated, as each stage on the way resets the Tarrows
            for (auto list : {&Level->loadout->tarrows, &Level->loadout->tarrowTemplates})
                for (auto& tarrow : *list) tarrow->tarrowId = "tarrow2";
            player.steps(1);
        }
        REQUIRE(player.reachLevel());
        player.seconds(4);
        REQUIRE(Tarrows->first()->techId == "tarrow2");
        SaveGame->saveRollingSavegame(true);
    }
    Player player(folder);
    player.toTitle();
    std::erase(GameWorld->unlockedElements, "tarrow2");
    SaveGame->loadRollingSavegame("singleplayer");
    player.seconds(4);
    CHECK(StageManager->isInLevel());
    CHECK(SaveGame->loadResult == SaveGameService::Result::OK);
    player.takeErrors();
}

TEST_CASE("the next save with room succeeds, also if none could be made before") {
    TemporaryFolder folder;
    Folder own(folder.path);
    // a file in place of the folder, so that saving fails as on a full disk
    own.writeText("singleplayer", "in the way");
    Player player(folder);
    player.toTitle();
    player.tapAll({"ui_accept", "ui_accept"});
    REQUIRE(player.reachLevel());
    player.seconds(4);
    CHECK(player.takeErrors().size() == 1); // a new run is saved at once, which fails
    own.remove("singleplayer");
    SaveGame->saveRollingSavegame(true);
    CHECK(SaveGame->hasAutosave(true));
    CHECK(player.takeErrors().empty());
}
