// Carts in the players' colours, and the flag that they race for.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    // For each player's colour: a column of pixels for the trail, and to the right of it a small cart.
    album.sheet("runner", 12, 7).grid(4, 1, [](Drawing& d, int column, int) {
        for (int y = 0; y < 7; ++y) d.dot(0, y, PLAYER[column], 4 - y / 2);
        d.stamp(2, 0, PLAYER[column], {"..0000..", ".045540.", "04555540", "04444440", "00000000"});
        d.stamp(2, 0, STEEL, {"", "", "", "", "", ".05..05.", "..0...0."});
    });
    album.picture("flag", 9, 20, [](Drawing& d) {
        for (int y = 0; y < 20; ++y) d.dot(0, y, BONE, 6);
        for (int y = 0; y < 8; ++y)
            for (int x = 1; x < 8; ++x)
                d.dot(x, y, x / 2 % 2 == y / 2 % 2 ? BONE : RUBBER, x / 2 % 2 == y / 2 % 2 ? 7 : 1);
    });
});
} // namespace
