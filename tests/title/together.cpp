// Several players on one machine, from the title into a run.
#include "content/tarrow/Tarrow.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "systems/network/Lobby.h"
#include "tests/title/Player.h"

TEST_CASE("each further device joins by a press, and the first one sets off") {
    for (int first : {0, 2}) {
        CAPTURE(first);
        TemporaryFolder folder;
        Player player(folder);
        for (int pad : {0, 1}) input().connectPad(pad, "pad");
        std::vector<int> guests = first == 0 ? std::vector{1, 2} : std::vector{0, 1};
        auto devices = [] {
            std::vector<int> all;
            for (auto& member : Lobby->members) all.push_back(member->device_id);
            return all;
        };

        player.toTitle();
        player.tapAll({"ui_accept", "ui_down", "ui_accept"}, first);
        player.seconds(1);
        REQUIRE(StageManager->isInLoadout());
        CHECK(devices() == std::vector{first});
        CHECK_FALSE(player.find<Control>("Start")->isVisible());
        player.tapAll({"ui_accept"}, first); // nobody else is there
        player.tapAll({"tarrow1_drop"}, guests[0]);
        CHECK(devices() == std::vector{first, guests[0]});
        CHECK(player.find<Control>("Start")->isVisible());
        player.tapAll({"ui_accept", "ui_cancel"}, guests[0]); // it can't set off, but leave
        CHECK(devices() == std::vector{first});
        for (int guest : guests) player.tapAll({"ui_accept"}, guest);
        input().disconnectPad(0);
        player.steps(2);
        CHECK(devices().size() == 2);
        input().connectPad(0, "pad");
        player.tapAll({"ui_accept"}, 1);
        CHECK(devices().size() == 3);
        REQUIRE(StageManager->isInLoadout());
        player.tapAll({"ui_accept"}, first);
        REQUIRE(player.reachLevel());
        player.seconds(5);

        REQUIRE(Tarrows->local.getCount() == 3);
        for (int device : {0, 1, 2}) {
            CAPTURE(device);
            std::vector<double> before;
            for (Tarrow* tarrow : Tarrows->getAll()) before.push_back(tarrow->position().x);
            player.press("ui_left", device);
            player.seconds(0.25);
            player.release("ui_left", device);
            for (size_t i = 0; i < before.size(); ++i) {
                Tarrow* tarrow = Tarrows->getAll()[i];
                CHECK((tarrow->position().x < before[i] - 3) == (tarrow->deviceId == device));
            }
            player.seconds(0.5);
        }
    }
}

TEST_CASE("whoever asked for company may change their mind") {
    TemporaryFolder folder;
    Player player(folder);
    player.toTitle();
    player.tapAll({"ui_accept", "ui_down", "ui_accept"});
    player.seconds(1);
    player.tapAll({"ui_cancel"});
    player.seconds(3);
    REQUIRE(StageManager->isInTitle());
    CHECK(Lobby->members.empty());
    player.tapAll({"ui_accept", "ui_accept"}); // alone after all
    REQUIRE(player.reachLevel());
    CHECK(Tarrows->getAll().size() == 1);
}
