// Machines must agree on who carries a load, also if it changes hands twice in one frame.
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "tests/climber/Rope.h"

TEST_CASE("a find that is given to a climber with full hands falls down on all machines") {
    Rope rope(1);
    Tarrow3* climber = rope.climber(0, 0);
    for (int i = 0; i < 4; ++i) {
        Level->drops->networkSpawn({.type = "iron", .position = climber->globalPosition()});
        rope.steps(10);
        rope[0];
    }
    REQUIRE(climber->freePlaces() == 0);
    int find = Level->drops->handOut("gadget", climber->globalPosition(), climber)->UID;
    rope.steps(60);
    for (size_t machine : {0, 1}) {
        CAPTURE(machine);
        rope[machine];
        CHECK(!Level->drops->getDrop(find)->isCarried());
    }
}

TEST_CASE("a load that a carrier blade gives back hangs on its climber on all machines") {
    Rope rope(1);
    Tarrow3* own = rope.climber(1, 1); // away from the host's climber
    own->setGlobalPosition(own->globalPosition() + Vec2(120, 0));
    rope.steps(60);
    std::vector<int> loads;
    for (int i = 0; i < 2; ++i) {
        Vec2 place = rope.climber(0, 1)->globalPosition();
        loads.push_back(Level->drops->networkSpawn({.type = "iron", .position = place})->UID);
        rope.steps(60);
    }
    REQUIRE(rope.climber(1, 1)->carriedCarryables.size() == 2);

    Tarrow3* climber = rope.climber(0, 1); // the client hears nothing while only the host steps
    KunaiCarrier::launch(*climber, loads, {1, 0}, climber->globalPosition());
    for (int i = 0; i < 4; ++i) rope[0].frame(STEP);
    REQUIRE(climber->carriedCarryables.empty());
    Carryable* back = Level->drops->getDrop(loads[0]);
    // Hands one load back, as a carrier does if its climber only has room for one.
    Level->drops->networkDropFromAll(back);
    Level->drops->networkPickup(back, "player2");
    rope.steps(60);
    for (size_t machine : {0, 1}) {
        CAPTURE(machine);
        CHECK(rope.climber(machine, 1)->carriedCarryables.size() == 1);
    }
}
