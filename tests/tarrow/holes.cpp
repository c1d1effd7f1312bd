// Holes that the fourth Tarrow makes for its goblins.
#include "content/kolv/Kolv.h"
#include "content/map/drops/GoblinHole.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/tutorial/Tarrow4Hints.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "tests/tarrow/Pit.h"

namespace {
// A hole without pictures that only counts. Its state changes when a test sets it, so tests have
// to finish the digging by hand.
struct Hole : Node2D, GoblinHole {
    NODE(Hole, Node2D)
public:
    int pulses = 0;
    // True on exactly the sixth punch. A seventh would set it back to false.
    void receivePunch() override { digAnimationPending = ++punchCount == 6; }
    void pulse() override { ++pulses; }
};
REGISTER(Hole, c) {}

// Takes the place of the Kolv's goblins: it makes holes at once and records calls, while a test
// sets `squads` to say which squads are out.
struct Whistle : Node, GoblinCaller {
    NODE(Whistle, Node)
public:
    std::vector<Hole*> holes;
    std::vector<SquadContext> squads;
    int called = 0;
    void spawnHole(const std::string&, Vec2 position) override {
        auto hole = make<Hole>();
        hole->setPosition(position);
        tree().root()->add(hole);
        // The group's name contains the team, so it has to match the team that Burrow gives its
        // Tarrow.
        hole->join("goblin_holes"), hole->join("team1-goblin_holes");
        // The list doesn't keep a hole alive, so an entry must not be used after its hole has been
        // freed.
        holes.push_back(hole);
    }
    std::vector<SquadContext> getSquadData(const std::string&) const override { return squads; }
    // The horn is sounded within the call, so a test can count squadTriggered without waiting for
    // an answer.
    void networkTriggerSquad(Tarrow* tarrow, Node*) override { ++called, as<Tarrow4>(tarrow)->soundHorn(); }
};
REGISTER(Whistle, c) {}

// A Tarrow in a hollow of three by three tiles, with rock all around, whose team has a Kolv with
// goblins.
struct Burrow : Game {
    Tarrow4* tarrow;
    Whistle* goblins;
    Burrow() {
        makeServices(*this);
        auto trial =
            dig({"11111111111", "1111...1111", "1111.T.1111", "1111...1111", "11111111111"}, "tarrow4");
        auto kolv = make<Kolv>();
        goblins = make<Whistle>();
        // The name matters, as the goblins are a plain child of the Kolv and have to be found
        // there.
        goblins->setName("Goblins");
        kolv->add(goblins);
        Level->kolvsByTeamId["team1"] = kolv;
        // The local variable hides the member of the same name, hence `this`. From here on the
        // member owns the Kolv.
        this->kolv.reset(kolv);
        tarrow = as<Tarrow4>(trial->join("player1", 1, trial->firstPlace()));
        tarrow->setTeam("team1");
        seconds(1);
    }
    // Gives back `longest` if the Tarrow is still punching by then; the punching then goes on
    // until the caller stops it. With 1, for example, the loop ends after 60 steps and returns
    // 1.0.
    double punchUntilRest(double longest) { // seconds until the hands were free again
        tarrow->networkStartHolePunch();
        int count = 0;
        for (; tarrow->isSpawningHole && count < longest * 60; ++count) steps(1);
        return count / 60.0;
    }
    // Nodes are let go with free(), so the pointer needs its own deleter.
    struct End {
        void operator()(Node* node) const { node->free(); }
    };
    // Members are destroyed before the base class, so the Kolv goes while the Game still exists.
    std::unique_ptr<Node, End> kolv; // not in the tree, as it is only asked for its goblins
};
} // namespace

TEST_CASE("six punches make a hole for goblins, and knocks on a finished hole call one squad") {
    Burrow burrow;
    auto& holes = burrow.goblins->holes;
    CHECK(burrow.punchUntilRest(1) == doctest::Approx(1)); // the key is released too early
    burrow.tarrow->networkStopHolePunch();
    burrow.seconds(0.5);
    REQUIRE(holes.size() == 1);
    int before = holes[0]->punchCount;
    CHECK(before > 0);
    // Had the punches started over, a new hole would have been made and the count of holes below
    // would be 2.
    CHECK(burrow.punchUntilRest(4) < 2.2); // the next punches go on with the same hole
    CHECK(holes.size() == 1);
    CHECK(holes[0]->punchCount == 6);

    // The fake hole plays no animation, so its end is set here. From now on the same punches count
    // as knocks.
    holes[0]->digAnimationPending = false;
    holes[0]->holeState = GoblinHole::DUG_OUT;
    int horns = 0;
    burrow.tarrow->squadTriggered.connect(burrow.tarrow, [&] { ++horns; });
    burrow.punchUntilRest(1);
    burrow.tarrow->networkStopHolePunch();
    CHECK(holes[0]->pulses >= 3);
    CHECK(burrow.goblins->called == 0); // the player has no squads yet
    Data->apply("player1.tarrow4.holesquad", 2);
    // Both properties are set before the next knocks: which squad the hole calls, and that the
    // player has one at all.
    Data->apply("player1.tarrow4.squadcount", 1);
    burrow.punchUntilRest(3);
    CHECK(burrow.goblins->called == 1);
    CHECK(horns == 1);
    burrow.tarrow->networkStopHolePunch();
    // The only squad is now listed as being at this hole, so more knocks must not call it again.
    burrow.goblins->squads = {{holes[0], 1}};
    burrow.punchUntilRest(2);
    CHECK(burrow.goblins->called == 1);
}

TEST_CASE("the fourth Tarrow stops punching a hole when the hole closes or the Tarrow moves away") {
    Burrow burrow;
    burrow.tarrow->networkStartHolePunch();
    burrow.seconds(0.8);
    REQUIRE(burrow.goblins->holes.size() == 1);
    burrow.goblins->holes[0]->free();
    burrow.seconds(0.5);
    CHECK(!burrow.tarrow->isSpawningHole);
    burrow.tarrow->networkStartHolePunch();
    burrow.steps(5);
    // 40 units are more than one and a half tiles of 24, too far from the place where the punching
    // began.
    burrow.tarrow->setPosition(burrow.tarrow->position() + Vec2(40, 0));
    burrow.steps(2);
    CHECK(!burrow.tarrow->isSpawningHole);
}

TEST_CASE("the fourth Tarrow stops punching a hole when it gets a load") {
    Burrow burrow;
    burrow.tarrow->networkStartHolePunch();
    burrow.seconds(0.3);
    // No step runs before the checks, so taking on the load must itself end the punching.
    burrow.tarrow->attachCarry(spawn("iron", burrow.tarrow->globalPosition()));
    CHECK(burrow.tarrow->carriedCarryables.size() == 1);
    CHECK(!burrow.tarrow->isSpawningHole);
}

TEST_CASE("with the upgrade Momentum a turn slows the fists down, even after a hole punched in between") {
    Burrow burrow;
    Data->apply("player1.tarrow4.losespeedupondirectionchange", true);
    // Starts mining again whenever it has ended by itself, so that the fists keep going for the
    // whole time.
    auto dig = [&](Vec2 way, double time) {
        burrow.tarrow->moveDirectionInput = way;
        for (; time > 0; time -= STEP, burrow.steps(1))
            if (!burrow.tarrow->isMiningMode) burrow.tarrow->networkStartMining(way);
    };
    dig({1, 0}, 4);
    // A count above 1 shows that speed has built up. Without it, the low count at the end would
    // prove nothing.
    REQUIRE(burrow.tarrow->getTask().tilePunchCount > 1);
    burrow.tarrow->networkStopMining();
    // The short punch for a hole comes between the two directions. It must not make the Tarrow
    // forget which way it dug before, or the turn would go unnoticed.
    burrow.tarrow->networkStartHolePunch();
    burrow.steps(2);
    burrow.tarrow->networkStopHolePunch();
    dig({0, 1}, 0.3);
    REQUIRE(burrow.tarrow->isMiningMode);
    CHECK(burrow.tarrow->getTask().tilePunchCount < 1);
}

TEST_CASE("hints about holes and squads appear once they are useful") {
    Burrow burrow;
    auto show = [&](const std::string& name) {
        auto hint = makeScene<Tutorial>("content/tarrow/tarrow4/tutorial/Tarrow4" + name + "Tutorial");
        REQUIRE(hint);
        // Both are set before the hint enters the tree, so it never runs without its Tarrow.
        hint->tutorialParent = burrow.tarrow, hint->tarrow = burrow.tarrow;
        burrow.root()->add(hint);
        for (auto half : {"LabelDesc1", "LabelDesc2"}) CHECK(hint->descendant<Label>(half)->text() != "");
        return hint;
    };
    // asks the hint in each frame whether it appears, as its manager does
    auto comesWithin = [](Tutorial* hint, double time) {
        // Tells what the last frame said, as each frame overwrites the answer. Only the hint's own
        // clock moves; the game stands still meanwhile. A confirmed hint ends the loop and counts
        // as not appearing.
        bool comes = false;
        for (; time > 0 && !hint->confirmed; time -= STEP) {
            hint->processConfirm(STEP);
            comes = !hint->confirmed && hint->processTrigger(STEP);
        }
        return comes;
    };
    auto dugHole = [&](Vec2 place, bool isThrough = true) {
        burrow.goblins->spawnHole("player1", place);
        Hole* hole = burrow.goblins->holes.back();
        if (isThrough) hole->holeState = GoblinHole::DUG_OUT;
        hole->digAnimationPending = !isThrough;
        return hole;
    };
    Vec2 here = burrow.tarrow->globalPosition();

    SUBCASE("the hint about holes appears beside ore, until there is a hole") {
        Tutorial* hint = show("Hole");
        CHECK(!comesWithin(hint, 1));
        spawn("iron", here + Vec2(0, 4));
        burrow.steps(3);
        // A time of one STEP asks exactly once.
        CHECK(comesWithin(hint, STEP));
        CHECK(burrow.tarrow->carriedCarryables.empty());
        // Even an unfinished hole is enough to settle this hint for good.
        dugHole(here, false);
        CHECK(!comesWithin(hint, STEP));
        CHECK(hint->confirmed);
    }
    SUBCASE("the hint about squads appears after four seconds in all beside finished holes") {
        Tutorial* hint = show("Squad");
        Hole* hole = dugHole(here);
        Data->apply("player1.tarrow4.squadcount", 0);
        // Without a squad these 20 seconds must not count, or the hint would appear too early
        // further down.
        CHECK(!comesWithin(hint, 20));
        Data->apply("player1.tarrow4.squadcount", 1);
        CHECK(!comesWithin(hint, 2));
        // Two seconds are saved up by now. They must survive the time without a hole, but not grow
        // during it.
        hole->free();
        burrow.steps(2);
        CHECK(!comesWithin(hint, 20));
        hole = dugHole(here, false); // a hole that isn't finished yet
        // The hole is in range, so it is its state that keeps the hint away in the next check.
        CHECK(burrow.tarrow->findHoleInRange(here) == hole);
        CHECK(!comesWithin(hint, 20));
        hole->holeState = GoblinHole::DUG_OUT;
        // 2 + 1.9 = 3.9 seconds are still too few; the 0.2 after them make 4.1.
        CHECK(!comesWithin(hint, 1.9));
        CHECK(comesWithin(hint, 0.2));
    }
    SUBCASE("a player who has called a squad never sees the hint about squads") {
        Tutorial* hint = show("Squad");
        Data->apply("player1.tarrow4.squadcount", 1);
        dugHole(here);
        // The signal is sent by hand, as if the horn had sounded.
        burrow.tarrow->squadTriggered();
        CHECK(!comesWithin(hint, 20));
        CHECK(hint->confirmed);
    }
}
