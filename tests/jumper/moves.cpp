// The jumps and slides of the third Tarrow, the jumper, step by step. Speeds are in pixels a second.
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Seat.h"
#include "engine/physics/Shape.h"
#include "tests/jumper/Course.h"

namespace {
// Measures single jumps, falls, slides and kicks in small maps drawn as text, and checks which
// thing the jumper has in focus. Most cases build a new Course for each set of values, so no speed
// or used jump carries over. They set properties or the stick, run a fixed number of steps and
// read the speed. The limits are tight, so a change in the number of steps can change the expected
// values.
const Rows PIT{"1111111111111111111111", "1....................1", "1....................1",
               "1....................1", "1....................1", "1....................1",
               "1..........T.........1", "1111111111111111111111"};
const Rows WALL{"..........11", "..........11", "..........11", "..........11",
                "..........11", "..........11", "..........11", "..........11",
                "..........11", "........T.11", "111111111111"};

// Presses the jump key and returns the upward speed of the next step.
double leap(Course& course) {
    // The speed is read after a single step, before gravity takes much of it. The steps after the
    // release leave the key up for a while, so that the next call is a new press.
    course.press("tarrow3_jump");
    course.steps(1);
    double speed = -course.speed().y;
    course.release("tarrow3_jump");
    course.steps(8);
    return speed;
}
} // namespace

TEST_CASE("each further jump of a jumper is stronger, up to the number of jumps that it has") {
    struct Case {
        int jumps;
        double amplification;
        std::vector<double> speeds;
    };
    // Without amplification the first jump has 145 and the second 155. With 0.05 the second has
    // 170.5, which is 155 * 1.1.
    for (auto& [jumps, amplification, speeds] :
         {Case{1, 0, {145}}, {2, 0, {145, 155}}, {4, 0.05, {145, 170.5, 201.25, 210}}}) {
        INFO(jumps);
        Course course(PIT);
        course.set("tarrow3.maxjumps", jumps);
        course.set("tarrow3.jumpamplification", amplification);
        // All these jumps belong to one flight, as the jumper doesn't land between them.
        for (double speed : speeds) CHECK(leap(course) == doctest::Approx(speed).epsilon(0.001));
        double before = course.speed().y;
        CHECK(leap(course) < speeds.back() - 20); // no jump is left
        // The jumper falls faster than before the press, so gravity went on undisturbed.
        CHECK(course.speed().y > before);
        course.seconds(2);
        // the press in the air must not cause a jump on the floor
        CHECK(course.height() == doctest::Approx(0).epsilon(0.02));
    }
}

TEST_CASE("a jumper jumps higher the longer the key is held, up to a fifth of a second") {
    double last = 0;
    for (double held : {0.017, 0.1, 0.2}) {
        Course course(PIT);
        double top = 0;
        course.press("tarrow3_jump");
        for (double time = 0; time < 1; time += STEP) {
            // Checked before each step, so the key is down for about the time in held. Further
            // releases of a key that is up change nothing.
            if (time >= held) course.release("tarrow3_jump");
            course.steps(1);
            top = std::max(top, course.height() * CELL);
        }
        // Each longer press must gain at least 3 pixels over the one before.
        CHECK(top > last + 3);
        last = top;
    }
    CHECK(last == doctest::Approx(40).epsilon(0.04));
}

TEST_CASE("a jumper that walks off an edge can still jump as if from the ground for a moment") {
    Rows ledge{"..............", "..............", ".T............", "11111.........", "11111.........",
               "11111.........", "11111.........", "11111.........", "11111111111111"};
    // A tenth of a second after the edge the jump still has the 145 of a first jump. After 0.3
    // seconds it has 155, the speed of a second one, so the moment ends somewhere between.
    for (auto [late, speed] : {std::pair(0.1, 145), {0.3, 155}}) {
        Course course(ledge);
        course.press("ui_right");
        // The time counts from the step in which the jumper loses the ground, not from the key
        // press.
        course.until([&] { return course.jumper->motion.gait == Tarrow3::Gait::Air; });
        course.seconds(late);
        CHECK(leap(course) == doctest::Approx(speed).epsilon(0.001));
    }
}

TEST_CASE("a jumper in the air steers as far as the stick is pushed, and air control shapes its fall") {
    for (double stick : {0.5, 1.0}) {
        Course course(PIT);
        course.jumper->moveDirectionInput = {stick, 0};
        course.press("tarrow3_jump");
        course.steps(24);
        // Half a push gives half the speed, about 41.1.
        CHECK(course.speed().x == doctest::Approx(stick * 82.17).epsilon(0.01));
    }
    // The start is in the top row with four open cells on either side, so the jumper falls freely
    // and touches no wall.
    Rows shaft(30, "1.........1");
    shaft[0] = "1....T....1";
    shaft.push_back("11111111111");
    auto fall = [&](double control, double way) {
        Course course(shaft);
        course.set("tarrow3.aircontrol", control);
        course.jumper->moveDirectionInput = {0, way};
        course.seconds(0.5);
        double before = course.place().y;
        course.steps(6);
        // Six steps are a tenth of a second, so ten times the way is the speed in pixels a second.
        return (course.place().y - before) * 10;
    };
    double free = fall(0, 1);
    CHECK(free == doctest::Approx(209.7).epsilon(0.01));
    // With no air control the stick has no effect on the fall.
    CHECK(fall(0, -1) == doctest::Approx(free));
    // Full control adds 60 percent when the stick points down: 209.7 becomes about 272.6 at 0.5
    // and 335.5 at 1.
    CHECK(fall(0.5, 1) == doctest::Approx(free * 1.3).epsilon(0.01));
    CHECK(fall(1, 1) == doctest::Approx(free * 1.6).epsilon(0.01));
    CHECK(fall(1, -1) < 0.5 * free);
}

TEST_CASE("a jumper clings to a wall that it steers to, and slides down") {
    // Sliding starts from 35. Steering down adds 60 * control, so 0.5 gives 65 and 1 gives 95.
    // Steering up takes away that share of the 35, so 0.5 leaves 17.5 and 1 stops the jumper.
    for (auto [control, way, speed] : {std::tuple(0.0, 0.0, 35.0),
                                       {0.0, 1.0, 35.0},
                                       {0.5, 1.0, 65.0},
                                       {1.0, 1.0, 95.0},
                                       {0.5, -1.0, 17.5},
                                       {1.0, -1.0, 0.0}}) {
        INFO(control << ' ' << way);
        Course course(WALL);
        course.set("tarrow3.slidecontrol", control);
        course.trial->map->getTilePos({0, 0});
        // The start is in column 8 and the rock begins at column 10, so 1.4 cells aside is right
        // next to the wall. Being 8.5 cells up leaves enough wall to slide along.
        course.jumper->setPosition(course.trial->firstPlace() + Vec2(1.4 * CELL, -8.5 * CELL));
        course.jumper->moveDirectionInput = {0.5, way * 0.5};
        course.seconds(0.6);
        CHECK(course.jumper->wallSlideDirection() == 1);
        CHECK(course.speed().y == doctest::Approx(speed).epsilon(0.001));
        // A jumper that holds still on the wall makes no sliding sound, and its animation stands.
        CHECK(course.plays("WallSliding") == (speed > 0));
        CHECK(course.look() == "slide_right");
        CHECK(course.jumper->tarrowSprite->isPlaying() == (speed > 0));
        course.jumper->moveDirectionInput = {};
        course.steps(2);
        CHECK(course.jumper->wallSlideDirection() == 0);
        CHECK(!course.plays("WallSliding"));
    }
}

TEST_CASE("a jumper with no jump left can still kick off any wall, but can't steer back at once") {
    Course course(WALL);
    // With no jumps at all, the speed after the press can only come from the kick.
    course.set("tarrow3.maxjumps", 0);
    course.jumper->setPosition(course.trial->firstPlace() + Vec2(1.4 * CELL, -7 * CELL));
    course.press("ui_right");
    course.seconds(0.4);
    REQUIRE(course.jumper->wallSlideDirection() == 1);
    course.press("tarrow3_jump");
    course.steps(1);
    // Together the two speeds are a kick of 150 at 55 degrees: 150 * cos 55 = 86.04 away from the
    // wall and 150 * sin 55 = 122.87 upward.
    CHECK(course.speed().x == doctest::Approx(-86.04).epsilon(0.001));
    CHECK(course.speed().y == doctest::Approx(-122.87).epsilon(0.001));
    course.steps(6);
    // The key towards the wall is still down, yet the speed aside hasn't changed after six more
    // steps.
    CHECK(course.speed().x == doctest::Approx(-86.04).epsilon(0.001));
    course.release("tarrow3_jump");
    course.seconds(0.5);
    CHECK(course.jumper->wallSlideDirection() == 1); // the jumper is back at the wall
    course.release("ui_right");
}

TEST_CASE("a jumper that can carry has the nearest thing within 30 pixels in focus") {
    Course course(PIT);
    auto put = [&](const char* type, double aside) {
        auto drop = Level->drops->networkSpawn({.type = type, .position = course.place() + Vec2(aside, 0)});
        // Frozen, so that it stays at the distance where it was put.
        drop->setFrozen(true);
        return drop;
    };
    auto focus = [&] {
        // The focus follows the places of things only as the game steps, so it is read a few steps
        // later.
        course.steps(3);
        return course.jumper->focussedCarryable.get();
    };
    course.set("tarrow3.carrylimit", 0);
    // One is within the 30 pixels and one is outside.
    Carryable *ore = put("iron", 20), *far = put("water", 34);
    // The iron is near enough, but a jumper that can carry nothing gets no focus.
    CHECK(!focus());
    CHECK(!course.jumper->pickupHit());
    course.set("tarrow3.carrylimit", 2);
    CHECK(focus() == ore);
    CHECK(!course.jumper->hasMeaningfulFocus()); // ore in reach must not keep the throw key from throwing
    Carryable* find = put("gadget", -10);
    // The find is 10 pixels away and the iron 20, so the focus changes although the iron was there
    // first.
    CHECK(focus() == find);
    CHECK(course.jumper->hasMeaningfulFocus());
    // something out of reach keeps the focus until another thing comes nearer
    find->setPosition(course.place() - Vec2(33, 0));
    // Now the things are 33, 34 and 35 pixels away, so none is in reach.
    ore->setPosition(course.place() + Vec2(35, 0));
    CHECK(focus() == find);
    far->setPosition(course.place() + Vec2(25, 0));
    CHECK(focus() == far);
    // With a type set, only things of that type count: the find gets the focus at 28 pixels
    // although the water is nearer, at 25.
    course.jumper->pickupType = "gadget";
    find->setPosition(course.place() - Vec2(28, 0));
    CHECK(focus() == find);
}
