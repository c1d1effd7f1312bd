// How the third Tarrow, the jumper, rides on a side driller, and which key uses things in the hall and in a
// run.
#include "engine/physics/Shape.h"
#include "tests/jumper/Ride.h"

REGISTER(Handle, c) {}

// Shape, reach and place are all set before the handle joins the tree, so it enters complete and
// where it belongs. The tree's root holds it from then on.
Handle* Handle::put(Vec2 at) {
    auto handle = make<Handle>();
    auto reach = make<Usable>();
    auto shape = make<Shape>();
    shape->setCircle(10);
    reach->setLayers(layerBit(3));
    reach->add(shape);
    handle->add(reach);
    handle->setPosition(at);
    return tree().root()->add(handle);
}

TEST_CASE("a jumper rides on a side driller for as long as its player holds on") {
    Ride course;
    Handle* handle = course.handle;
    double before = course.place().y;
    // A quarter of a second moves the ride 20 pixels, or 80 a second, up for -1 and down for 1.
    // The tolerance is relative and comes to about two pixels here.
    for (auto [key, way] : {std::pair("ui_up", -1), {"ui_down", 1}}) {
        course.press(key);
        before = course.place().y;
        course.seconds(0.25);
        CHECK(course.place().y - before == doctest::Approx(way * 20).epsilon(0.1));
        course.release(key);
        course.steps(1);
    }
    // Three seconds at 80 pixels a second would cover 240 pixels, but the way from 60 down to 200
    // is only 140. The second hold therefore runs into the lower end and must stop there.
    course.hold("ui_up", 3);
    CHECK(course.place().y >= 60);
    course.hold("ui_down", 3);
    CHECK(course.place().y == doctest::Approx(200));

    // doctest runs the test from its top for each subcase, so each of them starts with a fresh
    // ride at the lower end.
    SUBCASE("another jumper can't take the driller") {
        auto other = as<Tarrow3>(course.trial->join("player2", 1, course.place()));
        course.steps(3);
        other->useHold();
        CHECK(!other->drillClimbActive);
        CHECK(handle->rider == course.jumper);
    }
    SUBCASE("a jump ends the ride") {
        course.press("tarrow3_jump");
        course.steps(1);
        CHECK(!course.jumper->drillClimbActive);
        CHECK(course.speed() == Vec2(0, -145));
        CHECK(!handle->rider);
        course.steps(5);
        // Leaping off the driller counts as the first jump, just like one from the ground.
        CHECK(course.jumper->jumpCount == 1);
        course.release("tarrow3_jump");
    }
    SUBCASE("a released key lets the jumper fall and the driller rest at a cell") {
        course.release("tarrow3_pickup");
        course.steps(2);
        CHECK(!course.jumper->drillClimbActive);
        // The position is turned into a cell and back into that cell's place, so the check holds
        // only if the driller has come to rest level with a cell.
        CHECK(handle->position().y == Level->map->getTilePos(Level->map->getTileCoord(handle->position())).y);
        course.jump(0.05);
        CHECK(course.speed().y > 0);
    }
    SUBCASE("a driller that refuses ends the ride") {
        handle->agrees = false;
        course.steps(2);
        CHECK(!course.jumper->drillClimbActive);
        handle->agrees = true;
    }
}

TEST_CASE("a jumper's jump key uses things in the hall, but in a run only the pick-up key does") {
    for (int device : {0, 1}) {
        Course course({"1111111", "1.....1", "1.....1", "1..T..1", "1111111"}, device);
        auto handle = Handle::put(course.place());
        handle->atOnce = false;
        course.steps(3);
        auto tap = [&](std::string_view action) {
            course.press(action, device);
            course.steps(3);
            course.release(action, device);
            course.steps(1);
        };
        tap("ui_select"); // Space, or button A of a pad
        CHECK(handle->used == 0);
        CHECK(course.jumper->jumpCount == 1);
        // The second lets the jumper land, which sets jumpCount back to 0. The check after the
        // pick-up key can then show that this key caused no jump.
        course.seconds(1);
        tap("tarrow3_pickup");
        CHECK(handle->used == 1);
        CHECK(course.jumper->jumpCount == 0);
        // From here the same key that jumped a moment ago uses the handle, so the count goes from
        // 1 to 2.
        course.keys->runningInLoadout = true;
        tap("ui_select");
        CHECK(handle->used == 2);
    }
}

TEST_CASE("the jumper that stands in for an unused device is invisible and silent") {
    Course course({"11111111111111", "1............1", "1............1", "1............1", "1............1",
                   "1...T........1", "11111111111111"});
    course.jumper->asMovementDummy();
    for (Vec2 way : {Vec2(1, 0), Vec2(0.7, -0.7), Vec2(-0.5, 0)}) {
        course.jumper->moveDirectionInput = way;
        course.steps(2);
        Vec2 before = course.place();
        course.steps(15);
        CHECK(course.place().distanceTo(before) == doctest::Approx(30).epsilon(0.01));
    }
    course.jumper->moveDirectionInput = {};
    course.steps(1);
    Vec2 before = course.place();
    course.steps(10);
    // It hangs in the air without input: the place must be exactly the same after ten steps, so
    // nothing pulls it down.
    CHECK(course.place() == before);
    CHECK(!course.jumper->child<Node2D>("Visuals")->isVisible());
    CHECK(course.jumper->child<Sound>("Stepladdersound")->baseVolume <= -100);
}
