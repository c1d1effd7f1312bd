// The player at the tesla sends the place of each strike. The host refuses a place far beyond the field, as
// all machines would draw a bolt to it.
#include "systems/network/Synchronizer.h"
#include "tests/tesla/Storm.h"

TEST_CASE("a strike far beyond the field is refused, and no machine draws it") {
    Crew fight(1, "kolv4");
    fight.sitDown(1);
    fight.seconds(0.5);
    fight.tap(1, "kolv_battle");
    fight.seconds(1);
    fight.on(0);
    auto before = net().refused;
    fight.on(1);
    Call(tesla(), "shootSingle", {0, Vec2(2e4f, -2e4f), int64_t(5), int64_t(0)}).toHost();
    fight.steps(4);
    fight.on(0);
    CHECK(net().refused == before + 1);
    CHECK(!tree().root()->descendant("TeslaImpact*"));
}
