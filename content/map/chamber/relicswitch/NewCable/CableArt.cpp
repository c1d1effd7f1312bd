// The hole where a cable goes into the wall.
#include "art/Album.h"

static const Recipe RECIPE([](Album& album) {
    album.picture("hole", 10, 10, [](Drawing& d) {
        d.stamp(1, 1, ROCK,
                {
                    ".345..3.",
                    "3500054.",
                    "40000003",
                    "5000000.",
                    "30000004",
                    ".5000043",
                    "..34354.",
                    "....3...",
                });
    });
});
