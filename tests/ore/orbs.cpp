// The orbs of lifts: which loads they must leave alone or let go.
#include "content/drop/seed/Seed.h"
#include "content/gadgets/lift/Lift.h"
#include "content/gadgets/lift/LiftOrb.h"
#include "tests/ore/Shaft.h"

TEST_CASE("a seed that has taken root beside the shaft stays there") {
    std::vector<std::string> rows(12, "###.###");
    // Row 6 is one cell wider on each side, which gives the seed a place next to the shaft but not
    // in it.
    rows[6] = "##...##";
    Shaft mine(rows);
    auto seed = as<Seed>(
        Level->drops->networkSpawn({.type = "seed", .position = Shaft::at({1, 6}), .team = "team1"}));
    // The seed has to be rooted before the lift is bought; a loose seed would be an ordinary load.
    mine.seconds(10);
    mine.on(0);
    REQUIRE(seed->phase == Seed::Phase::Rooted);
    for (auto id : {"lift", "liftorbs"}) GameWorld->addUpgrade(id, "team1");
    mine.seconds(18); // after this time the seed isn't a tree yet
    mine.on(0);
    CHECK(seed->phase == Seed::Phase::Rooted);
    // Less than one cell of 24 away, so it wasn't dragged along even while its phase stayed the
    // same.
    CHECK(seed->globalPosition().distanceTo(Shaft::at({1, 6})) < 24);
}

TEST_CASE("the load of orbs that are taken away still comes home") {
    Shaft mine(std::vector<std::string>(12, "##.##"));
    for (auto id : {"lift", "liftorbs"}) GameWorld->addUpgrade(id, "team1");
    mine.seconds(16);
    mine.on(0);
    for (int x : {-4, 0, 4})
        Level->drops->networkSpawn({.type = "iron", .position = Shaft::at({0, 11}) + Vec2(x, 0)});
    auto loads = [] {
        size_t all = 0;
        for (LiftOrb* orb : Level->map->child<Lift>("team1-Lift")->orbs()) all += orb->record().loads.size();
        return all;
    };
    // Looks every 0.2 seconds for up to 20 seconds, as the moment when orbs pick up their loads
    // varies.
    for (int patience = 100; patience > 0 && loads() < 2; --patience) mine.seconds(0.2), mine.on(0);
    REQUIRE(loads() >= 2);
    // The orbs go while at least two lumps hang on them. All three lumps must still arrive,
    // whether they were carried or not.
    Data->apply("team1.lift.useorbs", false);
    mine.seconds(12);
    mine.on(0);
    CHECK(Data->ofOr("team1.inventory.totaliron", 0).real() == 3);
}
