// Lifts: loads that are let go in the shaft come home by the lift's gravity and by its orbs.
#include "content/gadgets/lift/Lift.h"
#include "content/drop/Drop.h"
#include "content/gadgets/lift/LiftOrb.h"
#include "engine/physics/Shape.h"
#include "systems/achievements/Achievements.h"
#include "tests/ore/Shaft.h"

namespace {
// A straight shaft, one cell wide, with a finished lift. The wait grows with the depth, 33 seconds
// for 30 rows, because the lift has to grow down the shaft first. The Tarrow is moved aside so
// that it doesn't stand in the way.
struct Hoist : Shaft {
    explicit Hoist(int rows = 30) : Shaft(std::vector<std::string>(size_t(rows), "###.###")), depth(rows) {
        GameWorld->addUpgrade("lift", "team1");
        tarrow(0)->setPosition({500, 900});
        seconds(rows + 3);
        on(0);
    }
    static Lift* lift() {
        auto lift = Level->map->child<Lift>("team1-Lift");
        REQUIRE(lift);
        return lift;
    }
    void buyOrbs() {
        on(0);
        GameWorld->addUpgrade("liftorbs", "team1");
        for (auto id : {"liftspeed1", "liftspeed2", "liftload", "liftmoreorbs"})
            GameWorld->addUpgrade(id, "team1");
        seconds(40); // until the orbs have spread over the shaft
        on(0);
    }
    // The default of 0 covers the time before any iron has come home.
    double home() { return on(0), Data->ofOr("team1.inventory.totaliron", 0).real(); }
    // Seconds until `count` loads are in stock.
    double bring(int count) {
        on(0);
        double before = home(), time = 0;
        // Rows of three, 5 apart, each row 4 higher than the last: lump 7 lies at x 0 and y -8
        // from the bottom cell's middle.
        for (int i = 0; i < count; ++i)
            Level->drops->networkSpawn(
                {.type = "iron", .position = at({0, depth - 1}) + Vec2(i % 3 * 5 - 5, -i / 3 * 4)});
        while (home() < before + count && time < 120) seconds(0.5), time += 0.5;
        // Equality also catches a lump that is counted twice. After 120 seconds the loop gives up,
        // so a lost lump fails here and doesn't hang the test.
        CHECK(home() == before + count);
        return time;
    }
    int depth;
};
} // namespace

TEST_CASE("a lift brings ten lumps home from thirty rows down in twelve seconds, with or without orbs") {
    Hoist mine;
    // Thirty cells of 24 and 38 more make 758.
    CHECK(Hoist::lift()->height == doctest::Approx(30 * 24 + 38));
    CHECK(mine.bring(10) <= 12);
    mine.buyOrbs();
    // Four loads in a row also test orbs that have just worked, not only fresh ones.
    for (int load = 0; load < 4; ++load) CHECK(mine.bring(10) <= 12);
}

TEST_CASE("a lift loses none of ninety lumps") {
    Hoist mine(20);
    // Ninety lumps make thirty rows, so the pile reaches 116 up the shaft, almost five cells. The
    // check is inside bring, which counts from the stock at its start and so can run twice.
    mine.bring(90);
    mine.buyOrbs();
    mine.bring(90);
}

TEST_CASE("a find that catches below a ledge doesn't block the shaft for what comes after it") {
    for (double aside : {-8, -4, 0}) {
        Hoist mine(20);
        mine.on(0);
        // Opens a niche to the left of the shaft; the rock above it is the ledge.
        Shaft::dig({-1, 8});
        Vec2 ledge = Shaft::at({0, 8}) + Vec2(0, -3);
        Level->drops->networkSpawn({.type = "powercore", .position = ledge + Vec2(aside, 0)});
        // All three lumps start below the core, so they have to pass it on their way up.
        for (Vec2 place : {Vec2(6, 15), Vec2(-5, 15), Vec2(6, 25)})
            Level->drops->networkSpawn({.type = "iron", .position = ledge + place});
        mine.seconds(25);
        CHECK(mine.home() == 3);
    }
}

TEST_CASE("a Tarrow rises faster inside a lift, and only there") {
    Hoist mine(12);
    auto speed = [] { return Data->ofOr("player1.tarrow.additionalupwardsspeed", 0).real(); };
    double before = speed();
    Tarrow* miner = Crew::tarrow(0);
    // Gives the miner a body on the player layer, by which the lift can notice him.
    miner->add(make<Shape>())->setCircle(6);
    miner->setLayers(layerBit(Const::LAYER_PLAYER));
    miner->setPosition(Shaft::at({0, 6}));
    mine.steps(5);
    mine.on(0);
    CHECK(speed() == before + 60); // the lift itself and two upgrades, 20 each
    miner->setPosition({600, 900});
    mine.steps(5);
    mine.on(0);
    // The bonus must be taken back in full, or it would grow with each visit to the lift.
    CHECK(speed() == before);
}

TEST_CASE("two hundred pieces on the orbs, or eighty at once in the shaft, are an achievement") {
    Hoist mine;
    // The short wait lets the achievement react, and the cleared cache makes isOpen look again
    // instead of repeating its last answer.
    auto earned = [&](const char* id) {
        mine.seconds(0.2);
        mine.on(0);
        Achievements->clearCache();
        return !Achievements->isOpen(id);
    };
    for (auto id : {"LIFT_TRANSPORT", "LIFT_JAM"}) Achievements->add(Hoist::lift(), id);
    // 199 and then one more test the limit of 200 from both sides.
    GameWorld->incrementRunStat("lift_carried_drops", "team1", 199);
    CHECK_FALSE(earned("LIFT_TRANSPORT"));
    GameWorld->incrementRunStat("lift_carried_drops", "team1", 1);
    CHECK(earned("LIFT_TRANSPORT"));
    // Ninety is ten more than the limit. Rows 7 apart spread the lumps over about 200 of the
    // shaft's 720.
    for (int i = 0; i < 90; ++i)
        Level->drops->networkSpawn(
            {.type = "iron", .position = mine.at({0, mine.depth - 1}) + Vec2(i % 3 * 5 - 5, -i / 3 * 7)});
    CHECK(earned("LIFT_JAM"));
}
