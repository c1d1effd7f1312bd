// Several players on one machine, from the title into the hall and a run.
#include "content/pause/PauseMenu.h"
#include "content/tarrow/Tarrow.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "systems/network/Lobby.h"
#include "tests/title/Player.h"

TEST_CASE("each further device joins the hall by a press, and all of them play the run") {
    // Pads and devices are numbered apart: pad 0 is device 1 and pad 1 is device 2, as the check
    // after the disconnection shows, while device 0 needs no pad. So the hall is opened once
    // without a pad and once from the second pad.
    for (int first : {0, 2}) {
        CAPTURE(first);
        TemporaryFolder folder;
        Player player(folder);
        for (int pad : {0, 1}) input().connectPad(pad, "pad");
        std::vector<int> guests = first == 0 ? std::vector{1, 2} : std::vector{0, 1};
        auto devices = [] {
            // A set drops duplicates, so the checks below tell which devices are present, not how
            // many members there are.
            std::set<int> all;
            for (auto& member : Lobby->members) all.insert(member->deviceId);
            return all;
        };

        player.toTitle();
        player.tapAll({"ui_accept", "ui_down", "ui_accept"}, first);
        player.seconds(2);
        REQUIRE(StageManager->isInLoadout());
        CHECK(devices() == std::set{first});
        for (int guest : guests) player.tapAll({"tarrow1_drop"}, guest);
        CHECK(devices() == std::set{0, 1, 2});
        player.seconds(1);
        // Takes away device 1, which is a guest in both rounds.
        input().disconnectPad(0);
        player.seconds(1);
        CHECK(devices() == std::set{0, 2});
        input().connectPad(0, "pad");
        player.tapAll({"ui_accept"}, 1);
        CHECK(devices() == std::set{0, 1, 2});
        REQUIRE(player.reachLevel());
        player.seconds(5);

        REQUIRE(Tarrows->local.getCount() == 3);
        for (int device : {0, 1, 2}) {
            CAPTURE(device);
            // Positions are compared by index, so getAll must keep its order from here to the
            // check.
            std::vector<double> before;
            for (Tarrow* tarrow : Tarrows->getAll()) before.push_back(tarrow->position().x);
            player.press("ui_left", device);
            player.seconds(0.25);
            player.release("ui_left", device);
            for (size_t i = 0; i < before.size(); ++i) {
                Tarrow* tarrow = Tarrows->getAll()[i];
                // Compares two truths, so the pressed device must move its own tarrow and no
                // other. With device 1 pressed, its tarrow going from x 100 to 90 gives true ==
                // true, and another that stays at 100 gives false == false.
                CHECK((tarrow->position().x < before[i] - 3) == (tarrow->deviceId == device));
            }
            player.seconds(0.5);
        }
    }
}

TEST_CASE("a player who has left the hall for several players can start a run alone") {
    TemporaryFolder folder;
    Player player(folder);
    player.toTitle();
    player.tapAll({"ui_accept", "ui_down", "ui_accept"});
    player.seconds(2);
    player.tapAll({"escape"});
    player.seconds(1);
    auto leave = tree().first<PauseMenu>("pauseMenu")->descendant<Button>("ButtonBackToTitle");
    // Stops after 12 presses, so a button that can't be reached doesn't cause an endless loop.
    for (int patience = 12; patience > 0 && !leave->hasFocus(); --patience) player.tapAll({"ui_down"});
    player.tapAll({"ui_accept"});
    player.seconds(1);
    if (StageManager->isInLoadout()) player.tapAll({"ui_accept"}); // the button may ask first
    player.seconds(3);
    REQUIRE(StageManager->isInTitle());
    CHECK(Lobby->members.empty());
    player.tapAll({"ui_accept", "ui_accept"}); // starts a run for a single player
    REQUIRE(player.reachLevel());
    CHECK(Tarrows->getAll().size() == 1);
}
