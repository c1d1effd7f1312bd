// The cave's drone, as it really comes out of its cave.
#include "content/caves/dronecave/DroneCave.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "tests/caves/Hollow.h"

TEST_CASE("the drone of a cave leaves it in a hurry, on all machines") {
    Hollow cave("drone", 1);
    cave.feed();
    cave.seconds(6);
    for (size_t i : {0, 1}) {
        auto drones = cave.at(i)->child<DroneDispatcher>()->getOwnDrones();
        REQUIRE(drones.size() == 1);
        CHECK(drones[0]->errand.baseSpeed == 80);
    }
}
