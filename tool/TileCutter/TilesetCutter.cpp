/*
 * Cuts a sheet into square tiles and lays them out anew in three ways, then writes the results and
 * shows them at double size. `cut` works on images alone, without files or controls. It copies the
 * tiles into `spaced` and `separated` in one pass, and builds `extruded` on a finished copy of
 * `spaced`, since both share the same grid of cells.
 */
#include "tool/TileCutter/TilesetCutter.h"
#include "engine/ui/Label.h"
#include "game/mine/TileCodes.h"
#include "tool/shared/TrueColours.h"

REGISTER(TilesetCutter, c) {}

namespace {
constexpr int CELL = TILE_SIZE + 2 * TilesetCutter::border;
const std::string FOLDER = "content/map/border/";
} // namespace

TilesetCutter::Sheets TilesetCutter::cut(const Image& sheet) {
    // Whole tiles only: a remainder at the right or bottom edge is left out.
    const int columns = sheet.width() / TILE_SIZE, rows = sheet.height() / TILE_SIZE;
    auto eachTile = [&](auto call) {
        for (int y = 0; y < rows; ++y)
            for (int x = 0; x < columns; ++x) call(Vec2i(x, y));
    };
    // Lines stand between tiles but not after the last, hence the -1: three tiles of 16 pixels
    // would need 3 * 17 - 1 = 50. For a sheet smaller than one tile that gives -1, which max turns
    // into 0.
    Sheets all{.spaced = Image(columns * CELL, rows * CELL, sheet.format()),
               .separated = Image(std::max(columns * (TILE_SIZE + 1) - 1, 0),
                                  std::max(rows * (TILE_SIZE + 1) - 1, 0), sheet.format())};
    eachTile([&](Vec2i tile) {
        Recti from(tile * TILE_SIZE, {TILE_SIZE, TILE_SIZE});
        // With tiles of 16 pixels a cell would be 32 wide, so tile 1 starts at 32 + 8 = 40 here
        // and at 17 in `separated`.
        all.spaced.copyFrom(sheet, from, tile * CELL + Vec2i(border, border), true);
        all.separated.copyFrom(sheet, from, tile * (TILE_SIZE + 1), true);
    });
    all.extruded = all.spaced;
    eachTile([&](Vec2i tile) {
        Vec2i from = tile * TILE_SIZE, to = tile * CELL + Vec2i(border, border);
        // Each round repeats the four edges one pixel further out, until the border is full. The
        // corners of the border are not touched and stay as in `spaced`.
        for (int i = 1; i <= border; ++i) {
            auto copy = [&](Vec2i part, Vec2i size, Vec2i place) {
                all.extruded.copyFrom(sheet, {from + part, size}, to + place, true);
            };
            copy({0, 0}, {TILE_SIZE, 1}, {0, -i});
            copy({0, TILE_SIZE - 1}, {TILE_SIZE, 1}, {0, TILE_SIZE + i - 1});
            copy({0, 0}, {1, TILE_SIZE}, {-i, 0});
            copy({TILE_SIZE - 1, 0}, {1, TILE_SIZE}, {TILE_SIZE + i - 1, 0});
        }
    });
    for (int x = 1; x < columns; ++x)
        all.separated.fill({(TILE_SIZE + 1) * x - 1, 0, 1, all.separated.height()}, Colour::BLACK);
    for (int y = 1; y < rows; ++y)
        all.separated.fill({0, (TILE_SIZE + 1) * y - 1, all.separated.width(), 1}, Colour::BLACK);
    return all;
}

void TilesetCutter::onReady() {
    Super::onReady();
    const Files& files = Program::current->settings.files;
    FileError error;
    auto sheet = readPicture(files.made, "art/" + FOLDER + "resource_borders.png", &error);
    if (!sheet) return refuse("did not find tile sheet: " + std::to_string(error.value()));
    Sheets all = cut(*sheet);
    std::string fault;
    // Pointers, because the elements of an initializer list are const and an image could not be
    // moved out of them.
    for (auto [name, image] :
         {std::pair("spaced", &all.spaced), {"extruded", &all.extruded}, {"separated", &all.separated}}) {
        std::string path = FOLDER + "reference_sheet_" + name + ".png";
        if (auto error = files.game.writeBytes(path, image->toPng()))
            fault = path + " can't be written: " + error.message();
        // Moves the image away, so this must follow `toPng`. It also runs after a failed write, so
        // all three sheets are shown.
        descendant("Sheets")->add(inTrueColours(std::move(*image), 2));
    }
    fault.empty() ? finish("done") : refuse(fault);
}
