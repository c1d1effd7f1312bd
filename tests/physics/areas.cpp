// Which bodies an area reports, when, and what its handlers may do.
#include "tests/physics/Scenery.h"

namespace {
using Lines = std::vector<std::string>;

// Notes the bodies that enter and leave, with the number of the step.
struct Witness {
    Lines lines;
    // The handlers hold a pointer to this object, so a Witness must stay where it was built while
    // the area can still report something.
    explicit Witness(Area* area) {
        // Makes a handler for one word. It takes a Collider, which bodies and areas both are, so
        // one maker serves all four signals. Body "near" entering in step 2 gives "2 near came".
        auto note = [this](const char* what) {
            return [this, what](Collider* who) {
                lines.push_back(std::to_string(Program::current->steps) + " " + who->name() + what);
            };
        };
        area->bodyEntered.connect(area, note(" came"));
        area->bodyLeft.connect(area, note(" left"));
        area->areaEntered.connect(area, note(" came"));
        area->areaLeft.connect(area, note(" left"));
    }
    Lines take() { return std::exchange(lines, {}); }
};

template <class T> T* named(const char* name, T* node) {
    node->setName(name);
    return node;
}
} // namespace

TEST_CASE("an area finds all kinds of bodies and other areas, in order of coming") {
    Game game;
    auto grid = mine({"#"});
    auto wall = named("wall", place<FixedBody>(Form::rectangle({5, 5}), {20, 0}));
    auto mover = named("mover", place<MovedBody>(Form::circle(5), {10, 10}));
    auto hidden = named("hidden", place<MovedBody>(Form::circle(5), {0, 10}));
    auto shot = named("shot", place<Area>(Form::circle(2), {0, 20}));
    auto shy = named("shy", place<Area>(Form::circle(2), {0, 20}));
    auto area = place<Area>(Form::circle(30), {0, 0});
    hidden->setLayers(0);
    shy->setDetectable(false);
    game.steps(1);
    CHECK(area->bodies() == std::vector<Body*>{grid->tile({0, 0}), wall, mover});
    CHECK(area->areas() == std::vector<Area*>{shot});
    hidden->setLayers(1);
    // A mask of 0 makes shot blind but doesn't hide it: the mask decides what an area finds, its
    // layers decide who finds it.
    shot->setMask(0);
    game.steps(1);
    // hidden was placed before the area but stands last, as it came a step later.
    CHECK(area->bodies() == std::vector<Body*>{grid->tile({0, 0}), wall, mover, hidden});
    CHECK(shot->areas().empty());
    CHECK(area->areas() == std::vector<Area*>{shot});
}

TEST_CASE("a new, resized or switched area reports its changes in the same step") {
    Game game;
    auto near = named("near", place<FixedBody>(Form::circle(2), {10, 0}));
    named("far", place<FixedBody>(Form::circle(2), {30, 0}));
    auto area = make<Area>();
    auto shape = area->add(make<Shape>());
    shape->setCircle(20);
    Witness seen(area);

    game.root()->later([&] { game.root()->add(area); }); // added after the solver of step 1
    game.steps(1);
    CHECK(seen.take() == Lines{});
    game.steps(1);
    CHECK(seen.take() == Lines{"2 near came"});
    shape->setCircle(40);
    game.steps(1);
    CHECK(seen.take() == Lines{"3 far came"});
    area->setDetects(false);
    CHECK(area->bodies().size() == 2); // this list still holds the bodies of the last step
    game.steps(1);
    // Switching detection off counts as everybody leaving, and the next step reports it, not the
    // call itself.
    CHECK(seen.take() == Lines{"4 near left", "4 far left"});
    area->setDetects(true);
    game.steps(1);
    CHECK(seen.take() == Lines{"5 near came", "5 far came"});
    shapeOf(near)->setOff(true);
    game.steps(1);
    CHECK(seen.take() == Lines{"6 near left"});
    shape->setOff(true);
    game.steps(1);
    CHECK(seen.take() == Lines{"7 far left"});
}

TEST_CASE("a body that is deleted inside an area is reported as leaving, and only once") {
    Game game;
    auto first = named("first", place<FixedBody>(Form::circle(2), {10, 0}));
    auto second = named("second", place<FixedBody>(Form::circle(2), {12, 0}));
    auto third = named("third", place<FixedBody>(Form::circle(2), {14, 0}));
    auto area = place<Area>(Form::circle(20), {0, 0});
    Witness seen(area);
    // The handler for the first body removes the second, which isn't reported yet, and adds another one.
    area->bodyEntered.connect(area, [&](Body* body) {
        // Without this test the handler would also do its work for third and late: it would use
        // second after its deletion and add one more body each time.
        if (body != first) return;
        second->freeNow();
        named("late", place<FixedBody>(Form::circle(2), {0, 0}));
    });
    game.steps(1);
    // second was inside the circle too, but is gone before its turn and so gets no line. late,
    // added during the reports, waits for step 2.
    CHECK(seen.take() == Lines{"1 first came", "1 third came"});
    game.steps(1);
    CHECK(seen.take() == Lines{"2 late came"});
    // free() waits for the next step, while detach() reports at once. That is why the check right
    // after both shows only third, still under number 2.
    first->free();
    third->detach();
    CHECK(seen.take() == Lines{"2 third left"});
    game.steps(1);
    CHECK(seen.take() == Lines{"3 first left"});
    area->freeNow();
    CHECK(seen.take() == Lines{"3 late left"});
}

TEST_CASE("bodies, events and deletions are handled after each step, even with two steps in a frame") {
    Game game;
    auto drop = named("drop", place<RigidBody>(Form::circle(1), {0, 0}));
    drop->gravityScale = 0;
    // 600 pixels a second are 10 a step, so the drop stands in gate after step 1 and in next after
    // step 2.
    drop->setVelocity({600, 0});
    auto gate = place<Area>(Form::rectangle({1, 10}), {10, 0}),
         next = place<Area>(Form::rectangle({1, 10}), {20, 0});
    Witness atGate(gate), atNext(next);
    bool ended = false;
    // True only if the deletion is carried out while the count still stands at 2, before another
    // step begins.
    drop->deleted.connect(gate, [&] { ended = Program::current->steps == 2; });
    next->bodyEntered.connect(drop, [&] { drop->free(); });
    game.frame(3 * STEP);
    CHECK(atGate.take() == Lines{"1 drop came", "2 drop left"});
    CHECK(atNext.take() == Lines{"2 drop came", "2 drop left"});
    CHECK(ended);
}

TEST_CASE("an area can replace the gravity of the bodies inside it, or add to it") {
    Game game;
    auto drop = place<RigidBody>(Form::circle(2), {0, 0});
    auto lift = place<Area>(Form::rectangle({10, 100}), {0, 0});
    lift->gravity = {0, -80};
    lift->replacesGravity = lift->replacesLinearDamping = true;
    game.steps(1); // the body was inside when the area appeared
    game.steps(60);
    // The first step still has the gravity of 98 and adds 98 / 60, about 1.6. The 60 steps after
    // it have -80 for one second, which makes about -78.4.
    CHECK(drop->velocity().y == doctest::Approx(98.0 / 60 - 80));
    lift->replacesGravity = false;
    game.steps(60);
    CHECK(drop->velocity().y == doctest::Approx(98.0 / 60 - 80 + 98));
}

namespace {
// Keeps each change between sleeping and waking in order, so a test can tell a body that slept on
// from one that woke and slept again.
struct Sleeper : RigidBody {
    NODE(Sleeper, RigidBody)
public:
    std::vector<bool> slept;
    void onSleepChanged() override { slept.push_back(isAsleep()); }
};
REGISTER(Sleeper, c) {}
} // namespace

// The solver skips a world at rest. Whatever moves there must still reach everything that it touches.
TEST_CASE("bodies at rest are found where code moves them, and wake when something hits them") {
    Game game;
    mine({"", "", "##########"});
    auto sleeper = place<Sleeper>(Form::circle(4), {12, 30});
    auto reach = sleeper->add(make<Area>());
    reach->add(make<Shape>())->setCircle(7);
    auto hill = game.root()->add(make<Node2D>());
    auto stone = hill->add(make<FixedBody>());
    stone->add(make<Shape>())->setCircle(5);
    stone->setPosition({0, -200});
    auto guard = place<Area>(Form::circle(5), {120, 30});
    game.seconds(3);
    REQUIRE(sleeper->isAsleep());
    CHECK(guard->areas().empty());

    // Only the parent is moved. stone, at (0, -200) within it, lands on (120, 0), and the ray must
    // find it there although its own position wasn't written.
    hill->setPosition({120, 200});
    game.steps(1);
    CHECK(physics().cast({.from = {120, -50}, .to = {120, 10}}).object == stone);
    // The centres are now about 10.2 apart. That is less than 5 + 7, so guard meets reach, but
    // more than 5 + 4, so it doesn't meet the sleeper's own shape.
    sleeper->setPosition({130, 32});
    game.steps(1);
    CHECK(guard->areas() == std::vector<Area*>{reach});
    game.seconds(3);
    CHECK(sleeper->slept == std::vector<bool>{true, false, true});

    place<RigidBody>(Form::circle(4), {131, 18}); // falls onto the sleeping body
    game.seconds(0.7);
    CHECK(sleeper->slept.size() == 4);
    CHECK_FALSE(sleeper->isAsleep());
}

TEST_CASE("a body that code moves wakes only the sleeping bodies in its way") {
    Game game;
    mine({"", "", "##########"});
    auto near = place<Sleeper>(Form::circle(4), {60, 30}), far = place<Sleeper>(Form::circle(4), {160, 30});
    auto mover = place<MovedBody>(Form::circle(4), {20, -40});
    auto guard = place<Area>(Form::circle(5), {20, 31});
    game.seconds(3);
    auto go = [&](Vec2 by) { mover->setPosition(mover->position() + by), game.steps(1); };
    for (int i = 0; i < 35; ++i) go({0, 2});
    CHECK(guard->bodies() == std::vector<Body*>{mover});
    CHECK(near->isAsleep());
    // 50 pixels to the right end at x 70. Two circles of radius 4 need 8 between their centres, so
    // near is pushed from 60 to about 78, while far at 160 is out of reach.
    for (int i = 0; i < 25; ++i) go({2, 0});
    CHECK(guard->bodies().empty());
    CHECK_FALSE(near->isAsleep());
    CHECK(near->position().x > 75);
    CHECK(far->isAsleep());
}

TEST_CASE("areas in a resting world notice switched areas, and tiles that come and go") {
    Game game;
    auto grid = mine({"#"});
    auto shy = place<Area>(Form::circle(2), {0, 20});
    auto guard = place<Area>(Form::circle(30), {0, 0});
    shy->setDetectable(false);
    auto tile = grid->tile({0, 0});
    // No body here moves at any time: the changes below are all switches, and must be noticed
    // without motion.
    game.seconds(1);
    shy->setDetectable(true);
    game.steps(1);
    CHECK(guard->areas() == std::vector<Area*>{shy});
    tile->setOff(true);
    game.steps(1);
    CHECK(guard->bodies().empty());
    tile->setOff(false);
    game.steps(1);
    CHECK(guard->bodies() == std::vector<Body*>{tile});
    // The tile is still switched on and inside the circle, but no longer on a layer that guard
    // looks for.
    tile->setLayers(layerBit(2));
    game.steps(1);
    CHECK(guard->bodies().empty());
}
