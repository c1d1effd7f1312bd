// The host's answer about a find that isn't there must not stop a guest's game.
#include "engine/net/Call.h"
#include "tests/caves/Hollow.h"

TEST_CASE("a client refuses an answer about a find that the cave doesn't have") {
    Hollow cave("iron", 1);
    int guest = cave.id(1);
    auto sync = cave.at(0)->child<StateSynchronizer>();
    for (auto answer : {"remote_used", "remote_refused"})
        for (int what : {5, -1}) {
            CAPTURE(what);
            cave.on(1);
            auto before = net().refused;
            cave.on(0);
            Call(sync, answer, {std::string("player2"), what}).to(guest);
            cave.steps(5);
            cave.on(1);
            CHECK(net().refused == before + 1);
        }
}

TEST_CASE("a press that is never answered doesn't keep the player from pressing again") {
    Hollow cave("iron", 1);
    std::string path = cave.at(0)->name();
    cave.at(0)->setName("Elsewhere"); // so the press finds no cave
    CHECK(cave.press(1));
    cave.steps(60);
    cave.at(0)->setName(path);
    cave.press(1); // still waits for the first answer
    cave.steps(60 * 3);
    CHECK(cave.drops(1, "iron").empty());
    cave.press(1);
    cave.steps(10);
    CHECK(cave.drops(1, "iron").size() == 1);
}
