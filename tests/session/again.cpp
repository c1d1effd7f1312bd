// Many runs, one after the other, in the same programs.
#include "content/monster/waves/Monsters.h"
#include "systems/data/Data.h"
#include "tests/Heap.h"
#include "tests/Trip.h"

TEST_CASE("the memory of host and guest doesn't grow from run to run") {
    // after WARM runs the programs have loaded what they keep for good, such as pictures
    constexpr int WARM = 3, RUNS = 6;
    Heap heap; // counts both programs, as one frees the packets of the other
    Trip party(1);
    for (size_t i : {0, 1}) party[i].userData = &heap;
    int64_t before = 0;
    for (int run = 1; run <= RUNS; ++run) {
        party.setOff();
        party.openMine({-2, 0}, {5, 6});
        party[0];
        Data->apply("team1.kolv.maxhealth", 1e6), Data->apply("team1.kolv.health", 1e6);
        for (int i = 0; i < 3; ++i) Monsters::of("team1")->networkSpawnMonster("walker", "left");
        party.seconds(5);
        party[0];
        Network->returnPartyToLoadout();
        party.seconds(1);
        REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
        if (run == WARM) before = heap.bytes;
    }
    CHECK(heap.bytes - before < 2'000'000); // the last mine stays in memory, and each mine has another size
}
