// A picture of all index colours, in the layout of the palette.
#include "art/Album.h"
#include "art/palettes/Palettes.h"

static const Recipe RECIPE([](Album& album) {
    album.picture("index_palette", Palette::COLUMNS * Palette::CELL, Palette::ROWS * Palette::CELL,
                  [](Drawing& d) {
                      d.fill([](int x, int y) {
                          return Pixel{uint8_t(x / Palette::CELL), uint8_t(y / Palette::CELL), 255};
                      });
                  });
});
