// The same drops on every peer.
#include "tests/carry/Diggers.h"

TEST_CASE("a drop falls on the host and comes to rest at the same place for all") {
    Diggers party;
    party.on(0);
    auto drop = Level->drops->network_spawn({.type = "sand", .position = {3, -80}, .impulse = {20, 0}});
    REQUIRE(drop);
    int uid = drop->UID;
    party.steps(600);
    party.on(0);
    CHECK(drop->isAsleep());
    Vec2 rest = drop->position();
    party.on(1);
    auto copy = Level->drops->get_drop(uid);
    REQUIRE(copy);
    CHECK(copy->type == "sand");
    CHECK(copy->position().distanceTo(rest) < 1);
    CHECK(copy->frozenKind() == RigidBody::Frozen::Still);
}
