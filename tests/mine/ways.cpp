/*
 * Checks Pathfinding on a small set of cells laid by hand. Each cell becomes a point and is tied
 * to its four side neighbours. Paths between the middles of cells are then compared with exact
 * positions or with the two kinds of failure.
 */
#include "content/map/Pathfinding.h"
#include "game/Services.h"
#include "tests/Game.h"

TEST_CASE("ways lead through open tiles that touch by their sides") {
    Game game;
    makeServices(game);
    std::vector<std::string> lines;
    game.log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);

    Pathfinding ways;
    auto open = [&](Vec2i coord) {
        ways.addPointInCoord(coord);
        for (Vec2i side : {Vec2i::RIGHT, Vec2i::LEFT, Vec2i::DOWN, Vec2i::UP})
            ways.tryConnectCoord(coord, coord + side);
    };
    for (Vec2i coord : {Vec2i(0, -1), Vec2i(0, 0), Vec2i(0, 1), Vec2i(0, 0), Vec2i(-1, 1), Vec2i(1, 2)})
        open(coord);
    auto path = [&](Vec2i from, Vec2i to) {
        return ways.findPath(Pathfinding::positionOf(from), Pathfinding::positionOf(to));
    };

    // Cells are 24 apart and cell (0, 0) has its middle at (0, 82), so cell (-1, 1) is at (-24,
    // 106).
    CHECK(path({0, -1}, {-1, 1}) == std::vector<Vec2>{{0, 58}, {0, 82}, {0, 106}, {-24, 106}});
    CHECK(path({0, 0}, {0, 0}) == std::vector<Vec2>{{0, 82}});
    // Both points exist, so the answer is an empty path. An unknown point gives nullopt instead.
    CHECK(path({0, 0}, {1, 2}) == std::vector<Vec2>{}); // a way can't lead across a corner
    CHECK(path({5, 5}, {0, 0}) == std::nullopt);
    CHECK(ways.findPath({3, 82}, {0, 82}) == std::nullopt); // this point isn't the middle of a cell
    CHECK(lines.empty());
    // An unknown target logs one line, while the unknown starts above logged none.
    CHECK(path({0, 0}, {5, 5}) == std::nullopt);
    CHECK(lines.size() == 1);
    ways.cleanup();
    CHECK(path({0, 0}, {0, 0}) == std::nullopt);
}
