// What falls out of the rock and is carried home: one piece each, round enough to roll, lit enough to be
// found.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"

namespace {
const Recipe RECIPE([](Album& album) {
    for (auto [name, ore] :
         {std::pair{"iron/iron", Ore::Iron}, {"water/water", Ore::Water}, {"sand/sand", Ore::Sand}})
        album.sheet(name, 16, 16).animation("default", 4).draw([ore = ore](Drawing& d, double t) {
            int shape = int(t * 4 + 0.5); // code picks one, so that a heap is not made of copies
            orePiece(d, ore, {7.4, 7.4, 2}, ore == Ore::Water ? 3.3 : 4, shape + 3);
            orePiece(d, ore, {shape % 2 ? 10.6 : 4.6, 10.6, 1}, 2.1, shape + 20);
            if (ore == Ore::Sand) orePiece(d, ore, {shape % 2 ? 5.0 : 11.0, 10.2, 1}, 2.6, shape + 30);
        });
});
} // namespace
