// The key with which the third Tarrow, the jumper, aims and throws. It is in two places: Q and the right
// mouse button, or B and the left trigger of a pad.
#include "content/tarrow/tarrow3/Kunai.h"
#include "tests/jumper/Course.h"

TEST_CASE("no blade flies after the throw key and the mouse button have both been released") {
    Course course({"5555555555555", "5...........5", "5.....T.....5", "5555555555555"});
    auto mouse = [&](bool down) {
        course.room<Input>().push({.kind = InputEvent::Kind::MouseButton,
                                   .pressed = down,
                                   .button = MOUSE_RIGHT,
                                   .position = {900, 200}});
    };
    mouse(true);
    course.seconds(0.5);
    CHECK(course.jumper->autoShoot);
    course.hold("tarrow3_throw", 0.1);
    course.seconds(0.5);
    mouse(false);
    course.seconds(3);
    CHECK(!course.jumper->autoShoot);
    CHECK(!course.trial->child<Kunai>());
}

TEST_CASE("a throw by key flies where the player steers, and one by mouse button to the pointer") {
    Course course({"5555555555555", "5...........5", "5.....T.....5", "5555555555555"});
    auto mouse = [&](InputEvent::Kind kind, bool pressed) {
        course.room<Input>().push(
            {.kind = kind, .pressed = pressed, .button = MOUSE_RIGHT, .position = {900, 200}});
        course.steps(2);
    };
    auto aimsDown = [&] { return course.jumper->getAimDirection("aim1_snap") == Vec2::DOWN; };
    course.press("ui_down");
    mouse(InputEvent::Kind::MouseMotion, false);
    CHECK(aimsDown()); // a touch of the mouse isn't a throw
    for (bool pressed : {true, false}) mouse(InputEvent::Kind::MouseButton, pressed);
    CHECK(!aimsDown());
    course.hold("tarrow3_throw", 0.1);
    CHECK(aimsDown());
}
