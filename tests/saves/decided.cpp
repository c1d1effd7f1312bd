// A run that is decided is settled at once, also if the player closes the window before the panel opens.
#include "engine/render/Window.h"
#include "game/LevelStartData.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/title/Player.h"

namespace {
// Decides runs by setting game values and checks what a fresh Player finds in the same folder. A
// run is begun from the title, its outcome is forced, and the window is closed; the next start
// must then offer no decided run, count the win or badge, and still hold the rewards that weren't
// chosen. Players that close the window live in blocks of their own, so that they are gone before
// the next one opens the folder.
void begin(Player& player, const std::string& mode, const Dict& config, bool alone = true) {
    player.toTitle();
    Network->setMultiplayerMode(alone ? OFFLINE_SINGLEPLAYER : OFFLINE_SPLITSCREEN);
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    start->loadout->modeId = mode;
    start->loadout->modeConfig = config;
    // One player joins in either case. Without alone it is device 0 in split screen, which makes
    // the run a multiplayer one to load later.
    Lobby->simpleAdd(alone ? ANY_DEVICE : 0);
    start->loadout->tarrows.push_back(Loadout::createDefaultTarrow());
    start->loadout->saveTarrowsToTemplates();
    StageManager->startStage("stages/landing/landing", start);
    player.seconds(3);
    REQUIRE(player.reachLevel());
    player.seconds(4);
}
// Gives the game a second to settle what was changed just before, then closes the window as a
// player would.
void closeWindow(Player& player) {
    player.seconds(1);
    player.room<Window>().closeAsked();
}
} // namespace

TEST_CASE("a prestige run that has ended after its last wave can't be continued, and its win counts") {
    TemporaryFolder folder;
    {
        Player player(folder);
        begin(player, "prestige", {{"variant", "prestige-countdown"}});
        for (int wave = 1; wave <= 20; ++wave) Data->apply("team1.monsters.cycle", wave);
        closeWindow(player);
    }
    Player next(folder);
    next.toTitle();
    CHECK_FALSE(SaveGame->hasAutosave(true));
    CHECK(GameWorld->isUnlocked("assignments"));
}

TEST_CASE("an assignment that is fulfilled brings its badge, and one that has failed can't be continued") {
    for (bool isWon : {true, false}) {
        CAPTURE(isWon);
        TemporaryFolder folder;
        {
            Player player(folder);
            // Each case plays its own assignment: one is won by an amount, the other lost by the
            // clock, which is set to 86400 seconds.
            begin(player, "assignments", {{"assignment", isWon ? "ironcontribution" : "emergency"}});
            if (isWon)
                Data->apply("team1.assignments.ironcontribution", 1000);
            else
                GameWorld->runTime = 24 * 3600; // time is up
            closeWindow(player);
        }
        Player next(folder);
        next.toTitle();
        CHECK_FALSE(SaveGame->hasAutosave(true));
        // Expects 1 after the win, and 0 after the failure, where ironcontribution wasn't played.
        CHECK(GameWorld->assignmentProgress["ironcontribution"] == int(isWon));
    }
}

// Three starts share the folder: the first stores a multiplayer run, the second wins a
// single-player run and leaves before choosing, the third wins the stored run.
TEST_CASE("after two wins in a row a player chooses two rewards") {
    TemporaryFolder folder;
    auto win = [](Player& player) {
        Data->apply("game.ending", "won");
        player.seconds(12);
        REQUIRE(GameWorld->won);
    };
    {
        Player player(folder);
        begin(player, "relichunt", {{"mapsize", "regular-small"}},
              false); // a run with friends, kept for later
        closeWindow(player);
    }
    {
        Player player(folder);
        begin(player, "relichunt", {{"mapsize", "regular-small"}});
        win(player);
        closeWindow(player); // before the choice
    }
    Player player(folder);
    player.toTitle();
    SaveGame->tarrowDataLoaded.disconnect(
        StageManager->currentStage); // the run loads without the choice of devices
    SaveGame->loadRollingSavegame("multiplayer");
    player.seconds(2);
    REQUIRE(player.reachLevel());
    player.seconds(4);
    win(player);
    // One choice is left from the start before, the other comes from the win just now.
    CHECK(SaveGame->openChoices.size() == 2);
    // The number of choices that must remain after each round: 1, then 0.
    for (size_t left : {1, 0}) { // the first choice at the end of the run, the other one in the hall
        player.tapAll({"ui_accept", "ui_accept"}), player.seconds(1);
        player.tapAll({"ui_down", "ui_accept"}), player.seconds(6);
        CHECK(SaveGame->openChoices.size() == left);
    }
    CHECK(StageManager->isInLoadout());
}
