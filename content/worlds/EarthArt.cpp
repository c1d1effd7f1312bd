// What lies under every land where nobody has dug.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("earth", 16, 16, [](Drawing& d) { d.fill([](int, int) { return pixel(EARTH, 1); }); });
});
} // namespace
