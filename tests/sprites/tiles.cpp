/*
 * Checks the store of tiles by itself, then the node that draws it. The store keeps cells per
 * layer in the order of their setting; the node turns those near the view into quads, and has to
 * notice every change made to its layers between two drawings.
 */
#include "engine/render/TilePicture.h"
#include "tests/Game.h"
#include "tests/sprites/Record.h"

TEST_CASE("a tile layer keeps its cells in the order in which they were set") {
    TileLayers layers;
    std::vector<Vec2i> written{{3, 1}, {-20, 40}, {0, 0}, {-1, -1}};
    for (Vec2i cell : written) layers.set(1, cell, {2, cell});
    layers.set(0, {7, 7}, {0});
    CHECK(layers.cells(1) == written);
    // Covers all layers, including the last cell on each side: x from -20 to 7 makes 28, y from -1
    // to 40 makes 42.
    CHECK(layers.usedRect() == Recti(-20, -1, 28, 42));

    layers.set(1, {3, 1}, {5}); // another tile in a cell keeps the cell's place in the order
    layers.erase(1, {-20, 40});
    layers.set(1, {0, 0}, {}); // a tile without a source erases the cell
    // An erased cell loses its place, so it comes back at the end.
    layers.set(1, {-20, 40}, {5});
    layers.erase(1, {99, 99});
    CHECK(layers.cells(1) == std::vector<Vec2i>{{3, 1}, {-1, -1}, {-20, 40}});
    CHECK(layers.cells(1, {5}) == std::vector<Vec2i>{{3, 1}, {-20, 40}});
    CHECK(layers.at(1, {-1, -1}) == TileLayers::Tile{2, {-1, -1}});
    CHECK(layers.at(1, {0, 0}).source == -1);
    CHECK(layers.at(9, {0, 0}).source == -1);
    CHECK(layers.count(1) == 3);

    layers.clear(1);
    CHECK(layers.usedRect() == Recti(7, 7, 1, 1));
    layers.clear();
    CHECK(layers.usedRect() == Recti());
}

TEST_CASE("a tile grid draws only the blocks in sight, and shows a changed cell at once") {
    Game game;
    auto grid = game.root()->add(make<TilePicture>());
    TileSet set;
    set.cell = 10;
    set.sources[1] = sheetOf({});
    grid->tiles = set;
    for (int x = -20; x < 20; ++x)
        for (int y = 0; y < 20; ++y) grid->layers.set(0, {x, y}, {1, {x & 3, y & 3}});
    grid->layers.set(2, {0, 0}, {7});         // this tile has no picture, only data
    grid->layers.set(2, {1, 0}, {1, {4, 0}}); // this tile lies outside the picture

    auto tiles = [&](Rect view) {
        Record canvas;
        canvas.view = view;
        grid->draw(canvas);
        return canvas.quads;
    };
    const Rect ALL(-1000, -1000, 2000, 2000);
    CHECK(tiles(ALL).size() == 40 * 20);
    // Even a view of one unit draws its whole block of 16 by 16 cells.
    CHECK(tiles({50, 50, 1, 1}).size() == 16 * 16);
    CHECK(grid->extent() == Rect(-200, 0, 400, 200));
    CHECK(grid->cellAt(grid->centreOf({-3, 4})) == Vec2i(-3, 4));

    grid->layers.erase(0, {0, 0});
    CHECK(tiles(ALL).size() == 40 * 20 - 1);
    grid->layers = TileLayers(); // all cells are replaced
    grid->layers.set(0, {2, 1}, {1, {3, 2}});
    auto quads = tiles(ALL);
    REQUIRE(quads.size() == 1);
    // The picture is 8 high in a cell of 10, so it starts at 10 + 1.
    CHECK(quads[0].to == Rect(20, 11, 10, 8)); // the picture is centred in its cell
    CHECK(quads[0].uv == Rect(0.75, 0.5, 0.25, 0.25));
}
