// The goblins' ways along the surfaces of the rock, and the holes that open these ways.
#include "tests/goblins/Colony.h"

namespace {
// Checks the net of surfaces that goblins move on, first alone and then through holes in a running
// Colony. Sketch draws a mine from rows, builds the SurfacePathfinding from its map and gives the
// cost between two places. The other tests punch holes and watch which of them close, how far
// their vines reach and when they vanish.
constexpr int NOWHERE = SurfacePathfinding::NOWHERE;

struct Sketch : Game { // a mine without a level; light comes in at 'T'
    SurfacePathfinding surfaces;
    explicit Sketch(Rows rows, int down, const std::vector<Vec2i>& vines = {}) {
        makeServices(*this);
        // With gravity upside down, the same mine is drawn mirrored, so the costs must come out
        // the same.
        if (down < 0) std::ranges::reverse(rows);
        auto trial = dig(rows);
        surfaces.rebuildFromMap(*trial->map, vines, down);
    }
    // Both places must exist before a way is searched. The limit of 1e9 is far beyond any way in
    // these small mines.
    double cost(int from, int to) const {
        REQUIRE(from != NOWHERE);
        REQUIRE(to != NOWHERE);
        return surfaces.waysFrom(from, 1e9).cost(to);
    }
};
} // namespace

TEST_CASE("each step on a goblin's way has its cost, also with gravity upside down") {
    const Rows MINE{"11111111111", "1....T....1", "1.........1", "11.11.11111", "11.11.11111",
                    // the lower rows hold a closed cave
                    "11.11111111", "11111111111", "1...1111111", "11111111111"};
    for (int down : {1, -1}) {
        CAPTURE(down);
        int last = int(MINE.size()) - 1;
        // Turns a column and row of the drawing into a cell. With nine rows, (8, 2) is cell (3,
        // 2), or (3, 6) in the mirrored mine.
        auto cell = [&](int x, int row) { return Vec2i(x - 5, down > 0 ? row : last - row); };
        Sketch mine(MINE, down, {cell(7, 1), cell(7, 2)});
        auto& all = mine.surfaces;
        int floor = all.at(cell(8, 2), FLOOR_TOP), edge = all.at(cell(4, 2), FLOOR_TOP);
        CHECK(mine.cost(floor, all.at(cell(9, 2), FLOOR_TOP)) == doctest::Approx(24));
        // The way around a corner, from the floor onto the wall.
        CHECK(mine.cost(edge, all.at(cell(5, 3), WALL_LEFT)) == doctest::Approx(16.97).epsilon(0.001));
        // The jump over the gap.
        CHECK(mine.cost(all.at(cell(1, 2), FLOOR_TOP), all.at(cell(3, 2), FLOOR_TOP)) <= 120.01);
        // A tenth of the 24 that a step on the floor costs, so a vine is the cheaper way.
        CHECK(mine.cost(all.at(cell(7, 2), VINE_CENTER), all.at(cell(7, 1), VINE_CENTER)) ==
              doctest::Approx(2.4));
        int bottom = all.at(cell(2, 5), FLOOR_TOP);
        auto ways = all.waysFrom(floor, 1e9);
        CHECK(ways.reach(bottom));                       // the way goes down the shaft
        CHECK(all.at(cell(2, 7), FLOOR_TOP) == NOWHERE); // the cave is still dark
        auto path = all.path(ways, bottom);
        CHECK(path.front().cell == cell(8, 2));
        CHECK(path.back().cell == cell(2, 5));
        CHECK(!all.waysFrom(floor, 40).reach(bottom)); // only ways up to a length of 40 are searched
    }
}

TEST_CASE("a finished goblin hole closes unfinished ones beside it, and its vine fills the room below") {
    Colony colony({"1111111111111", "11.........11", "11....T....11", "11.........11", "11..11111..11",
                   "11..11111..11", "1111111111111"});
    auto& goblins = colony.on(0);
    auto put = [&](Vec2i cell, int punches) {
        Vec2 place = Level->map->getTilePos(cell);
        Tarrows->getTarrow("player1")->setPosition(place);
        goblins.spawnHole("player1", place);
        GoblinBurrow* hole = nullptr;
        // The loop doesn't stop at the first match. While an old hole is closing in this cell, the
        // later one in the group is meant.
        for (Node* node : tree().group("goblin_holes"))
            if (as<GoblinBurrow>(node)->cell() == cell) hole = as<GoblinBurrow>(node);
        REQUIRE(hole);
        while (punches-- > 0) hole->receivePunch();
        return hole;
    };
    // The order matters: the two unfinished holes must exist before the third one is finished
    // beside the first.
    auto beside = put({1, 1}, 3), away = put({2, 2}, 3), done = put({0, 1}, 6);
    CHECK(beside->isClosing());
    CHECK(!away->isClosing());
    CHECK(done->digAnimationPending);
    CHECK(put({1, 1}, 0) != beside); // a new hole can take this cell at once
    colony.seconds(8);
    colony.on(0);
    CHECK(done->isDugOut());
    // The hole is in row 1 and the rock begins in row 4, so rows 2 and 3 are open. At column -4
    // below, the rock begins in row 6, which makes four.
    CHECK(done->openCellsBelow() == 2);
    CHECK(done->child<GoblinVine>("Vine")->currentHeight == 58);
    CHECK(put({-4, 1}, 6)->openCellsBelow() == 4);
}

TEST_CASE("a goblin hole closes after five unused minutes, in mid-air at once, and in use never") {
    Rows hall(24, "1.....................1");
    hall.front() = hall.back() = std::string(23, '1');
    hall[12][11] = 'T';
    Colony colony(hall);
    colony.on(0);
    colony.seconds(1);
    // This hole has 16 open cells below it, the next one just a single cell above the floor.
    Weak<GoblinBurrow> floating = colony.dugHole({0, 6});
    Weak<GoblinBurrow> unused = colony.dugHole({-9, 21});
    colony.seconds(8);
    colony.on(0);
    CHECK(!floating);
    REQUIRE(unused);
    // With the 8 seconds before, this stays below 300. The 30 seconds in each subcase then pass
    // that limit.
    colony.seconds(280);
    colony.on(0);
    REQUIRE(unused);
    Goblin* user = colony.on(0).all()[0];
    SUBCASE("unused") {
        colony.seconds(30);
        CHECK(!unused);
    }
    SUBCASE("in use") {
        // Set again every half second, so that the hole stays in use even if the goblin itself
        // lets go of it.
        for (int i = 0; i < 60; ++i) user->hole = unused, colony.seconds(0.5), colony.on(0);
        CHECK(unused);
    }
}
