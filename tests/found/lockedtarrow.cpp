// The newest progress file is damaged, so an older one counts, in which the second Tarrow was
// still locked. The run that is played with it is whole, and goes on.
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/title/Player.h"

TEST_CASE("a run goes on with the Tarrow that it has, whatever is unlocked by now") {
    TemporaryFolder folder;
    {
        Player player(folder);
        player.toTitle();
        GameWorld->unlockElement("tarrow2");
        GameWorld->tutorialStages["tarrow2_intro"] = Const::TUTORIAL_CONFIRMED; // it would halt the game
        player.tapAll({"ui_accept", "ui_accept"});
        player.seconds(1);
        setOff();
        for (int i = 0; i < 120; ++i) { // the stages on the way make new records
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
