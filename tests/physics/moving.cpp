// Bodies that code moves: until they hit something, along a surface, or walking.
#include "tests/physics/Scenery.h"

TEST_CASE("a move stops before the first hit and tells the rest of the way") {
    Game game;
    auto grid = mine({"#####", //
                      "#...#", //
                      "#####"});
    // Tiles are 24 pixels wide and centred on multiples of 24, so tile (4, 1) begins at x = 96 -
    // 12 = 84. Both forms reach 8 pixels from their centre, as a rectangle is given by half its
    // size. The centre therefore stops at 76 less the margin, and about 2 of the 30 pixels are
    // left as the rest.
    for (auto& form : {Form::circle(8), Form::rectangle({8, 8})}) {
        auto player = place<MovedBody>(form, {48, 24});
        auto stop = player->moveAndStop({30, 0});
        CHECK(stop.object == grid->tile({4, 1}));
        CHECK(stop.normal == Vec2(-1, 0));
        CHECK(player->position().x == doctest::Approx(76 - player->margin));
        CHECK(stop.travelled.x == doctest::Approx(28 - player->margin));
        CHECK((stop.travelled + stop.rest).distanceTo({30, 0}) < 0.001);
        CHECK(stop.point.distanceTo({84, 24}) < 0.001);

        // A test starts from the body's own position, or from the one given as second argument,
        // and doesn't move the body.
        CHECK(player->testMove({1, 0}).object == grid->tile({4, 1}));
        CHECK_FALSE(player->testMove({-20, 0}));
        CHECK(player->testMove({0, -30}, {48, 24}).object == grid->tile({2, 0}));
        CHECK(player->position().x == doctest::Approx(76 - player->margin));
        player->setPosition({24, 72}); // inside the rock
        for (int i = 0; i < 10; ++i) player->moveAndStop({});
        CHECK(grid->tileAt(player->position()) == nullptr);
        CHECK_FALSE(player->testMove({8, 0}));
        player->freeNow();
    }
}

TEST_CASE("a body slides along a wall of many tiles without stumbling") {
    Game game;
    std::string wall(60, '#');
    mine({wall, std::string(60, '.'), wall});
    // There are 8 pixels of air below the body. Falling 3 pixels a step it lands in the third
    // step, with 0.2 after about 40, and with 0.01 it sinks just 3 pixels in 300 steps and stays
    // in the air.
    for (auto& form : {Form::circle(8), Form::rectangle({8, 8})})
        for (double down : {0.01, 0.2, 3.0}) {
            auto player = place<MovedBody>(form, {40, 20});
            for (int i = 0; i < 300; ++i) {
                auto stop = player->moveAndStop(Vec2(3.7, down));
                if (stop && stop.normal != Vec2::UP) FAIL("stumbled at ", player->position().x);
                // The floor also cuts the sideways part short. Walking the rest of it makes each
                // step add the full 3.7 pixels, which the sum below relies on.
                if (stop) player->moveAndStop(Vec2(stop.rest.x, 0));
            }
            CHECK(player->position().x == doctest::Approx(40 + 300 * 3.7).epsilon(0.0001));
            player->freeNow();
        }
}

TEST_CASE("a walking body counts as on the floor until it jumps, and a snap keeps it on a slope") {
    Game game;
    mine({"......#", //
          "......#", //
          "#######"});
    auto hero = place<MovedBody>(Form::rectangle({4, 8}), {24, 0});
    // The limit lies just above the 8 degrees of the slope below, so that the slope counts as a
    // floor.
    hero->floorAngle = 9 * DEGREE;
    auto walk = [&](int steps, double speed) {
        int stood = 0;
        for (int i = 0; i < steps; ++i) {
            hero->setVelocity(Vec2(speed, hero->velocity().y + 400 * STEP));
            hero->moveAndSlide(STEP);
            stood += hero->isOnFloor();
        }
        return stood;
    };
    // The floor is 28 pixels below the feet. At 60 steps a second, 10 steps of this gravity cover
    // about 6 pixels, and some 22 steps reach the floor.
    CHECK(walk(10, 0) == 0);
    walk(30, 0);
    CHECK(hero->isOnFloor());
    CHECK(hero->velocity().y == 0);
    CHECK(walk(200, 0) == 200);
    // One second at this speed leads from x = 24 to 84, still clear of the wall. The next would
    // lead to 144, but the wall begins at 132 and the body is 4 pixels wide to each side, so it
    // stops at 128.
    CHECK(walk(60, 60) == 60);
    CHECK_FALSE(hero->isOnWall());
    CHECK(walk(60, 60) == 60);
    CHECK(hero->isOnWall());
    CHECK(hero->position().x == doctest::Approx(128).epsilon(0.01));
    hero->setVelocity({0, -100});
    hero->moveAndSlide(STEP);
    CHECK_FALSE(hero->isOnFloor());

    // A slope of 8 degrees: with a snap the body follows it, without one it loses contact at each step.
    auto slope = place<FixedBody>(Form::rectangle({200, 10}), {500, 500});
    slope->setRotation(8 * DEGREE);
    for (double snap : {0.0, 2.0}) {
        hero->setPosition({400, 470});
        hero->setVelocity({});
        walk(30, 0);
        hero->floorSnap = snap;
        // Each step goes 5 pixels to the right, where the slope drops by 5 * tan(8 degrees) = 0.7
        // pixels. One step of gravity adds only about 0.1, so the body needs the snap of 2 pixels
        // to stay in contact.
        int stood = walk(30, 300);
        CHECK((stood == 30) == (snap > 0));
    }
}
