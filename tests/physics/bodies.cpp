// Rigid bodies: how they fall, bounce, rest and are frozen.
#include "tests/physics/Scenery.h"
#include <algorithm>

namespace {
RigidBody* ball(Vec2 at, double radius = 4) { return place<RigidBody>(Form::circle(radius), at); }
RigidBody* weightless(Vec2 at) {
    auto body = ball(at);
    body->gravityScale = 0;
    return body;
}
} // namespace

TEST_CASE("a body falls onto tiles, rests on their edge and sleeps until it is stirred") {
    Game game;
    mine({"", "", "#####"});
    auto drop = ball({50, 0});
    game.steps(30);
    // pixels a second, after half a second with a gravity of 98
    CHECK(drop->velocity().y == doctest::Approx(49));
    game.seconds(3);
    CHECK(drop->isAsleep());
    // The tiles of the third row have their middles at y 48 and their upper edge at 36, so a ball
    // of radius 4 rests at 32.
    CHECK(drop->position().y == doctest::Approx(32).epsilon(0.01));

    drop->impulse({0, -0.1}); // so small an impulse, which only steadies a body, must not wake it
    CHECK(drop->isAsleep());
    drop->impulse({0, -30});
    CHECK_FALSE(drop->isAsleep());
    game.steps(5);
    CHECK(drop->position().y < 31);
    drop->setMaySleep(false);
    game.seconds(3);
    CHECK_FALSE(drop->isAsleep());
}

TEST_CASE("impulses, torque and damping act in pixels, as they were set") {
    Game game;
    auto drop = make<RigidBody>();
    drop->add(make<Shape>())->setCircle(4);
    drop->gravityScale = 0;
    drop->impulse({60, 0}); // before the body is in the tree
    drop->torqueImpulse(8);
    game.root()->add(drop);
    game.steps(60);
    CHECK(drop->position().x == doctest::Approx(60));
    // Half the mass times the squared radius: 1 * 16 / 2 = 8. The torque impulse of 8 thus gives a
    // spin of 1, and one second turns the body by 1 radian.
    CHECK(drop->inertia() == doctest::Approx(8)); // the value of a disc with a mass of 1
    CHECK(drop->spin() == doctest::Approx(1));
    CHECK(drop->rotation() == doctest::Approx(1));

    drop->setMass(2);
    drop->setVelocity({});
    drop->impulse({60, 0});
    CHECK(drop->velocity() == Vec2(30, 0));

    for (double damping : {0.0, 13.0, 60.0}) {
        drop->linearDamping = damping;
        drop->setVelocity({100, 0});
        game.steps(3);
        CHECK(drop->linearDamping == damping);
        // Each step takes off damping / 60 of the speed. With 13, three steps leave 100 * (47 /
        // 60)^3, about 48, and 60 stops the body in the first step.
        CHECK(drop->velocity().x == doctest::Approx(100 * std::pow(1 - damping / 60, 3)));
    }
}

TEST_CASE("a bouncy ball bounces at 20 and at 400 pixels a second and still comes to rest") {
    for (double speed : {20.0, 400.0}) {
        Game game;
        mine({"", "", "", "###"});
        auto pinball = weightless({24, 40});
        pinball->setBounce(1);
        pinball->setReportsTouches(true);
        std::vector<Body*> met;
        double before = 0;
        pinball->touched.connect(pinball, [&](Body* body) {
            met.push_back(body);
            before = pinball->velocityBefore().y;
        });
        pinball->setVelocity(Vec2(0, speed));
        // The ball has 16 pixels to go before it touches the tile. At 20 a second this takes 48 of
        // the 60 steps, at 400 fewer than 3 of the 10.
        game.steps(speed > 100 ? 10 : 60);
        CHECK(pinball->velocity().y == doctest::Approx(-speed));
        REQUIRE(met.size() == 1);
        CHECK(met[0]->position() == Vec2(24, 72));
        CHECK(before == doctest::Approx(speed));
    }
    Game game;
    mine({"", "", "", "###"});
    auto drop = ball({24, 40});
    drop->setBounce(0.5);
    // Each bounce halves the speed, so the hops die out after about 2 seconds, and the rest of the
    // time is left for falling asleep.
    game.seconds(6);
    CHECK(drop->isAsleep());
}

TEST_CASE("the masks of two bodies decide whether they stop each other") {
    constexpr uint32_t TILES = layerBit(1), DROPS = layerBit(2);
    struct Case {
        const char* name;
        // Two rigid bodies stop each other only if the mask of each has the layer of the other.
        // Against a fixed body the mask of the rigid one decides alone.
        uint32_t upperMask, lowerMask;
        bool lowerIsFixed, stops;
    };
    for (auto& each : {Case{"two drops", DROPS, DROPS, false, true},
                       Case{"two drops, the upper one passes through", 0, DROPS, false, false},
                       Case{"two drops, the lower one passes through", DROPS, 0, false, false},
                       Case{"the mask of a fixed body doesn't count", DROPS, 0, true, true},
                       Case{"the upper mask leaves out the fixed body", TILES, DROPS, true, false}}) {
        INFO(each.name);
        Game game;
        auto upper = ball({0, 0});
        Body* lower = each.lowerIsFixed ? (Body*)place<FixedBody>(Form::circle(4), {0, 40}) : ball({0, 40});
        // So the lower ball hangs at 40 and hardly gives way when hit: something to land on, like
        // the fixed body.
        if (auto body = as<RigidBody>(lower)) body->gravityScale = 0, body->setMass(10000);
        for (Body* body : {(Body*)upper, lower}) body->setLayers(DROPS);
        upper->setMask(each.upperMask);
        lower->setMask(each.lowerMask);
        game.seconds(1.5);
        // A stopped upper ball stays at about 32, where the two radii meet. With nothing in its
        // way it falls about 110 pixels in 1.5 seconds.
        CHECK((upper->position().y < 45) == each.stops);
        if (!each.stops) continue;
        if (each.lowerIsFixed)
            upper->ignore(lower);
        else
            upper->setMasksLayer(2, false); // the bodies touch at this moment
        game.seconds(1);
        CHECK(upper->position().y > 45);
    }
}

TEST_CASE("a frozen body is found, deaf to impulses, and starts with the velocity written meanwhile") {
    for (auto kind : {RigidBody::Frozen::Still, RigidBody::Frozen::Moved}) {
        Game game;
        auto drop = ball({0, 0});
        auto area = place<Area>(Form::circle(10), {0, 0});
        game.steps(1);
        drop->setFrozenKind(kind);
        drop->setFrozen(true);
        drop->setPosition({3, 0});
        drop->impulse({50, 0});
        game.steps(10);
        CHECK(drop->position() == Vec2(3, 0));
        CHECK(drop->velocity() == Vec2());
        CHECK(area->bodies() == std::vector<Body*>{drop});
        CHECK(physics().cast({.from = {-50, 0}, .to = {50, 0}}).object == drop);

        // Can be read back at once, and takes effect when the ball is freed: 30 steps at 60 a
        // second lead from 3 to 33.
        drop->setVelocity({60, 0});
        CHECK(drop->velocity() == Vec2(60, 0));
        drop->setFrozen(false);
        game.steps(30);
        CHECK(drop->position().x == doctest::Approx(33));
    }
}

TEST_CASE("a body that code moves pushes others, and is drawn between its steps") {
    Game game;
    auto drop = weightless({12, 0});
    auto pusher = ball({0, 0});
    pusher->setFrozen(true);
    pusher->setFrozenKind(RigidBody::Frozen::Moved);
    for (int i = 0; i < 60; ++i) {
        // moved within the step
        pusher->later([=] { pusher->setPosition(pusher->position() + Vec2(0.5, 0)); });
        game.steps(1);
    }
    CHECK(pusher->position() == Vec2(30, 0));
    CHECK(drop->position().x == doctest::Approx(38).epsilon(0.02));
    // Halfway between the positions of the last two steps, 29.5 and 30.
    CHECK(pusher->shownTransform(0.5).position == Vec2(29.75, 0));
    pusher->showAtOnce();
    CHECK(pusher->shownTransform(0.5).position == Vec2(30, 0));
    // A move made outside a step isn't blended with the old position, so the whole jump shows at
    // once.
    pusher->setPosition({100, 0}); // moved between two steps
    CHECK(pusher->shownTransform(0.5).position == Vec2(100, 0));
}

TEST_CASE("a box slides over many tiles as over one floor") {
    Game game;
    mine({"", "", "##############################"});
    auto box = place<RigidBody>(Form::rectangle({4, 4}), {0, 31.9});
    box->setFriction(0);
    box->setVelocity({200, 0});
    double highest = 100;
    for (int i = 0; i < 180; ++i) {
        game.steps(1);
        // y grows downward, so the highest point is the smallest y. A box that caught on the seam
        // between two tiles would be thrown up, or fall short of 200 * 3 = 600.
        highest = std::min(highest, double(box->position().y));
    }
    CHECK(box->position().x == doctest::Approx(600).epsilon(0.01));
    CHECK(highest > 31.7);
}

TEST_CASE("a removed tile opens the way, and a body inside the rock gets out") {
    Game game;
    auto grid = mine({"", "###", "###", "###"});
    auto drop = ball({24, 0});
    game.seconds(2);
    CHECK(drop->isAsleep());
    // One tile is switched off, the other deleted, and the sleeping ball must wake. It falls down
    // the gap to the fourth row, whose upper edge is at 60, and rests at 56.
    grid->tile({1, 1})->setOff(true);
    grid->tile({1, 2})->freeNow();
    game.seconds(2);
    CHECK(drop->position().y == doctest::Approx(56).epsilon(0.01));

    // This is inside tile (2, 1), which covers x 36 to 60 and y 12 to 36.
    drop->setPosition({40, 30});
    game.seconds(2);
    CHECK(grid->tileAt(drop->position()) == nullptr);
}

namespace {
struct Pebble : RigidBody {
    NODE(Pebble, RigidBody)
public:
    int solved = 0;
    std::vector<Contact> met;
    void onSolved() override {
        ++solved;
        met = contacts();
        // Moves the body from within its own hook. The speed has to go as well, or the body would
        // slide on from 0.
        if (position().x > 100) setPosition({0, position().y}), setVelocity({});
    }
};
REGISTER(Pebble, c) {}
} // namespace

TEST_CASE("a body's hook runs after each step of the solver while it is awake, and sees its contacts") {
    Game game;
    auto grid = mine({"", "", "#######"});
    auto pebble = place<Pebble>(Form::rectangle({14, 4}), {36, 30});
    game.seconds(1);
    // The box lies across the seam at x 36, so it touches tiles 1 and 2 at once. The loop below
    // accepts them in either order.
    CHECK(pebble->touching().size() == 2);
    REQUIRE(pebble->met.size() == 2);
    for (auto& contact : pebble->met) {
        CHECK(contact.normal.y == doctest::Approx(-1));
        CHECK(contact.point.y == doctest::Approx(36).epsilon(0.01));
        CHECK((contact.other == grid->tile({1, 2}) || contact.other == grid->tile({2, 2})));
    }
    game.seconds(2);
    // The body sleeps by now, so the count must stand still during the next second.
    int solved = pebble->solved;
    game.seconds(1);
    CHECK(pebble->solved == solved);

    pebble->setFriction(0);
    pebble->setVelocity({130, 0});
    // From x 36 at 130 a second the body passes 100 after about half a second, which leaves time
    // for the hook to carry it back.
    game.seconds(0.6);
    CHECK(pebble->position().x == doctest::Approx(0).epsilon(0.001));
}

TEST_CASE("a body in a resting branch is out of the world, and comes back as it was") {
    Game game;
    auto branch = game.root()->add(make<Node2D>());
    auto drop = ball({0, 0});
    branch->add(drop);
    game.steps(10);
    Vec2 at = drop->position(), speed = drop->velocity();
    branch->setResting(true);
    game.steps(10);
    CHECK(drop->position() == at);
    CHECK_FALSE(physics().cast({.from = {-50, at.y}, .to = {50, at.y}}));
    branch->setResting(false);
    // The speed is there as soon as the branch wakes, before a step is run.
    CHECK(drop->velocity() == speed);
    game.steps(1);
    CHECK(drop->position().y > at.y);
}
