/*
 * Checks rectangles, nested transforms, convex hulls and the search for ways through a graph.
 * Small shapes with known answers come first; the last case runs the search on a large grid whose
 * shortest way can be counted.
 */
#include "engine/math/AStar.h"
#include "engine/math/Hull.h"
#include "engine/math/Transform.h"
#include <doctest/doctest.h>

TEST_CASE("a rectangle holds its left and top edges only") {
    Rect r(-2, 0, 4, 3);
    CHECK(r.contains({-2, 0}));
    CHECK_FALSE(r.contains({2, 1}));
    CHECK_FALSE(r.contains({0, 3}));
    CHECK_FALSE(r.intersects({2, 0, 5, 5}));
    CHECK(r.intersection({1, -1, 5, 2}) == Rect(1, 0, 1, 1));
    CHECK(r.merged({5, 5, 1, 1}) == Rect(-2, 0, 8, 6));
    CHECK(r.expanded({0, -4}) == Rect(-2, -4, 4, 7));
    CHECK(r.contains(Rect(0, 0, 2, 3)));
    CHECK_FALSE(r.contains(Rect(0, 0, 2, 3.5)));
    CHECK(Recti(1, 1, 2, 2).grown(-1).empty());
}

TEST_CASE("a transform can be reversed, even if it is mirrored, skewed or nested") {
    Transform body({100, 50}, 0.7, {-2, 3}, 0.3), eye({4, -6}, -PI / 2);
    Transform both = body * eye;
    CHECK(nearly(both.toOuter({1, 2}), body.toOuter(eye.toOuter({1, 2}))));
    CHECK(both.toInner(both.toOuter({1, 2})).distanceTo({1, 2}) < 1e-4);
    CHECK(nearly(eye.toOuter({1, 0}), {4, -7}));

    // The same axes can be described by more than one set of rotation and scale once mirroring is
    // involved, so the axes are compared and not the parts.
    Transform same(body.position, body.rotation(), body.scale(), body.skew());
    CHECK(nearly(same.x, body.x));
    CHECK(nearly(same.y, body.y));
    CHECK(Transform({5, 5}, 1, {0, 1}).toInner({9, 9}) == Vec2()); // a scale of 0 has no way back
    CHECK(Transform({10, 0}, PI).toOuter(Rect(0, 0, 4, 2)).contains({7, -1}));
}

TEST_CASE("the hull leaves out inner points and those on its edges") {
    std::vector<Vec2> square = {{0, 0}, {4, 0}, {4, 4}, {0, 4}};
    // The comparison is exact, so it also fixes where the hull starts, which way it runs, and that
    // the second (0, 0) is dropped.
    CHECK(convexHull({{4, 4}, {1, 2}, {0, 0}, {2, 0}, {4, 0}, {0, 4}, {0, 0}}) == square);
    CHECK(convexHull({{2, 2}, {1, 1}, {0, 0}}).size() == 2);
}

TEST_CASE("a search finds the cheapest way through a graph") {
    AStar graph;
    //  0 - 1 - 2      7 stands alone
    //   \     /
    //    3 - 4
    Vec2 places[] = {{0, 0}, {10, 0}, {20, 0}, {5, 8}, {15, 8}};
    for (Vec2 place : places) graph.add(graph.nextId(), place);
    graph.add(7, {20, 0});
    for (auto [a, b] : {std::pair{0, 1}, {1, 2}, {0, 3}, {3, 4}, {4, 2}}) graph.join(a, b);

    CHECK(graph.path(0, 2) == std::vector<Vec2>{{0, 0}, {10, 0}, {20, 0}});
    CHECK(graph.path(7, 7) == std::vector<Vec2>{{20, 0}});
    CHECK(graph.path(0, 7).empty());
    CHECK(graph.path(0, 99).empty());

    // doctest runs the case anew for each subcase, with a fresh graph. The way over 1 is 20 long
    // and the one over 3 and 4 about 28.9, so each change must add more than 8.9 to the upper way
    // or cut it. Point 8 lies where 1 was but is joined to nothing.
    SUBCASE("an edge may cost more than its length") { graph.join(1, 2, 100); }
    SUBCASE("a costly point is avoided") { graph.add(1, {10, 0}, 9), graph.join(0, 1), graph.join(1, 2); }
    SUBCASE("a blocked point is avoided") { graph.block(1); }
    SUBCASE("a removed point is avoided, even if replaced") { graph.remove(1), graph.add(8, {10, 0}); }
    CHECK(graph.pathIds(0, 2) == std::vector<AStar::Id>{0, 3, 4, 2});
}

TEST_CASE("a mine of 20,000 open tiles is searched round all its walls") {
    constexpr int WIDTH = 200, DEPTH = 100;
    AStar mine;
    for (int y = 0; y < DEPTH; ++y)
        for (int x = 0; x < WIDTH; ++x) {
            mine.add(y * WIDTH + x, Vec2(x, y) * 24);
            if (x > 0) mine.join(y * WIDTH + x, y * WIDTH + x - 1);
            // Every tenth row is a wall with one gap, at the left and right end in turn.
            int gap = y % 20 == 0 ? 0 : WIDTH - 1;
            if (y > 0 && (y % 10 != 0 || x == gap)) mine.join(y * WIDTH + x, (y - 1) * WIDTH + x);
        }
    // The way crosses the full width 9 times to reach the gaps of the 9 walls, then once more back
    // to x = 0. The 99 steps down and the starting point add DEPTH: 1791 + 100 + 199 = 2090
    // points.
    CHECK(mine.path(0, (DEPTH - 1) * WIDTH).size() == 9 * (WIDTH - 1) + DEPTH + (WIDTH - 1));
}
