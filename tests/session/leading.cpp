// The host goes on while a guest is still joining, or after the host itself was busy for a moment.
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "stages/level/LevelStage.h"
#include "tests/Trip.h"

TEST_CASE("a guest who joins as the host sets off gets a Tarrow") {
    Trip party(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party.join();
    party.steps(8);
    party[0].tap("ui_accept");
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    for (size_t machine : {0, 1, 2}) {
        party[machine];
        CHECK(Tarrows->local.getCount() == 1);
        CHECK(Tarrows->getAll().size() == 3);
    }
}

TEST_CASE("a guest who still lands when the host begins anew takes part in the new run") {
    Trip party(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    auto wait = [&](auto until) {
        for (int patience = 3000; patience > 0 && !until(); --patience) party.steps(1);
    };
    wait([&] { return party[1], StageManager->isInClientLanding(); });
    for (int frame = 0; frame < 180; ++frame) { // meanwhile the guest's machine stands still
        party[0].steps(1);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    wait([&] {
        party[0];
        auto level = as<LevelStage>(StageManager->currentStage);
        return level && level->tarrowInputStarted;
    });
    Network->restartRun();
    party.seconds(25);
    party[1];
    CHECK(Network->localConnectionState == LEVEL_STAGE_SYNC);
    CHECK(Tarrows->getAll().size() == 2);
}

TEST_CASE("guests keep moving on the host's screen after the host was frozen for a second") {
    Trip party(1);
    party.setOff();
    party.seconds(8);
    party[0].frame(1.5);
    party[1].steps(90);
    int still = 0, longest = 0;
    Vec2 before;
    for (int frame = 0; frame < 8 * 60; ++frame) { // flies to and fro, without touching a wall
        if (frame % 25 == 0) {
            bool right = frame % 50 == 0;
            party[1].release(right ? "ui_left" : "ui_right"), party[1].press(right ? "ui_right" : "ui_left");
        }
        party.steps(1);
        party[1];
        std::string id = Tarrows->local.first()->playerId;
        party[0];
        Vec2 place = Tarrows->getTarrow(id)->globalPosition();
        still = place.distanceTo(before) < 0.05 ? still + 1 : 0;
        before = place, longest = std::max(longest, still);
    }
    CHECK(longest < 20); // frames at one place; turning round takes only a few
}
