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

TEST_CASE("a jumper aims where its player steers until the mouse moves") {
    Course course({"5555555555555", "5...........5", "5.....T.....5", "5555555555555"});
    course.press("ui_down");
    course.seconds(0.2);
    CHECK(course.jumper->getAimDirection("aim1_snap") == Vec2::DOWN);
    course.room<Input>().push({.kind = InputEvent::Kind::MouseMotion, .position = {900, 200}});
    course.steps(2);
    CHECK(course.jumper->getAimDirection("aim1_snap") != Vec2::DOWN);
}
