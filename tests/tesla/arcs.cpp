// Lightning that is only a picture.
#include "content/weapons/tesla/BallLightning.h"
#include "content/weapons/tesla/TeslaShockArc.h"
#include "content/weapons/tesla/arc/Arc.h"
#include "content/weapons/tesla/arc/TeslaArc.h"
#include "tests/tesla/Storm.h"

namespace {
// Counts and measures the bolts that the tesla's effects draw, and times how long shock arcs,
// balls and orbs last. Bolts are direct children of the tree's root, not of the emitter that makes
// them, so they keep their place when it moves on and remain for a while when it is hidden. The
// tests therefore look for them at the root and give them time to run out before they expect none.
size_t bolts() {
    size_t count = 0;
    for (auto& node : tree().root()->children()) count += as<Arc>(node.get()) != nullptr;
    return count;
}
} // namespace

TEST_CASE("bolts stay where they were drawn and are gone after two seconds; a hidden emitter draws none") {
    Base base;
    auto arc = tree().root()->add(make<TeslaArc>());
    auto trail = tree().root()->add(make<ArcGroupFollow>());
    trail->pointDieSpeed = 0.2;
    arc->target = {200, -100};
    int most = 0;
    for (int step = 0; step < 180; ++step) {
        trail->setPosition({step * 12.0, 0});
        base.steps(1);
        most = std::max(most, int(bolts()));
    }
    CHECK(most > 5);
    size_t nodes = tree().size();
    base.seconds(1);
    // Less than 60 nodes may be added in a further second of drawing, so old bolts must be freed
    // while new ones come.
    CHECK(tree().size() < nodes + 60);
    arc->hide(), trail->hide();
    base.seconds(2);
    CHECK(bolts() == 0);
    arc->forceCreateArc();
    CHECK(bolts() == 0);
    // onlyManualSpawn has to be set before show, or the arc could draw bolts by itself again; from
    // here on only strike makes one.
    arc->onlyManualSpawn = true, arc->show();
    base.seconds(1);
    CHECK(bolts() == 0);
    arc->strike({0, 0}, {0, -300});
    CHECK(bolts() >= 1);
}

TEST_CASE("sparks on the roof stay there, wherever the Kolv stands") {
    Storm storm;
    Base::kolv()->setPosition({3000, 0});
    storm.seconds(2.5); // until all sparks from the old place are gone
    storm.hold({}, 1);
    storm.seconds(0.5);
    CHECK(bolts() > 0);
    // A bolt with one end still near the Kolv's old place would be about 3000 long, ten times the
    // limit.
    for (auto& node : tree().root()->children())
        if (auto bolt = as<Arc>(node.get())) CHECK(bolt->points[0].distanceTo(bolt->points.back()) < 300);
}

TEST_CASE("a shock arc lasts its time, stays close to its line and never links a monster with itself") {
    Base base;
    TeslaShockArc::between({9000, 0}, {9100, 0}, 0.4);
    auto arc = tree().root()->child<TeslaShockArc>();
    REQUIRE(arc);
    for (int i = 0; i < 20; ++i) {
        base.steps(1);
        // The arc runs along y = 0, so a point's y is its distance from the line; 0.01 is room for
        // rounding.
        for (Vec2 point : arc->points) CHECK(std::fabs(point.y) <= 6.01);
    }
    base.seconds(0.3);
    CHECK(!tree().root()->child<TeslaShockArc>());

    auto bound = tree().root()->add(make<TeslaShockArc>());
    auto monster = put({0, -100});
    bound->setOriginMonster(monster), bound->setTargetMonster(monster);
    bound->init({1, 1}, {50, 50});
    base.steps(2);
    CHECK(!tree().root()->child<TeslaShockArc>());
}

TEST_CASE("a ball of lightning lasts about a second alone, and less where it hurts somebody") {
    for (bool meets : {false, true}) {
        CAPTURE(meets);
        Base base;
        // The ball removes itself, so a Weak pointer holds it: it becomes empty at that moment and
        // ends the loop below.
        Weak<BallLightning> ball = makeScene<BallLightning>("content/weapons/tesla/BallLightning");
        ball->baseDamage = 10;
        tree().root()->add(ball.get());
        Prey* prey = meets ? put({5, 0}) : nullptr;
        double time = 0;
        while (ball && time < 3) base.steps(1), time += STEP;
        CHECK(time == doctest::Approx(meets ? 0.35 : 0.98).epsilon(0.1));
        if (prey) CHECK(prey->hurt > 1);
    }
}

TEST_CASE("an orb lasts as long in a stalled battle as in any other") {
    double lives[2] = {};
    for (bool stalled : {false, true}) {
        Storm storm;
        Storm::set(".tesla.persistance", 16);
        // With a wave present, the cooldown of 80 must not count as a long break, which would end
        // the orb early.
        Storm::set(".monsters.wavepresent", true);
        Storm::set(".monsters.wavecooldown", stalled ? 80 : 0); // runs on once a battle has stalled
        storm.strike({100, -60});
        REQUIRE(Storm::orbs().size() == 1);
        for (; lives[stalled] < 60 && !Storm::orbs().empty(); lives[stalled] += 0.1) storm.seconds(0.1);
    }
    CHECK(lives[true] == doctest::Approx(lives[false]).epsilon(0.05));
}
