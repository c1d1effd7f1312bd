// How the third Tarrow, the jumper, feels to play: by keys alone, with the values at the start of a run.
#include "tests/jumper/Course.h"

namespace {
// Makes a shaft with four cells of rock on both sides and three open rows above. A given `row`
// replaces the lowest one and must be width + 8 long: shaft(3, 4, "1111.T.1111") gives eight rows
// of 11, with T four cells below the rim.
Rows shaft(int width, int depth, const std::string& row) { // open at the top
    Rows rows(size_t(depth), "1111" + std::string(size_t(width), '.') + "1111");
    rows.insert(rows.begin(), 3, std::string(size_t(width) + 8, '.'));
    if (!row.empty()) rows.back() = row;
    rows.push_back(std::string(size_t(width) + 8, '1'));
    return rows;
}
// Climbs toward the wall, with a press of the jump key every `beat` seconds.
double climbUp(Course& course, std::string_view side, double cells, double beat) {
    course.press(side);
    double next = 0, time = course.until(
                         [&] {
                             // Runs once a step. `next` counts down to the following press, and
                             // the key is let go 0.2 seconds after each one. With a beat of 0.42
                             // it is down for 0.2 seconds and up for 0.22. A beat of 0.2 or less
                             // would never release it between presses.
                             if ((next -= STEP) <= 0) {
                                 course.press("tarrow3_jump");
                                 next = beat;
                             } else if (next < beat - 0.2)
                                 course.release("tarrow3_jump");
                             return course.height() >= cells;
                         },
                         12);
    course.release(side);
    course.release("tarrow3_jump");
    return time;
}
} // namespace

TEST_CASE("a jumper runs 97 pixels a second, and stops soon after the key is released") {
    Course course({"................................", ".T..............................",
                   "11111111111111111111111111111111"});
    course.press("ui_right");
    // The first half second is left out of the measurement, so that speeding up doesn't lower the
    // average.
    course.seconds(0.5);
    double before = course.place().x;
    course.seconds(1);
    CHECK(course.place().x - before == doctest::Approx(96.67).epsilon(0.01));
    CHECK(course.look() == "run_right");
    course.release("ui_right");
    course.seconds(0.2);
    CHECK(course.speed().x == 0);
    CHECK(course.look() == "idle");
}

TEST_CASE("a jumper gets two cells up with one jump, three with two") {
    for (int cells : {1, 2, 3}) {
        INFO(cells);
        Rows rows(6, "..............");
        rows.push_back(".T............");
        // The block grows upward from the jumper's own row: three cells fill rows 6, 5 and 4 from
        // column 5 on.
        for (int i = 0; i < cells; ++i) rows[size_t(6 - i)].replace(5, 9, "111111111");
        rows.push_back("11111111111111");
        Course course(rows);
        course.press("ui_right");
        // jumps early, to meet the wall at the top of the jump
        course.until([&] { return course.cellsAside() > 1.7; });
        course.jump();
        if (cells > 2) course.seconds(0.05), course.jump();
        course.seconds(1.2);
        // The height after landing must equal that of the block, so the jumper stands on top and
        // hasn't just touched its edge.
        CHECK(course.height() == doctest::Approx(cells).epsilon(0.02));
    }
}

TEST_CASE("a jumper gets out of a pit, up a single wall and over a hole in good time") {
    SUBCASE("out of a pit four cells deep in 2 seconds") {
        Course course(shaft(3, 4, "1111.T.1111"));
        CHECK(climbUp(course, "ui_right", 4, 0.42) < 2);
        // climbUp ends as soon as the height is reached, perhaps still in the air. Half a second
        // more toward the side shows that the jumper comes to stand on the rim.
        course.hold("ui_right", 0.5);
        CHECK(course.height() == doctest::Approx(4).epsilon(0.02));
    }
    SUBCASE("twelve cells up a single wall in 4.5 seconds") {
        Rows rows(14, "..........1111");
        rows.push_back("........T.1111");
        rows.push_back("11111111111111");
        Course course(rows);
        double time = climbUp(course, "ui_right", 12, 0.42);
        MESSAGE("up the wall: " << time);
        CHECK(time < 4.5);
    }
    SUBCASE("a hole of one cell costs 0.3 seconds at most") {
        auto cross = [](const std::string& floor) {
            Course course(
                {"...............", "...............", ".T.............", floor, "111111111111111"});
            course.press("ui_right");
            // The height is part of the condition because a jumper in the hole is one cell too
            // low. The time therefore includes getting out again, with only the direction key
            // held.
            return course.until([&] { return course.cellsAside() > 9 && course.height() > -0.1; });
        };
        double level = cross("111111111111111"), holed = cross("111111.11111111");
        MESSAGE("level: " << level << ", with a hole: " << holed);
        CHECK(holed - level < 0.3);
    }
}

TEST_CASE("a jumper that leans toward a side tunnel gets into it") {
    // The tunnel opens to the right in row 9, nine cells below the start, and the shaft goes on
    // for two more rows. A jumper that misses the opening ends up lower than -9 and fails.
    Rows rows(12, "1111.1111");
    rows[0] = "1111T1111";
    rows[9] = "1111.....";
    rows.push_back("111111111");
    SUBCASE("from a slide") {
        Course course(rows);
        course.press("ui_right");
        CHECK(course.until([&] { return course.cellsAside() > 1.5; }) < 10);
        CHECK(course.height() == doctest::Approx(-9).epsilon(0.01));
    }
    SUBCASE("from a fall at full speed, with the key pressed one cell above") {
        Course course(rows);
        // The key is pressed only after eight cells of falling, when the jumper has reached its
        // full speed of 200 and one cell is left before the opening.
        course.until([&] { return course.height() < -8; });
        CHECK(course.speed().y == 200);
        course.press("ui_right");
        CHECK(course.until([&] { return course.cellsAside() > 1; }) < 1.1);
        course.seconds(0.3);
        CHECK(course.height() == doctest::Approx(-9).epsilon(0.01));
    }
}
