// For the film that shows how a mine was dug, with one pixel for each cell: the land above the mine, and the
// colours of the cells.
#include "art/Album.h"
#include <cmath>

namespace {
constexpr int WIDTH = 321, HEIGHT = 8, MIDDLE = WIDTH / 2;

void land(Drawing& d) {
    for (int x = 0; x < WIDTH; ++x) {
        double from = std::abs(x - MIDDLE),
               hill = from < 6 ? 0 : noise(x / 9.0, 2, 81) * 6 * std::min(1.0, from / 24);
        for (int y = 0; y < HEIGHT; ++y) {
            double above = HEIGHT - 1 - y;
            if (above <= 0)
                d.dot(x, y, EARTH, 5);
            else if (above < hill)
                d.dot(x, y, ROCK, above + 1 >= hill ? 5 : 3);
            else
                d.dot(x, y, SKY, 1 + y / 3);
        }
    }
    // The Kolv: its dome on its base.
    d.stamp(MIDDLE - 4, 1, DOME, {"...555...", "..56665..", ".5667665.", ".5666665."});
    d.stamp(MIDDLE - 4, 5, PLATE, {"556666655", ".5444445."});
}

const Recipe RECIPE([](Album& album) {
    album.picture("summary_overworld", WIDTH, HEIGHT, land);
    album.picture("summary_palette", 11, 1, [](Drawing& d) {
        const std::pair<Material, int> COLOURS[] = {{PANEL, 0}, {TEXT, 6},   {ROCK, 3}, {ROCK, 1},
                                                    {RELIC, 6}, {ENERGY, 5}, {IRON, 5}, {SAND, 5},
                                                    {WATER, 5}, {MOSS, 3},   {PANEL, 1}};
        for (int x = 0; auto& [material, tone] : COLOURS) d.dot(x++, 0, material, tone);
    });
});
} // namespace
