// The fourth Tarrow: how it climbs, digs and carries with its arms.
#include "content/tarrow/Seat.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "engine/net/Net.h"
#include "tests/Stool.h"
#include "tests/tarrow/Crew.h"

namespace {
// Leans a Tarrow against the rock as a player would: it pushes that way and starts to dig only if
// a tile is there and no digging is under way. It must be repeated, because a Tarrow that hasn't
// reached the rock yet just climbs. Den calls it step by step on one machine, and the last test
// does so on the digger's own machine, while the others have to follow over the network. The rest
// of the tests read the body's speed and place and what the arms hold.
void leanOn(Tarrow4& tarrow, Vec2 way) {
    tarrow.moveDirectionInput = way;
    if (!tarrow.isMiningMode && tarrow.getTileInDirectionForStart(way)) tarrow.networkStartMining(way);
}

// The fourth Tarrow with its player, who digs by leaning against rock.
struct Den : Game {
    TarrowTrial* trial;
    Tarrow4* tarrow;
    Tentacles* arms;

    explicit Den(const Rows& rows) {
        makeServices(*this);
        trial = dig(rows, "tarrow4");
        tarrow = as<Tarrow4>(trial->join("player1", 1, trial->firstPlace()));
        REQUIRE(tarrow);
        arms = tarrow->tentacles;
        // A second for the arms to find their grips before a test begins.
        seconds(1);
    }
    void push(Vec2 way) { tarrow->moveDirectionInput = way; }
    void lean(Vec2 way, double time) {
        for (int i = int(time * 60); i > 0; --i) {
            steps(1);
            leanOn(*tarrow, way);
        }
    }
    Vec2 at() const { return tarrow->globalPosition(); }
    void set(const std::string& property, const Value& value) { Data->apply("player1." + property, value); }
    Carryable* load(const std::string& type = "iron") {
        auto drop = spawn(type, at() + Vec2(0, 4));
        steps(1);
        tarrow->attachCarry(drop);
        return drop;
    }
};
const Rows TUNNEL{"111111111111111111111", "44444T..............1", "111111111111111111111"};
} // namespace

TEST_CASE("the fourth Tarrow gets going at once, climbs at its full speed and stops at once") {
    Den den(TUNNEL);
    CHECK(den.arms->getPlantedCount() == 4);
    den.push({1, 0});
    den.seconds(0.2);
    // 0.7 of the full speed of 65 is 45.5 pixels per second, reached within a fifth of a second.
    CHECK(den.tarrow->velocity().x > 0.7 * 65);
    den.seconds(1.3);
    CHECK(den.tarrow->velocity().x == doctest::Approx(65).epsilon(0.02));
    den.push({});
    den.seconds(0.2);
    CHECK(den.tarrow->velocity() == Vec2());
    CHECK(den.arms->getPlantedCount() > 0);
}

TEST_CASE("a lift makes the fourth Tarrow faster on the way up, but not on the way down") {
    for (int way : {-1, 1}) {
        // A shaft one cell wide with eight cells above the start and nine below. In 1.2 seconds
        // the way up at 105 takes 126 of its 192 pixels, so the Tarrow is still climbing when its
        // speed is read.
        Rows rows(18, "1.1");
        rows[8] = "1T1";
        Den den(rows);
        den.set("tarrow.additionalupwardsspeed", 40);
        den.push({0, float(way)});
        den.seconds(1.2);
        // Going up, the lift's 40 is added to 65; going down, the 65 must stay as it is.
        CHECK(std::abs(den.tarrow->velocity().y) == doctest::Approx(way < 0 ? 105 : 65).epsilon(0.05));
    }
}

TEST_CASE("the fourth Tarrow crosses a hall of five cells, but falls in a wider one") {
    for (int width : {5, 8}) {
        std::string open = "1" + std::string(size_t(width), '.') + "1", rock(open.size(), '1');
        Rows rows{rock};
        for (int y = 0; y < width; ++y) rows.push_back(open);
        rows.push_back(rock);
        // Row 0 is rock, so the start is the third of five open rows, or the fifth of eight. In
        // the wider hall that leaves three rows, 72 pixels, to fall through.
        rows[size_t(width / 2 + 1)][1] = 'T';
        Den den(rows);
        // The right goal is the middle of the last open cell, 96 pixels away for a width of five.
        // Both values are taken before the push, as the Tarrow then moves.
        double level = den.at().y, right = den.at().x + (width - 1) * 24.0;
        den.push({1, 0});
        den.seconds(3);
        CAPTURE(width);
        if (width == 5) {
            CHECK(std::abs(den.at().y - level) < 6);
            CHECK(den.at().x > right - 6);
        } else
            CHECK(den.at().y > level + 24);
    }
}

TEST_CASE("the fourth Tarrow strikes faster the longer it digs, and breaks one tile after the other") {
    Den den({"11111111111111111111111111", "1T.22222222222222222222222", "11111111111111111111111111"});
    std::vector<double> blows;
    den.tarrow->tileHit.connect(den.tarrow, [&] { blows.push_back(double(den.milliseconds()) / 1000); });
    den.lean({1, 0}, 14);
    // The pauses below begin at index 13, so enough blows must have come or there would be nothing
    // to measure.
    REQUIRE(blows.size() > 16);
    CHECK(blows[1] - blows[0] < 0.62);
    std::vector<double> pauses;
    // The early pauses are left out because the Tarrow is still getting faster then.
    for (size_t i = 13; i < blows.size(); ++i) pauses.push_back(blows[i] - blows[i - 1]);
    CHECK(*std::ranges::min_element(pauses) == doctest::Approx(0.37).epsilon(0.06));
    // More than 7 tiles of 24 pixels, so it has followed its digging into the rock.
    CHECK(den.at().x > den.trial->firstPlace().x + 7 * 24);

    den.push({});
    den.seconds(1);
    den.tarrow->networkStopMining();
    den.seconds(1);
    CHECK(den.tarrow->getTask().tilePunchCount == 0);
    CHECK(!den.arms->hasMiningTentacles());
}

TEST_CASE("the fourth Tarrow carries three drops, and lets go of the first one when it takes a fourth") {
    Den den(TUNNEL);
    std::vector<Carryable*> loads;
    // Half a second between the drops, so each is held before the next one is taken.
    for (int i = 0; i < 4; ++i) loads.push_back(den.load()), den.seconds(0.5);
    CHECK(!loads[0]->isCarried());
    REQUIRE(den.tarrow->carriedCarryables.size() == 3);
    CHECK(den.arms->getCarryingTentacle()->carriedResources.size() == 3);

    den.push({1, 0});
    den.seconds(0.3);
    CHECK(den.tarrow->dropHit());
    CHECK(!den.tarrow->dropHit()); // the second press came too soon, so both count as one
    // Letting go starts with the drop taken last, whereas an overload gives up the one taken
    // first.
    CHECK(!loads[3]->isCarried());
    den.steps(2);
    // More than the 65 of the Tarrow itself, so the drop is thrown ahead and not just released.
    CHECK(loads[3]->velocity().x > 90);
    den.seconds(0.2);
    CHECK(den.tarrow->dropHit());
    // Three were carried: one went with the first press, one with this one, and the press in
    // between took none.
    CHECK(den.tarrow->carriedCarryables.size() == 1);

    // The way back to the rock on the left is part of these four seconds.
    den.lean({-1, 0}, 4); // one arm is free again to dig
    REQUIRE(den.tarrow->isMiningMode);
    CHECK(den.arms->getMiningTentacles().size() == 1);
}

REGISTER(Stool, c) {}

TEST_CASE("the fourth Tarrow stops digging, also its sounds, when it sits down, teleports or loses") {
    Den den({"111111111111111111", "1T.444444444444441", "111111111111111111"});
    GameWorld->boughtUpgrades.push_back("player1.tarrow4punch1");
    auto stool = den.root()->add(make<Stool>());
    stool->setPosition(den.at());
    auto hums = [&](std::string_view name) { return den.tarrow->descendant<Sound>(name)->shouldPlay; };
    auto sit = [&] { den.tarrow->enterStation(stool); };
    auto leave = [&] { den.tarrow->startTeleportation(stool, 0.5, den.at(), den.at(), false, false); };
    auto lose = [&] { den.tarrow->onGameLost(); };
    // Losing comes last because nothing undoes it. After sitting and teleporting, the end of the
    // loop puts the Tarrow back to where it can dig again.
    for (int end = 0; end < 3; ++end) {
        CAPTURE(end);
        den.lean({1, 0}, 3);
        REQUIRE(den.tarrow->isMiningMode);
        CHECK(hums("Frenzy_loop"));
        CHECK(hums("Rage_loop"));
        end == 0 ? sit() : end == 1 ? leave() : lose();
        den.seconds(2);
        CHECK(!den.tarrow->isMiningMode);
        CHECK(!hums("Frenzy_loop"));
        CHECK(!hums("Rage_loop"));
        CHECK(!hums("MoveSound"));
        CHECK(den.arms->isAllDetached());
        CHECK(!den.arms->hasMiningTentacles());
        if (end == 0) den.tarrow->exitStation();
        if (end == 1) den.tarrow->teleportComplete(), den.tarrow->grow(0.3), den.seconds(1);
    }
}

TEST_CASE("the arms of the fourth Tarrow never get too long, whatever moves its body") {
    Den den({"111111111111111", "1T.....1......1", "1......1......1", "1.............1", "111111.11......",
             "1.............1", "1..1...........", "111111111111111"});
    // The fixed seed gives the same moves in every run, so a failure can be repeated.
    Random dice(7);
    double longest = 0;
    int planted = 0;
    std::map<Tentacle*, uint64_t> gripped;
    for (auto arm : den.arms->tentacles) {
        arm->attached.connect(den.tarrow, [&, arm](Vec2 point, Node*) {
            gripped[arm] = den.Program::steps;
            ++planted;
            // Measured in the moment of the grip, since the body moves on right after it.
            CHECK(point.distanceTo(den.at()) >
                  8); // outside the body, which may move while the arm reaches out
            for (auto other : den.arms->tentacles)
                if (other != arm && other->isGrounded())
                    CHECK(other->attachmentPoint.distanceTo(point) >= Tentacles::MIN_DIST - 0.01);
        });
    }
    for (int second = 0; second < 600; ++second) {
        // A new direction each second, and in about a fifth of the seconds no push at all.
        den.push(Vec2::fromAngle(dice.real(-PI, PI)) * (dice.chance(0.2) ? 0 : 1));
        den.tarrow->externallyMoved = second % 17 == 16; // as when a lift moves the Tarrow
        if (second % 41 == 40) den.tarrow->teleport(den.trial->firstPlace());
        for (int step = 0; step < 60; ++step) {
            // Moves the body 90 pixels down in half a second and then back up, whatever rock is in
            // the way. The arms must let go in time instead of stretching after it.
            if (den.tarrow->externallyMoved) den.tarrow->setPosition(den.at() + Vec2(0, step < 30 ? 3 : -3));
            den.steps(1);
            for (auto arm : den.arms->tentacles)
                longest = std::max(longest, arm->getClawPos().distanceTo(den.at()));
        }
    }
    // The length is taken after every step, so a single step with an arm too long is enough to
    // fail.
    CHECK(longest < 115);
    CHECK(planted > 600);
    MESSAGE("longest ", longest, ", grips ", planted);
}

namespace {
const std::string ROCK(56, '1');
}
TEST_CASE("all machines show where a client's Tarrow digs, and refuse false calls about it") {
    Crew crew(2, {.delay = 0.05, .loss = 0.05}, LEVEL_STAGE_SYNC, "tarrow4",
              {ROCK, ROCK, ROCK, ROCK, std::string(28, '1') + "T....." + std::string(22, '3'), ROCK, ROCK});
    // Player index 1 is the player of machine 1. The call also makes the given machine the current
    // one, which later lines use even where they ignore the result.
    auto digger = [&](size_t machine) { return as<Tarrow4>(crew.tarrow(machine, 1)); };
    int agree = 0, works = 0, seen = 0, heard = 0;
    for (size_t machine : {0, 1}) {
        auto tarrow = digger(machine);
        tarrow->tileHit.connect(tarrow, [&, machine] { ++(machine ? heard : seen); });
    }
    for (int step = 0; step < 60 * 20; ++step) {
        leanOn(*digger(1), {1, 0});
        crew.steps(1);
        Tarrow4 *real = digger(1), *copy = digger(2);
        // Only steps in which the digger really strikes are compared; while it climbs or reaches
        // out there is no common cell to expect.
        if (real->getTask().work != Tarrow4::Work::Strike) continue;
        ++works;
        agree += copy->getTask().cell == real->getTask().cell;
    }
    CHECK(works > 400);
    // The copy learns of a new cell only after the delay, and later still when a message is lost,
    // so it can't agree in every step.
    CHECK(agree > works * 0.7);
    CHECK(heard > 20);
    // The last blow may still be on its way to the host.
    CHECK(seen >= heard - 1);
    Vec2i last = digger(1)->getTask().cell;
    for (size_t machine : {0, 1, 2}) {
        // Selects the machine for Level below. The cell two back must be gone everywhere, while
        // the one just before may still be in transit.
        digger(machine);
        CHECK(!Level->map->getTile(last + Vec2i(-2, 0)));
    }

    digger(1)->moveDirectionInput = {};
    digger(1)->networkStopMining();
    crew.steps(18);
    for (size_t machine : {0, 2}) {
        CHECK(!digger(machine)->isMiningMode);
        CHECK(!digger(machine)->tentacles->hasMiningTentacles());
    }

    uint64_t refused = crew[0].room<Net>().refused;
    // Makes machine 1 the sender of the three calls. The first has a point that is no number, the
    // second one far from the Tarrow, and the third is made on the host player's Tarrow, which
    // isn't the sender's.
    auto real = digger(1);
    Call(real, "playSoundsAndSparks", {Vec2(NAN, 0), last, 1.0, 1.0, "dirt", 0}).to(HOST);
    Call(real, "playSoundsAndSparks", {Vec2(9999, 0), last, 1.0, 1.0, "dirt", 0}).to(HOST);
    Call(crew.tarrow(1, 0), "playSoundsAndSparks", {Vec2(), last, 1.0, 1.0, "dirt", 0}).to(HOST);
    crew.steps(60);
    CHECK(crew[0].room<Net>().refused == refused + 3);
}
