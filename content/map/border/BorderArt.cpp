// Ore that shows at the corners where four cells meet: veins that join neighbours, crystals that look out of
// the wall into the open. OreEdge leaves out the quarters of cells with other contents.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"
#include <cmath>

namespace {
// Which of the four cells around a corner are rock, for each frame by column and row. Bits: 1 top left, 2 top
// right, 4 bottom right, 8 bottom left.
constexpr int LAYOUT[4][4] = {{1, 2, 3, 4}, {5, 6, 7, 8}, {9, 10, 11, 12}, {13, 14, 0, 15}};

void border(Drawing& d, int column, int row) {
    const int layout = LAYOUT[row % 4][column];
    const Ore ore = row < 4 ? Ore::Sand : row < 8 ? Ore::Water : Ore::Iron;
    auto solid = [&](int right, int down) { return layout & (down ? right ? 4 : 8 : right ? 2 : 1); };
    for (int quarter = 0; quarter < 4; ++quarter) {
        int right = quarter % 2, down = quarter / 2;
        if (!solid(right, down)) continue;
        double sx = right ? 1 : -1, sy = down ? 1 : -1;
        int seed = row / 4 * 100 + quarter * 7;
        auto put = [&](double x, double y, double size, int i) {
            orePiece(d, ore, {12 + sx * x, 12 + sy * y, 0}, size, seed + i);
        };
        // Toward rock the vein goes on; toward an open cell a row of small pieces lines the wall.
        if (solid(!right, down))
            put(1.2, 7.5, 2.2, 1);
        else
            put(2.6, 8.4, 2.3, 2), put(2.2, 4.2, 1.7, 3);
        if (solid(right, !down))
            put(7.5, 1.2, 2.2, 4);
        else
            put(8.6, 2.5, 2.3, 5), put(4.6, 2.3, 1.6, 6);
    }
}

const Recipe RECIPE([](Album& album) { album.sheet("resource_borders", 24, 24).grid(4, 12, border); });
} // namespace
