// From the title into a run and back, by keys alone.
#include "engine/ui/TextField.h"
#include "game/Level.h"
#include "stages/title/TitleMessagePopup.h"
#include "stages/title/TitleStage.h"
#include "systems/Const.h"
#include "systems/network/Network.h"
#include "systems/telemetry/TelemetryPopup.h"
#include "tests/Left.h"
#include "tests/title/Player.h"

// Plays the title through one Player at a time, with taps, waits and checks of which control has
// the focus. Each test keeps its player's files in a TemporaryFolder of its own, so nothing
// carries over between tests, while a second Player on the same folder finds what the first one
// stored. Settings that the title reads as it opens have to be made before toTitle; the
// leaderboard test makes one afterwards on purpose, to catch a login under way.
TEST_CASE("a new player is asked once about online services, before anything else") {
    for (bool allows : {true, false}) {
        CAPTURE(allows);
        TemporaryFolder folder;
        {
            // With false, the question is still to be asked, whereas the other tests start with it
            // out of the way. The block ends this player before the next one opens the same
            // folder.
            Player player(folder, false);
            player.toTitle();
            REQUIRE(player.find<TelemetryPopup>("TelemetryPopup"));
            // Neither key may close the question, which has to be answered.
            player.tapAll({"ui_cancel", "escape"});
            player.seconds(1);
            REQUIRE(player.find<TelemetryPopup>("TelemetryPopup"));
            CHECK_FALSE(player.find<Control>("MainMenu")->isVisible());
            // a player who presses on without reading agrees to nothing
            CHECK(player.focus() == "ButtonOptions");
            // The button that agrees is above the focused one, so agreeing takes a deliberate
            // move.
            if (allows) player.tap("ui_up");
            player.steps(2);
            // The second press must not go through to the main menu. The focus on "NewGameButton"
            // below shows that it opened nothing.
            player.tapAll({"ui_accept", "ui_accept"}); // a player in a hurry presses again
            player.seconds(2);
            CHECK_FALSE(player.find<TelemetryPopup>("TelemetryPopup"));
            CHECK(player.focus() == "NewGameButton");
            CHECK(Network->isNetworkReady() == allows);
        }
        Player again(folder, false);
        again.toTitle();
        CHECK_FALSE(again.find<TelemetryPopup>("TelemetryPopup"));
        CHECK(Options->allowOnlineMultiplayer == allows);
    }
}

TEST_CASE("keys still work in the windows for hosting and joining after the question about online services") {
    // The button that raises the question, where the focus must be after the answer, how many rows
    // down the window is in the menu, and the key that leads to the button at the end.
    struct Way {
        std::string_view button, focusAfterwards;
        int menuRow;
        const char* lastKey;
    };
    for (Way way :
         {Way{"CloudButton", "StartButton", 2, "ui_right"}, {"LocalOnly", "JoinWithCode", 3, "ui_up"}}) {
        CAPTURE(way.button);
        TemporaryFolder folder;
        Player player(folder);
        player.toTitle();
        player.tap("ui_accept");
        for (int row = 0; row < way.menuRow; ++row) player.tap("ui_down");
        player.tap("ui_accept");
        player.seconds(0.5);
        player.tapAll({"ui_up", "ui_up", way.lastKey}); // past the text fields, which take letters
        REQUIRE(player.focus() == way.button);
        player.tap("ui_accept");
        player.seconds(1);
        REQUIRE(player.focus() == "ButtonOptions");
        // Up moves from the focused button to the one that agrees, as in the test above.
        player.tapAll({"ui_up", "ui_accept"});
        player.seconds(1);
        CHECK(Options->allowOnlineMultiplayer);
        // The answer must not end the matter: the focus goes on to the next control of the window
        // that asked.
        CHECK(player.focus() == way.focusAfterwards);
    }
}

TEST_CASE("keys lead through the menus, and never to a button behind an open panel") {
    TemporaryFolder folder;
    Player player(folder);
    player.toTitle();
    CHECK(player.focus() == "NewGameButton");
    player.tapAll({"ui_left", "ui_down"});
    CHECK(player.focus() == "WhatsNewButton");
    // With the panel open, the three moves must stay inside it, so its only reachable button keeps
    // the focus.
    player.tapAll({"ui_accept", "ui_up", "ui_right", "ui_left"});
    CHECK(player.focus() == "CancelButton");
    player.tapAll({"ui_cancel", "ui_right"});
    CHECK(player.focus() == "NewGameButton");
    player.tapAll({"ui_accept"});
    CHECK(player.focus() == "SingleplayerButton");
    player.tapAll({"ui_cancel"});
    CHECK(player.focus() == "NewGameButton");
    player.tapAll({"ui_accept", "ui_down", "ui_down", "ui_down", "ui_accept"});
    REQUIRE(player.find<TextField>("Address"));
    player.find<TextField>("Address")->insert("127.0.0.1");
    // No game answers at this address, so the player stays in the loading stage long enough to
    // cancel.
    player.find("JoinButton")->press();
    player.seconds(1);
    CHECK(StageManager->isInLoading());
    CHECK(Network->multiplayerMode == ONLINE_ENET);
    player.tapAll({"ui_cancel"});
    player.seconds(3);
    REQUIRE(player.find<TextField>("Address"));
    // The address outlives the failed attempt, so the player needn't type it again.
    CHECK(player.find<TextField>("Address")->text() == "127.0.0.1");
}

TEST_CASE("the title first tells why a session ended, in plain text of limited length") {
    TemporaryFolder folder;
    Player player(folder);
    // The last entry is 5003 characters long and begins like markup. The label may show fewer than
    // 700 of them.
    player.toTitle({Const::SHOW_MESSAGE, "multiplayer.error.disconnected", "[b]" + std::string(5000, 'x')});
    auto popup = player.find<TitleMessagePopup>("TitleMessagePopup");
    REQUIRE(popup);
    CHECK(popup->descendant<Label>("AdditionalMessageLabel")->shownText().size() < 700);
    CHECK_FALSE(player.find<Control>("MainMenu")->isVisible());
    player.tap("ui_accept");
    player.seconds(2);
    CHECK(player.focus() == "NewGameButton");
}

TEST_CASE("a player who closes the list of games is back in the main menu") {
    TemporaryFolder folder;
    Player player(folder);
    // Opens the title with the list of games already shown, so Escape has to find a main menu that
    // the player hasn't seen yet.
    player.toTitle({TitleStage::JOIN});
    player.tap("escape");
    player.steps(5);
    CHECK(player.focus() == "NewGameButton");
}

TEST_CASE("one run after the other from the title leaves nothing behind") {
    TemporaryFolder folder;
    Player player(folder);
    // What is held after the second round is the measure for rounds 3 and 4. The first two may
    // still load things that stay for good, which isn't a leak.
    Held afterSecond;
    for (int round = 1; round <= 4; ++round) {
        CAPTURE(round);
        player.toTitle();
        player.tapAll({"ui_accept", "ui_accept"});
        REQUIRE(player.reachLevel());
        player.seconds(4);
        player.toTitle();
        // Gives the run time to go away before it is counted.
        player.seconds(1);
        if (round == 2) afterSecond = held();
        if (round > 2) CHECK(held() == afterSecond);
    }
}

TEST_CASE("keys are for the notice of a damaged file, not for the menu that waits below it") {
    TemporaryFolder folder;
    Player player(folder);
    // Set before the title opens, which is when the notice is shown.
    GameWorld->notifyDamagedMetaFile = true;
    player.toTitle();
    REQUIRE(player.find<Node>("SaveFallbackPopup"));
    player.tapAll({"ui_down", "ui_left"});
    CHECK(player.focus() == "Button");
    player.tapAll({"ui_accept"});
    player.seconds(3);
    // Accepting the notice must close only the notice and not end the game.
    CHECK_FALSE(player.isQuitting());
    CHECK(player.focus() == "NewGameButton");
}

TEST_CASE("an exhibition shows films while nobody plays; the first touch ends them and chooses nothing") {
    TemporaryFolder folder;
    Player player(folder);
    GameWorld->buildType = Const::EXHIBITION;
    player.toTitle();
    auto film = player.find<Control>("VideoStreamPlayer");
    REQUIRE(film);
    player.seconds(30);
    // These keys start the wait for a film anew. After 30 s more there is still none, though 60 s
    // have passed since the title opened; after another 17 s, so 47 s from the last key, one must
    // be running.
    player.tapAll({"ui_accept", "ui_cancel"});
    player.seconds(30);
    CHECK_FALSE(film->isVisible());
    player.seconds(17);
    REQUIRE(film->isVisible());
    // The first press only ends the film, and the menu stays closed. The second press is the one
    // that counts as a choice.
    player.tap("ui_accept");
    player.seconds(1);
    CHECK_FALSE(film->isVisible());
    CHECK_FALSE(player.find<Control>("NewGameMenu")->isVisible());
    player.tap("ui_accept");
    player.steps(5);
    CHECK(player.find<Control>("NewGameMenu")->isVisible());
    player.seconds(130);
    CHECK_FALSE(film->isVisible()); // all films have been shown
}

TEST_CASE("a developer's log is kept with the number that is shown") {
    TemporaryFolder folder;
    Player player(folder);
    GameWorld->devMode = true;
    player.toTitle();
    player.find("SendLogButton")->press();
    player.steps(3);
    auto popup = player.find<TitleMessagePopup>("TitleMessagePopup");
    REQUIRE(popup);
    auto reports = player.settings.files.player.list("reports");
    REQUIRE(reports.size() == 1);
    // The name up to its first dot is the number: "123.txt" would give "123".
    std::string number = reports[0].substr(0, reports[0].find('.'));
    CHECK(popup->descendant<Label>("AdditionalMessageLabel")->shownText().find(number) != std::string::npos);
}

TEST_CASE("the leaderboard reports a missing network only once, and stays open") {
    TemporaryFolder folder;
    Player player(folder);
    GameWorld->unlockEverything();
    player.toTitle();
    // Changed after the title is open, so the login isn't finished when the leaderboard asks for
    // the network three frames later.
    Options->allowOnlineMultiplayer = true; // the login takes a moment
    player.find("PrestigeLeaderboardButton")->press();
    player.steps(3);
    REQUIRE(player.find<TitleMessagePopup>("TitleMessagePopup"));
    player.tap("ui_accept");
    player.steps(5);
    CHECK_FALSE(player.find<TitleMessagePopup>("TitleMessagePopup"));
    CHECK(player.focus() == "CancelButton");
    // By now the login is done, and neither the wait nor its end may bring a second message.
    player.seconds(30);
    CHECK(Network->isNetworkReady());
    CHECK_FALSE(player.find<TitleMessagePopup>("TitleMessagePopup"));
    player.tap("ui_cancel");
    player.steps(5);
    CHECK(player.focus() == "PrestigeLeaderboardButton");
}

TEST_CASE("the keys that move the focus don't write into the address of the lobby server") {
    TemporaryFolder folder;
    Player player(folder);
    Options->allowOnlineMultiplayer = true;
    player.toTitle();
    for (auto name : {"NewGameButton", "HostMultiplayerButton", "CloudButton"})
        player.find(name)->press(), player.seconds(0.5);
    auto server = player.find<TextField>("LobbyServer");
    server->setText("lobby.example.org");
    player.find("StartButton")->grabFocus();
    // Six presses are enough to move the focus several controls along, so it would come to rest in
    // the field at some point if the field weren't passed over.
    for (int press = 0; press < 6; ++press) {
        for (bool pressed : {true, false}) input().push({.pressed = pressed, .key = Key('w')});
        input().push({.kind = InputEvent::Kind::Text, .text = "w"}); // as a real key does
        player.steps(5);
    }
    CHECK(player.focus() != "LobbyServer");
    CHECK(server->text() == "lobby.example.org");
}
