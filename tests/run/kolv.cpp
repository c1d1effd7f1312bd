// Hits that would destroy a Kolv, random numbers that stay near their mean, and other tools of the property
// store.
#include "tests/run/Run.h"

TEST_CASE("a deadly hit uses up a resurrection first, then sand for repairs") {
    // A repair gives 250 health, and each one costs a sand more than the last. With 550 damage,
    // 100 falls to -450; 1 sand brings it to -200 and 2 more to 50, so 9 sand become 6. With only
    // 2 sand the second repair can't be paid, which leaves -200 and 1 sand.
    struct {
        const char* what;
        double health, damage;
        int charges;
        bool autorepair, hasRepair;
        int sand;
        double healthAfter;
        int sandAfter;
    } cases[] = {
        {"no protection", 100, 150, 0, false, true, 9, -50, 9},
        {"a hit that isn't deadly", 100, 50, 1, true, true, 9, 50, 9},
        {"resurrection comes first", 100, 150, 1, true, true, 9, 800, 9},
        {"repairs: 1, then 2 sand", 100, 550, 0, true, true, 9, 50, 6},
        {"until the sand runs out", 100, 550, 0, true, true, 2, -200, 1},
        {"nothing to repair with", 100, 150, 0, true, false, 9, -50, 9},
        {"too much damage for repairs", 800, 5000, 0, true, true, 9, -4200, 8},
    };
    for (auto& test : cases) {
        CAPTURE(test.what);
        Run run;
        run.start();
        if (!test.hasRepair) GameWorld->upgrades.erase("team1.kolvsandrepair");
        Data->apply("team1.kolv.health", test.health);
        Data->apply("team1.kolv.resurrectcharges", test.charges);
        Data->apply("team1.kolv.resurrectinvulnerability", 3);
        Data->apply("team1.kolv.autorepair", test.autorepair);
        Data->apply("team1.inventory.sand", test.sand);
        Data->changeKolvHealth(-test.damage, "team1");
        CHECK(Data->real("team1.kolv.health") == test.healthAfter);
        CHECK(Data->whole("team1.inventory.sand") == test.sandAfter);
        // Looking for the erased repair upgrade logs one error; the other cases must log none.
        CHECK(run.takeErrors().size() == !test.hasRepair);

        // A charge alone doesn't mean that it was used: the case with 50 damage has one too, but
        // the Kolv survives without it.
        bool resurrected = test.charges > 0 && test.healthAfter == 800;
        CHECK(Data->real("team1.kolv.invulnerabletime") == (resurrected ? 3 : 0));
        if (!resurrected) continue;
        Data->changeKolvHealth(-100, "team1"); // no effect, as a resurrected Kolv can't be hurt for a while
        CHECK(Data->real("team1.kolv.health") == 800);
    }
}

TEST_CASE("balanced random numbers never stray far from their mean") {
    Run run;
    // The store keeps the running deviation from the mean under "delta." and the name given to the
    // draw. The test sets it to 3.5 and follows it in sum.
    Data->apply("delta.test", 3.5);
    double sum = 3.5;
    for (int i = 0; i < 1000; ++i) {
        int draw = Data->stabilizedRandomInt(7, 10, "test", 4);
        CHECK(draw >= 7);
        CHECK(draw <= 10);
        // Whole draws differ from the mean of 8.5 by 0.5 or 1.5. From 3.5 a 7 leads to 2, while a
        // 10 would lead to 5 and break the bound, so the first draw can't be a 10. Halves are
        // exact in a double, which allows the == below.
        sum += draw - 8.5;
        REQUIRE(std::fabs(sum) <= 4.5);
        REQUIRE(Data->real("delta.test") == sum);
    }
    double drift = 0;
    for (int i = 0; i < 1000; ++i) {
        drift += Data->stabilizedRandomFloat(0, 1, "share", 0.75) - 0.5;
        REQUIRE(std::fabs(drift) < 0.75 + 1e-6);
    }
    // The same seed must give the same order, and sorting shows that no element was lost or
    // doubled.
    std::vector<int> list{1, 2, 3, 4, 5, 6, 7}, mixed = Data->seedShuffle(list, 12);
    CHECK(mixed != list);
    CHECK(mixed == Data->seedShuffle(list, 12));
    std::ranges::sort(mixed);
    CHECK(mixed == list);
}

TEST_CASE("an aim close to an axis snaps to it") {
    CHECK(StoreTools::snapVectorToDirections({10, 1}, 0.2) == Vec2(1, 0));
    CHECK(StoreTools::snapVectorToDirections({-10, -1}, 0.2) == Vec2(-1, 0));
    CHECK(StoreTools::snapVectorToDirections({0, -3}, 0.2) == Vec2(0, -1));
    // Too far from both axes to snap, but still scaled to length 1: (3, 4) has length 5.
    CHECK(StoreTools::snapVectorToDirections({3, 4}, 0.2) == Vec2(0.6, 0.8));
    CHECK(StoreTools::worldScene("world3") == "content/worlds/world3/World3");
}
