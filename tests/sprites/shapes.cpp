/*
 * Draws sprites, lines, polygons and copies into a Record and checks the recorded quads and
 * triangles, without any screen. drawn() gives each drawing a fresh Record, so nothing is left
 * from an earlier one, while the items themselves keep their changes from step to step. Expected
 * areas are worked out by hand and compared with areaOf(); only the joints of lines are also
 * sampled point by point.
 */
#include "engine/render/Block.h"
#include "engine/render/Copies.h"
#include "engine/render/Line.h"
#include "engine/render/Polygon.h"
#include "engine/render/Sprite.h"
#include "tests/Game.h"
#include "tests/sprites/Record.h"

namespace {
Record drawn(const Drawn& item) {
    Record canvas;
    item.draw(canvas);
    return canvas;
}
// Adds up the triangles of all draw calls. The absolute value makes the winding irrelevant, and
// places covered twice count twice, so an overlap shows up as too much area.
double areaOf(const Record& canvas) {
    double area = 0;
    for (auto& call : canvas.calls)
        for (size_t i = 0; i + 2 < call.indices.size(); i += 3) {
            Vec2 a = call.corners[call.indices[i]].position, b = call.corners[call.indices[i + 1]].position;
            area += std::abs((b - a).cross(call.corners[call.indices[i + 2]].position - a)) / 2;
        }
    return area;
}
} // namespace

TEST_CASE("a sprite shows a frame, a scrolled part or the mirror image of its picture") {
    Game game;
    auto sprite = game.root()->add(make<Sprite>());
    sprite->setTexture(plainTexture(40, 32));
    sprite->grid = {4, 2};
    struct Case {
        const char* what;
        std::function<void()> set;
        Rect to, uv;
    };
    // The cases run in this order on one sprite, and each keeps what the earlier ones set. Cells
    // are 40 / 4 by 32 / 2 pixels, and frame 6 is column 2 of row 1, so its uv begins at 2 / 4 and
    // 1 / 2. Frame 99 is held at the last one, 7, and survives the change of picture. Mirroring
    // starts at the right edge, 1, with a negative width. The beam repeats its picture 800 / 80 =
    // 10 times, and scrolling by -40 shifts it by -40 / 80.
    const Case cases[] = {
        {"first frame", [] {}, {-5, -8, 10, 16}, {0, 0, 0.25, 0.5}},
        {"by number", [&] { sprite->setFrame(6); }, {-5, -8, 10, 16}, {0.5, 0.5, 0.25, 0.5}},
        {"by cell", [&] { sprite->setCell({1, 1}); }, {-5, -8, 10, 16}, {0.25, 0.5, 0.25, 0.5}},
        {"past the end", [&] { sprite->setFrame(99); }, {-5, -8, 10, 16}, {0.75, 0.5, 0.25, 0.5}},
        {"another picture",
         [&] { sprite->setTexture(plainTexture(80, 32)); },
         {-10, -8, 20, 16},
         {0.75, 0.5, 0.25, 0.5}},
        {"from its corner",
         [&] { sprite->centred = false, sprite->offset = {1, 2}; },
         {1, 2, 20, 16},
         {0.75, 0.5, 0.25, 0.5}},
        {"mirrored", [&] { sprite->flipX = true; }, {1, 2, 20, 16}, {1, 0.5, -0.25, 0.5}},
        {"a long beam",
         [&] { sprite->grid = {1, 1}, sprite->flipX = false, sprite->regionSize = {800, 8}; },
         {1, 2, 800, 8},
         {0, 0, 10, 0.25}},
        {"that flows", [&] { sprite->scroll = {-40, 16}; }, {1, 2, 800, 8}, {-0.5, 0.5, 10, 0.25}},
    };
    for (auto& c : cases) {
        CAPTURE(c.what);
        c.set();
        Record canvas = drawn(*sprite);
        REQUIRE(canvas.quads.size() == 1);
        CHECK(canvas.quads[0].to == c.to);
        CHECK(canvas.quads[0].uv == c.uv);
        CHECK(sprite->extent() == c.to);
    }
    sprite->setFrames(sheetOf({}));
    CHECK(sprite->grid == Vec2i(4, 4));
    sprite->setTexture({});
    CHECK(drawn(*sprite).quads.empty());
}

TEST_CASE("a line is as wide as it says, without gaps and without double layers at its joints") {
    Game game;
    auto line = game.root()->add(make<Line>());
    line->width = 10;
    CHECK(drawn(*line).calls.empty());
    // Repeated points have no direction between them. They must neither break the line nor add to
    // its 100 * 10.
    line->points = {{0, 0}, {0, 0}, {100, 0}, {100, 0}};
    CHECK(areaOf(drawn(*line)) == doctest::Approx(1000));

    for (auto joint : {Line::Joint::Sharp, Line::Joint::Bevel, Line::Joint::Round})
        for (Vec2 turn : {Vec2(100, 100), Vec2(100, -100), Vec2(170, 80), Vec2(20, 70)}) {
            CAPTURE(int(joint));
            CAPTURE(turn.y);
            line->joint = joint;
            line->points = {{0, 0}, {100, 0}, turn};
            Record canvas = drawn(*line);
            // distance from this piece of the line, if the point lies beside it
            auto besides = [](Vec2 from, Vec2 to, Vec2 point) {
                Vec2 way = to - from, seen = point - from;
                double along = seen.dot(way) / way.lengthSquared();
                // 1000 marks a point beyond the ends of a piece, where the shape depends on the
                // joint. Such points are only checked for double layers.
                return along > 0 && along < 1 ? std::abs(seen.cross(way)) / way.length() : 1000;
            };
            for (double x = -10.3; x < 190; x += 1.7)
                for (double y = -110.23; y < 110; y += 1.9) {
                    double distance =
                        std::min(besides({0, 0}, {100, 0}, {x, y}), besides({100, 0}, turn, {x, y}));
                    int layers = canvas.layersAt({x, y});
                    // Half the width is 5. The 0.05 on both sides leaves out points too close to
                    // the edge to judge.
                    bool inside = distance < 4.95, outside = distance > 5.05 && distance < 1000;
                    if (layers > 1 || (inside && !layers) || (outside && layers))
                        FAIL_CHECK("at " << x << ", " << y << ": " << layers);
                }
        }

    line->points = {{0, 0}, {100, 0}, {100, 100}, {0, 100}};
    line->closed = true;
    line->joint = Line::Joint::Sharp;
    CHECK(line->length() == 400);
    CHECK(areaOf(drawn(*line)) == doctest::Approx(110 * 110 - 90 * 90));
    // Rounding replaces the 5 by 5 square at each of the four corners, 100 in all, with a quarter
    // circle of radius 5. Together these make one full circle, PI * 25.
    line->joint = Line::Joint::Round;
    CHECK(areaOf(drawn(*line)) == doctest::Approx(110 * 110 - 90 * 90 - 100 + PI * 25).epsilon(0.01));

    line->points = {{0, 0}, {100, 0}};
    // `closed` is still set, but two points give a line with two ends. Each cap adds half the
    // width: (100 + 2 * 5) * 10 = 1100.
    line->cap = Line::Cap::Square;
    CHECK(areaOf(drawn(*line)) == doctest::Approx(1100));
    line->cap = Line::Cap::Round;
    CHECK(areaOf(drawn(*line)) == doctest::Approx(1000 + PI * 25).epsilon(0.01));
    line->points.resize(40000); // more points than fit into one draw call
    for (size_t i = 0; i < line->points.size(); ++i) line->points[i] = {double(i), double(i % 2)};
    // The line runs about 40000 units to the right and is 10 wide, so a part lost between two draw
    // calls would bring the area below this bound.
    CHECK(areaOf(drawn(*line)) > 390000);
}

TEST_CASE("colours, widths and pictures change along a line, also between its points") {
    Game game;
    auto line = game.root()->add(make<Line>());
    line->points = {{0, 0}, {100, 0}};
    line->width = 8;
    line->gradient = Gradient{{{0, Colour::CLEAR}, {0.5, Colour::WHITE}, {1, Colour::CLEAR}}};
    line->widthCurve = ValueCurve{{{0, 1, 0, -1}, {1, 0, -1, 0}}};
    line->texture = plainTexture(20, 4);
    line->fill = Line::Fill::Repeat;
    Record canvas = drawn(*line);
    for (auto& corner : canvas.calls.at(0).corners) {
        double share = corner.position.x / 100;
        // At x = 25, for example, the opacity is 1 - |1 - 0.5| = 0.5, and the edge lies 4 * 0.75 =
        // 3 from the middle.
        CHECK(corner.colour.a == doctest::Approx(1 - std::abs(1 - 2 * share)));
        CHECK(std::abs(corner.position.y) == doctest::Approx(4 * (1 - share)));
        // the picture is as high as the line, which makes it 40 pixels long
        CHECK(corner.uv.x == doctest::Approx(share * 2.5));
    }
}

TEST_CASE("polygons and copies cover their exact area in their own colours") {
    Game game;
    auto polygon = game.root()->add(make<Polygon>());
    // The fourth point is a notch: the square of 10000 loses a triangle of 100 * 80 / 2, which
    // leaves 6000.
    polygon->setPoints({{0, 0}, {100, 0}, {100, 100}, {50, 20}, {0, 100}});
    polygon->texture = plainTexture(50, 50);
    polygon->colours = {Colour::BLACK};
    Record canvas = drawn(*polygon);
    CHECK(areaOf(canvas) == doctest::Approx(6000));
    // Points turn into uv by the size of the picture, 100 / 50 = 2, so the picture repeats.
    CHECK(canvas.calls[0].corners[1].uv == Vec2(2, 0));
    CHECK(canvas.calls[0].corners[0].colour == Colour::BLACK);
    // Points without an entry in `colours` are white.
    CHECK(canvas.calls[0].corners[1].colour == Colour::WHITE);
    CHECK(polygon->extent() == Rect(0, 0, 100, 100));
    polygon->setPoints({});
    CHECK(drawn(*polygon).calls.empty());

    auto copies = game.root()->add(make<Copies>());
    copies->size = {2, 2};
    for (int i = 0; i < 20000; ++i) copies->copies.push_back({Transform(Vec2(i, 0)), {-3, double(i), 0, 0}});
    canvas = drawn(*copies);
    // The copies overlap, but areaOf() counts each in full: 20000 * 4. The last colour shows that
    // values outside 0 to 1 arrive unchanged, also in the last draw call.
    CHECK(areaOf(canvas) == doctest::Approx(80000));
    CHECK(canvas.calls.back().corners.back().colour == Colour(-3, 19999, 0, 0));
    copies->setShape({{{0, 0}, {}, {}}, {{4, 0}, {}, {}}, {{0, 4}, {}, {}}}, {0, 1, 2});
    copies->copies.resize(2);
    CHECK(areaOf(drawn(*copies)) == doctest::Approx(16));
}
