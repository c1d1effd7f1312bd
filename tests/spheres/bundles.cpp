// Bundles of loads that the second Tarrow, the sphere shooter, sends off and gets back.
#include "tests/spheres/Range.h"

static const Rows ROOM{"1111111111111", "1...........1", "1.....T.....1", "1...........1", "1111111111111"};

TEST_CASE("a load that is shot off while the player still pulls doesn't come back at once") {
    Range range(ROOM);
    for (int i = 0; i < 3; ++i)
        Level->drops->networkSpawn({.type = "iron", .position = range.at() + Vec2(i * 4 - 4, 6)});
    // Is never released in this test, so the pull is still on when the bundle leaves and could
    // catch it again right beside the Tarrow.
    range.tarrow->collectHold();
    range.seconds(1.5);
    REQUIRE(range.tarrow->carriedCarryables.size() == 3);
    range.fly({1, 0});
    range.tarrow->ballHit();
    range.fly({});
    range.seconds(0.5);
    CHECK(range.tarrow->carriedCarryables.empty());
    CHECK(Level->drops->bundles.size() == 1);
}

TEST_CASE("a load that is taken out of its bundle at once hangs on its Tarrow on all machines") {
    Crew crew(1, {}, LEVEL_STAGE_SYNC, "tarrow2", ROOM);
    auto tarrow = as<Tarrow2>(crew.tarrow(0, 0));
    aimByKeys(*tarrow);
    auto ore = Level->drops->networkSpawn({.type = "iron", .position = tarrow->globalPosition()});
    crew.steps(10);
    crew[0];
    tarrow->attachCarry(ore);
    crew.steps(10);
    crew[0];
    tarrow->moveDirectionInput = {1, 0};
    tarrow->ballHit();
    // Comes in the same step as the shot, so the other machine learns of the bundle and of the
    // load leaving it in quick succession. The load must not end up in the bundle there.
    tarrow->attachCarry(ore); // as the Tarrow's pull does in the next step
    crew.steps(60);
    // Machine 0 is the host and 1 the client, and both have to agree.
    for (size_t machine : {0, 1}) {
        CAPTURE(machine);
        CHECK(crew.tarrow(machine, 0)->carriedCarryables.size() == 1);
    }
}
