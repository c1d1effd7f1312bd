// The second Tarrow, the sphere shooter: how it flies, grinds at rock, pulls ore and sends its loads off.
#include "content/tarrow/tarrow2/Bundle.h"
#include "tests/spheres/Range.h"

namespace {
// Stands in for another carrier of the same team, with a switch for whether Tarrows may take its
// load.
struct OtherHand : Node, Carrier {
    NODE(OtherHand, Node)
public:
    bool yields = false;
    std::string carryingTeam() const override { return "team1"; }
    void dropCarryInternal(Carryable* carryable) override { carryable->freeCarry(this); }
    bool yieldsToTarrows() const override { return yields; }
};
REGISTER(OtherHand, c) {}
} // namespace

TEST_CASE("a sphere shooter flies 110 pixels a second, but 64 with four loads and 24 with five") {
    Range range;
    range.fly({1, 0});
    range.seconds(0.6);
    // After 0.6 seconds the Tarrow has reached 99, nine tenths of its speed, and after 1.2 seconds
    // all of it. Once the stick is let go it glides on for about 20 pixels.
    CHECK(range.tarrow->velocity().x == doctest::Approx(0.9 * 110).epsilon(0.01));
    range.seconds(0.6);
    CHECK(range.tarrow->velocity().x == doctest::Approx(110).epsilon(0.02));
    range.fly({});
    double from = range.at().x;
    range.seconds(2);
    CHECK(range.at().x - from == doctest::Approx(20).epsilon(0.15));

    for (auto [loads, speed] : {std::pair(4, 64), {5, 24}}) {
        // Loads stay on from round to round: the first adds four, the second only the fifth.
        while (int(range.tarrow->carriedCarryables.size()) < loads) {
            auto ore = spawn("iron", range.at());
            // Lets the new piece live for one step before it is attached.
            range.steps(1);
            range.tarrow->attachCarry(ore);
        }
        range.fly({-1, 0});
        range.seconds(1.5);
        CHECK(range.tarrow->velocity().x == doctest::Approx(-speed).epsilon(0.03));
    }
}

TEST_CASE("a sphere shooter that leans against rock digs a tile every 3.2 seconds") {
    Range range({"1111111111111111", "1T22222222222222", "1111111111111111"});
    int hits = 0;
    std::vector<double> breaks;
    range.fly({1, 0});
    Tile* last = nullptr;
    for (double time = 0; time < 14; time += STEP) {
        range.steps(1);
        // Looks 20 pixels ahead of the Tarrow, at the tile that it leans against.
        Tile* next = range.trial->map->getTile(range.trial->map->getTileCoord(range.at() + Vec2(20, 0)));
        if (next && next != last) {
            last = next;
            // Notes when a new tile comes up, which is when the one before it has broken. The
            // first entry is only the sight of the first tile.
            breaks.push_back(time);
            next->tileHit.connect(next, [&] { ++hits; });
        }
    }
    REQUIRE(breaks.size() >= 4);
    // The time from the second to the fourth entry covers two whole tiles. The first tile is left
    // out, as its time also holds the flight up to it.
    CHECK((breaks[3] - breaks[1]) / 2 == doctest::Approx(3.2).epsilon(0.08));
    // At most 12 hits a second over the 14 seconds, which makes 168.
    CHECK(hits < 14 * 12);
    while (!range.tarrow->pushing) range.steps(1);
    CHECK(range.plays("BallDrill"));
    // The sound has to stop even though the stick still points at the rock.
    range.tarrow->disabled = true;
    range.steps(2);
    CHECK(!range.plays("BallDrill"));
}

TEST_CASE("a sphere shooter pulls in two pieces of ore in half a second, and eight in the end") {
    Range range(
        {std::string(41, '1'), std::string(20, '.') + "T" + std::string(20, '.'), std::string(41, '1')});
    // Sixteen pieces, 12 apart, from -90 to 90. The nearest two lie at -6 and 6, and they are the
    // ones to arrive in the first half second.
    for (int i = -8; i < 8; ++i) spawn("iron", range.at() + Vec2(i * 12 + 6, 4));
    range.seconds(1);
    range.tarrow->collectHold();
    range.seconds(0.5);
    CHECK(range.tarrow->carriedCarryables.size() == 2);
    range.seconds(5);
    // Eight of the sixteen pieces stay behind, although the pull goes on.
    CHECK(range.tarrow->carriedCarryables.size() == 8);
    range.tarrow->collectRelease();
    range.seconds(1.5);
    CHECK(range.tarrow->collectCharge == 0);
}

namespace {
Bundle* onlyBundle() {
    auto& all = Level->drops->bundles;
    // Entries whose bundle is gone stay in the list, so they are removed before counting.
    std::erase_if(all, [](auto& entry) { return !entry.second; });
    // Gives null for no bundle and also for several, so a test that gets one knows that there is
    // no other.
    return all.size() == 1 ? as<Bundle>(all.begin()->second) : nullptr;
}
// Hangs pieces on the Tarrow one at a time, past the pull and its charge. They appear at -4, 0 and
// 4 in turn, then get half a second to settle.
std::vector<Carryable*> load(Range& range, int count) {
    std::vector<Carryable*> all;
    for (int i = 0; i < count; ++i) {
        all.push_back(spawn("iron", range.at() + Vec2(i % 3 * 4 - 4, 4)));
        range.steps(1);
        range.tarrow->attachCarry(all.back());
    }
    range.seconds(0.5);
    return all;
}
} // namespace

TEST_CASE("a sphere shooter pulls ore only from carriers that yield it") {
    for (bool yields : {true, false}) {
        CAPTURE(yields);
        Range range;
        auto hand = tree().root()->add(make<OtherHand>());
        hand->yields = yields;
        auto ore = spawn("iron", range.at() + Vec2(12, 4));
        ore->setCarriedBy(hand);
        range.tarrow->collectHold();
        range.seconds(1);
        CHECK(ore->isCarriedBy(range.tarrow) == yields);
        // Together with the line before, this makes sure that exactly one of the two carries the
        // ore.
        CHECK(ore->isCarriedBy(hand) != yields);
    }
}

TEST_CASE("a load flies off as one bundle, and can be pulled in again") {
    Range range;
    auto loads = load(range, 6);
    REQUIRE(range.tarrow->carriedCarryables.size() == 6);
    range.fly({1, 0});
    range.tarrow->ballHit();
    CHECK(range.tarrow->carriedCarryables.empty());
    range.steps(2);
    Bundle* bundle = onlyBundle();
    REQUIRE(bundle);
    CHECK(bundle->members().size() == 6);
    // Sends the Tarrow the other way, so that it has no part in how the bundle moves.
    range.fly({-1, 0});
    range.seconds(2);
    double from = bundle->center.x;
    range.seconds(2);
    // Each load adds 0.35 to the basic speed of 40, so six make 42.1 pixels a second.
    CHECK((bundle->center.x - from) / 2 == doctest::Approx(40 + 6 * 0.35).epsilon(0.05));
    for (Carryable* each : loads) CHECK(each->globalPosition().distanceTo(bundle->center) < 25);

    // The bundle has flown for some four seconds by now, so the Tarrow is put right onto it before
    // it pulls.
    range.tarrow->teleport(bundle->center);
    range.fly({});
    range.tarrow->collectHold();
    range.seconds(0.6);
    CHECK(range.tarrow->carriedCarryables.size() == 6);
    range.steps(3);
    // A bundle that has lost all its members must go away by itself.
    CHECK(!onlyBundle());
}

TEST_CASE("a bundle with the upgrade for it stops where it meets the shaft") {
    for (bool stops : {false, true}) {
        Range range;
        range.set("bundlestopcenter", stops);
        range.set("bundlespeed", 80);
        // Starts 100 pixels left of the shaft, which lies at x 0. At 80 a second the bundle gets
        // there after some 1.25 seconds and, unless it stops, is far beyond it after four.
        range.tarrow->teleport(range.at() - Vec2(100, 0));
        load(range, 3);
        range.fly({1, 0});
        range.tarrow->ballHit();
        range.fly({});
        range.seconds(4);
        Bundle* bundle = onlyBundle();
        REQUIRE(bundle);
        CHECK((std::abs(bundle->center.x) < 12) == stops);
    }
}

TEST_CASE("a bundle with the upgrade Shepherd follows its player, and falls apart in the end") {
    // Covers players that are slower and much faster than usual, as the bundle has to keep up with
    // each.
    for (int speed : {60, 110, 200}) {
        CAPTURE(speed);
        Range range;
        range.set("bundleguide", true);
        range.set("maxspeed", speed);
        auto loads = load(range, 3);
        // The stick points nowhere here, but with loads on board the call still sends off a
        // bundle.
        range.tarrow->ballHit();
        range.fly({1, 0});
        range.seconds(2.5);
        Bundle* bundle = onlyBundle();
        REQUIRE(bundle);
        CHECK(range.at().distanceTo(bundle->center) < 90);
        CHECK(bundle->members().size() == 3);
    }
    Range range;
    range.set("bundleguide", true);
    range.set("maxspeed", 60);
    auto loads = load(range, 6);
    range.tarrow->ballHit();
    range.steps(2);
    Bundle* bundle = onlyBundle();
    REQUIRE(bundle);
    CHECK(bundle->isLed);
    range.fly({1, 0});
    range.seconds(6);
    CHECK(range.at().distanceTo(bundle->center) < 90);
    CHECK(bundle->members().size() == 6);
    // The player stands still from here on, and the bundle has to break up within ten seconds.
    range.fly({});
    range.seconds(10);
    CHECK(!onlyBundle());
    // The load is under normal gravity again, so it falls like loose ore and doesn't hang in the
    // air.
    CHECK(loads[0]->gravityScale == 1);
}
