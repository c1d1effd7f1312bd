// Machines must agree on who carries a load, also if it changes hands twice in one frame.
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "tests/jumper/Rope.h"

TEST_CASE("a find that is given to a jumper with full hands falls down on all machines") {
    Rope rope(1);
    Tarrow3* jumper = rope.jumper(0, 0);
    for (int i = 0; i < 4; ++i) {
        Level->drops->networkSpawn({.type = "iron", .position = jumper->globalPosition()});
        rope.steps(10);
        rope[0];
    }
    REQUIRE(jumper->freePlaces() == 0);
    int find = Level->drops->handOut("gadget", jumper->globalPosition(), jumper)->UID;
    rope.steps(60);
    for (size_t machine : {0, 1}) {
        CAPTURE(machine);
        rope[machine];
        CHECK(!Level->drops->getDrop(find)->isCarried());
    }
}

TEST_CASE("a load that a carrier blade gives back hangs on its jumper on all machines") {
    Rope rope(1);
    Tarrow3* own = rope.jumper(1, 1); // away from the host's jumper
    own->setGlobalPosition(own->globalPosition() + Vec2(120, 0));
    rope.steps(60);
    std::vector<int> loads;
    for (int i = 0; i < 2; ++i) {
        Vec2 place = rope.jumper(0, 1)->globalPosition();
        loads.push_back(Level->drops->networkSpawn({.type = "iron", .position = place})->UID);
        rope.steps(60);
    }
    REQUIRE(rope.jumper(1, 1)->carriedCarryables.size() == 2);

    Tarrow3* jumper = rope.jumper(0, 1);
    KunaiCarrier::launch(*jumper, loads, {1, 0}, jumper->globalPosition());
    for (int i = 0; i < 4; ++i) rope[0].frame(STEP); // only the host's: the client hears of nothing yet
    REQUIRE(jumper->carriedCarryables.empty());
    Carryable* back = Level->drops->getDrop(loads[0]);
    // Hands one load back, as a carrier does if its jumper only has room for one.
    Level->drops->networkDropFromAll(back);
    Level->drops->networkPickup(back, "player2");
    rope.steps(60);
    for (size_t machine : {0, 1}) {
        CAPTURE(machine);
        CHECK(rope.jumper(machine, 1)->carriedCarryables.size() == 1);
    }
}
