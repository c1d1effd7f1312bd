// From one run to the next in each mode: a run is left, continued, and ends in a pause. Keys alone lead on.
#include "content/pause/PauseMenu.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/level/Night.h"
#include "tests/title/Player.h"

namespace {
// Sends each case of a table through a whole cycle: start a run, leave it for the title by the
// pause menu, load it again, force its end during a pause, and press keys until a level is reached
// once more. An entry names the mode, its settings, the property and value that decide the run,
// and the key that pauses it. Versus alone is treated apart, as it needs two players on one
// screen.
struct End {
    const char* mode;
    Dict config;
    const char* key; // the run ends once this property has this value
    Value value;
    // Opens the pause, and closes it again if the game is still paused after the end. Versus
    // replaces it by escape.
    const char* pause = "pause";
};
const Dict COUNTDOWN{{"variant", "prestige-countdown"}}, SHOWDOWN{{"assignment", "showdown"}};
// The entries copy COUNTDOWN and SHOWDOWN, which must therefore be defined above: globals of one
// file are initialised in their order.
const End ENDS[] = {{"relichunt", {}, "team1.kolv.health", 0},
                    {"relichunt", {}, "game.ending", "won"},
                    {"assignments", SHOWDOWN, "game.ending", "fulfilled"},
                    {"assignments", SHOWDOWN, "game.ending", "failed"},
                    {"prestige", COUNTDOWN, "team1.monsters.cycle", 20},
                    {"prestige", COUNTDOWN, "team1.kolv.health", 0},
                    {"versus", {{"versus-wincondition", "deathmatch"}}, "team2.kolv.health", 0, "escape"}};
} // namespace

TEST_CASE("a continued run of any mode that ends in a pause leads on to the next one by keys alone") {
    for (auto& end : ENDS) {
        CAPTURE(std::string(end.mode));
        CAPTURE(std::string(end.key));
        TemporaryFolder folder;
        Player player(folder);
        player.toTitle();
        // Compares the characters; two bare char pointers would be compared by address.
        bool isVersus = end.mode == std::string_view("versus");
        int players = isVersus ? 2 : 1;
        Network->setMultiplayerMode(isVersus ? OFFLINE_SPLITSCREEN : OFFLINE_SINGLEPLAYER);
        for (int device = 0; device < players; ++device) Lobby->simpleAdd(isVersus ? device : ANY_DEVICE);
        StageManager->startStage("stages/level/level",
                                 runInSmallMine(players, players, [&](Loadout& loadout) {
                                     loadout.modeId = end.mode;
                                     loadout.modeConfig = end.config;
                                 }));
        player.seconds(5);
        player.tap("escape"), player.seconds(1);
        for (int press = 0; press < 2; ++press)
            tree().first<PauseMenu>("pauseMenu")->descendant<Button>("ButtonBackToTitle")->press(),
                player.seconds(0.5);
        player.seconds(5);
        REQUIRE(StageManager->isInTitle());

        SaveGame->tarrowDataLoaded.disconnect(
            StageManager->currentStage); // the run loads without the choice of devices
        SaveGame->loadRollingSavegame(isVersus ? "multiplayer" : "singleplayer");
        REQUIRE(player.reachLevel());
        player.seconds(5);
        player.tap(end.pause), player.seconds(0.5);
        REQUIRE(GameWorld->paused);
        // Set only once the pause is confirmed, so that the end falls into it.
        Data->apply(end.key, end.value);
        player.seconds(3);
        if (GameWorld->paused)
            player.tap(end.pause); // a Kolv that has fallen in a pause waits for its player
        auto goesOn = [] { return StageManager->isInLoadout() || StageManager->isInLanding(); };
        // Starts at 60, an even number, so ui_down comes first and ui_accept next, in turns, for
        // about a minute at most. The REQUIRE below tells success from running out of tries.
        for (int patience = 60; patience > 0 && !goesOn(); --patience)
            player.tap(patience % 2 ? "ui_accept" : "ui_down"), player.seconds(1);
        REQUIRE(goesOn());
        CHECK(player.reachLevel());
    }
}
