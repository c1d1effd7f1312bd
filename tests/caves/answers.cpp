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
