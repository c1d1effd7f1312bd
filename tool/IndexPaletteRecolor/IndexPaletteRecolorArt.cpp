// A picture of all index colours, in the layout of the palette.
#include "art/Album.h"
#include "art/palettes/Palettes.h"

static const Recipe RECIPE([](Album& album) {
    album.picture("index_palette", Palette::COLUMNS * Palette::CELL_PIXELS,
                  Palette::ROWS * Palette::CELL_PIXELS, [](Drawing& d) {
                      d.fill([](int x, int y) {
                          return Pixel{uint8_t(x / Palette::CELL_PIXELS), uint8_t(y / Palette::CELL_PIXELS),
                                       255};
                      });
                  });
});
