// The tools for pictures: they convert index colours, and cut sheets apart. Nothing else in the pictures may
// change.
#include "engine/io/Json.h"
#include "engine/render/Pixels.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"
#include "tests/tools/Bench.h"
#include "tool/IndexPaletteRecolor/IndexPaletteRecolor.h"
#include "tool/SwapPaletteGenerator/Swap.h"
#include "tool/TileCutter/TilesetCutter.h"
#include <filesystem>

namespace {
constexpr int MONSTERS = 9;

// Counts the pixels that `counts` selects and that differ between the pictures. The selection
// looks at the pixel of `a` alone, and the loops follow the size of `a`, so `b` must be at least
// as large.
int differences(const Image& a, const Image& b, const auto& counts) {
    int count = 0;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x) count += counts(a.pixel(x, y)) && a.pixel(x, y) != b.pixel(x, y);
    return count;
}
Image oneRow(std::initializer_list<Colour> colours) {
    Image image(int(colours.size()), 1);
    int x = 0;
    for (auto& colour : colours) image.setPixel(x++, 0, colour);
    return image;
}
// A project with a folder that may be written to.
Files withFolder(const std::string& folder) {
    // The empty .keep file is there so that the folder exists before a tool writes into it.
    Files files = projectWith("pictures", {{folder + "/.keep", ""}});
    files.game = Folder(files.game.root());
    return files;
}
struct Recolour : Bench<IndexPaletteRecolor> {
    Recolour() : Bench("tool/IndexPaletteRecolor/IndexPaletteRecolor", withFolder("drafts")) {
        // The tool's choose() is given a full path, while files.game works with paths relative to
        // its root. Tests therefore use `folder` for the tool and "drafts/..." for the project.
        folder = settings.files.game.fullPath("drafts");
    }
    void convert(const char* button) {
        tool->descendant<Button>(button)->press();
        steps(10);
    }
    std::string folder;
};
} // namespace

TEST_CASE("a palette row can be converted to colours and back, and no other row changes") {
    Recolour game;
    Image walker = pixelsOf(*Texture::load("content/monster/walker/walker"));
    auto isOfRow = [](const Colour& pixel) {
        // Channels run from 0 to 1, so the blue one is scaled to a byte and rounded by adding 0.5.
        // Row 9 is the byte 180. Pixels with no opacity are left out, whatever their blue says.
        return pixel.a > 0 && int(pixel.b * 255 + 0.5) == MONSTERS * 20;
    };
    game.tool->chooseRow(MONSTERS);
    Image coloured = game.tool->convertToImage(walker), back = game.tool->convertToPalette(coloured);
    // This makes sure that the picture really uses the row. Without it the two checks below would
    // also pass if nothing had been converted.
    CHECK(differences(walker, coloured, isOfRow) > 100);
    CHECK(differences(walker, coloured, [&](const Colour& pixel) { return !isOfRow(pixel); }) == 0);
    CHECK(differences(walker, back, [](const Colour&) { return true; }) == 0);
}

TEST_CASE("a colour is replaced by the nearest known one within a distance, and keeps its opacity") {
    Recolour game;
    const Colour index(0.5, 0.5, 0.5), black(0, 0, 0);
    // Keys are the colours as seen, values are the index colours that replace them.
    game.tool->colorMap = {{black, index}, {Colour(1, 0, 0), Colour(0.2, 0.2, 0.2)}};
    // Pixel by pixel: 0.37 from black is near enough, 0.41 is too far, half opacity is kept, and a
    // fully transparent pixel stays untouched. The last is about 0.22 from red but about 0.81 from
    // black, so red's entry wins.
    Image image = oneRow({{0.37, 0, 0}, {0, 0.41, 0}, {0, 0, 0, 0.5}, {0.1, 0, 0, 0}, {0.8, 0, 0.1}});
    Image result = game.tool->convertToPalette(image);
    CHECK(result.pixel(0, 0).toHex() == index.toHex());
    CHECK(result.pixel(1, 0) == image.pixel(1, 0));
    CHECK(result.pixel(2, 0).toHex() == index.withAlpha(0.5).toHex());
    CHECK(result.pixel(3, 0) == image.pixel(3, 0));
    CHECK(result.pixel(4, 0).toHex() == Colour(0.2, 0.2, 0.2).toHex());
}

TEST_CASE("converted pictures replace their file or stand beside it, and other files are left alone") {
    Recolour game;
    const Folder& project = game.settings.files.game;
    // Blue 180 belongs to row 9, so this single pixel is sure to be affected by the conversion.
    Bytes png = oneRow({Colour::fromBytes(0, 6, MONSTERS * 20)}).toPng();
    project.writeBytes("drafts/a.png", png);
    project.writeText("drafts/b.png", "no picture");
    // The items of the list stand one ahead of the rows, so row 9 is item 10.
    game.tool->descendant<ItemList>("Rows")->item(MONSTERS + 1)->press();
    game.tool->choose(game.folder, {"a.png"});
    game.steps(5);
    CHECK(game.tool->descendant("Pictures")->children().size() == 2);
    game.convert("ToImageButton");
    // Without overwriting, the source has to stay the same byte for byte, and the result goes to a
    // second file with _recolor in its name.
    CHECK(project.readBytes("drafts/a.png") == png);
    CHECK(project.exists("drafts/a_recolor.png"));
    CHECK(game.tool->descendant<Label>("Success")->isVisible());

    // Turning on overwriting turns off the other naming choice, as the next check shows.
    game.tool->descendant<Toggle>("OverwriteCheckBox")->press();
    CHECK_FALSE(game.tool->descendant<Toggle>("RecolorNameCheckBox")->isOn());
    game.tool->choose(game.folder, {"a.png", "b.png"});
    game.convert("ToImageButton");
    // a.png still held its first bytes, so converting it again gives what a_recolor.png already
    // contains. That file serves as the expected result.
    CHECK(project.readBytes("drafts/a.png") == project.readBytes("drafts/a_recolor.png"));
    CHECK(project.readText("drafts/b.png") == "no picture");
    CHECK(game.tool->descendant<Label>("Deed")->text() == "b.png is no picture");
    game.seconds(2.1);
    CHECK_FALSE(game.tool->descendant<Label>("Success")->isVisible());
}

TEST_CASE("the file dialog finds one picture or all pictures of a folder") {
    Recolour game;
    for (auto name : {"drafts/a.png", "drafts/b.png"})
        game.settings.files.game.writeBytes(name, oneRow({Colour::WHITE}).toPng());
    game.tool->chooseRow(MONSTERS);
    // Presses a button that opens the dialog, then picks "drafts/" and "a.png" by their text. The
    // entries are looked up anew for each of the two, as the dialog may have changed or closed
    // after the press before.
    auto open = [&](const char* button) {
        game.tool->descendant<Button>(button)->press();
        game.steps(3);
        for (std::string entry : {"drafts/", "a.png"}) {
            auto entries = game.tool->descendant("Entries");
            if (!entries) break; // the dialog has closed
            for (size_t i = 0; i < entries->children().size(); ++i)
                if (auto each = as<Button>(entries->children()[i].get()); each->text() == entry) {
                    // The loop is left right after the press, because pressing may change the very
                    // list that it walks through.
                    each->press();
                    break;
                }
            game.steps(3);
        }
    };
    open("FilesButton");
    // The tool keeps bare file names in `files` and the full folder apart from them in
    // `folderPath`.
    CHECK(game.tool->files == std::vector<std::string>{"a.png"});
    CHECK(game.tool->folderPath == game.folder);
    open("FolderButton");
    CHECK(game.tool->files == std::vector<std::string>{"a.png", "b.png"});
    game.tool->descendant<Button>("ClearButton")->press();
    CHECK_FALSE(game.tool->descendant<Control>("Conversions")->isVisible());
}

TEST_CASE("a palette strip changes its colour halfway between the greys of its base") {
    auto greys = [](std::initializer_list<int> values) {
        std::vector<Colour> colours;
        for (int value : values) colours.push_back(Colour::fromBytes(value, value, value));
        return colours;
    };
    auto base = greys({0, 102, 204}); // half way between these greys, at 0.2 and 0.6, the colour changes
    std::vector<Colour> colours{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 0}};
    Image all = Swap::createPalette(base, colours);
    CHECK(all.size() == Vec2i(80, 4));
    // The middle of 0 and 102 is 51, which is 0.2 of 255 and so pixel 16 of 80. The middle of 102
    // and 204 is 153, or 0.6, and so pixel 48. Each pair tests the first or last pixel of a
    // stripe. The fourth colour has no grey in the base and doesn't appear.
    for (auto [x, colour] : {std::pair(0, 0), {15, 0}, {16, 1}, {47, 1}, {48, 2}, {79, 2}})
        CHECK_MESSAGE(all.pixel(x, 3) == colours[size_t(colour)], x);
    // Three greys now meet two colours. The stripe from pixel 48 on has none left and becomes
    // black.
    colours.resize(2);
    CHECK(Swap::createPalette(base, colours).pixel(48, 0) == Colour::BLACK);
}

TEST_CASE("each palette gets its strip, and a table names all colours") {
    Bench<Swap> game("tool/SwapPaletteGenerator/Swap", withFolder("palette/out_palettes"));
    const Folder& project = game.settings.files.game;
    CHECK(game.tool->descendant<Label>("Deed")->text() == "finished generating palettes");
    Dict table = fromJson(project.readText("palette/out_palettes/data.json").value_or("")).dict();
    CHECK(table.size() == 2);
    CHECK(table.get("dusk.png").list().size() == 8);
    // Colours are written as text, with channels from 0 to 1. These three match the bytes 26, 20
    // and 38 divided by 255.
    CHECK(table.get("dusk.png").list()[0] == Value("(0.102, 0.0784, 0.149, 1)"));
    CHECK(Image::fromPng(project.readBytes("palette/out_palettes/dusk.png").value())->size() == Vec2i(80, 4));
}

TEST_CASE("a sheet of tiles is cut into three: with gaps, with extended edges and with lines between") {
    Image sheet(50, 48); // the last two pixels are too narrow for a tile
    sheet.fill({0, 0, 24, 24}, {1, 0, 0});
    sheet.fill({24, 24, 24, 24}, {0, 1, 0});
    auto [spaced, extruded, separated] = TilesetCutter::cut(sheet);
    // Each of the 2 by 2 tiles gets 8 pixels of room on every side: 8 + 24 + 8 = 40, and twice
    // that is 80. The first tile therefore covers pixels 8 to 31, the second 48 to 71.
    CHECK(spaced.size() == Vec2i(80, 80));
    // Two tiles of 24 and a line of 1 pixel between them make 49. The line is at 24 and the second
    // tile starts at 25. No line runs along the outside.
    CHECK(separated.size() == Vec2i(49, 49));
    const Colour red(1, 0, 0), green(0, 1, 0);
    CHECK(spaced.pixel(8, 8) == red);
    CHECK(spaced.pixel(7, 8).a == 0);
    CHECK(extruded.pixel(0, 8) == red);
    CHECK(extruded.pixel(7, 7).a == 0); // corners stay empty
    // The first tile ends at 31, and its edge is drawn on through its 8 pixels of room up to 39.
    // In the same way the second tile reaches 79.
    CHECK(extruded.pixel(39, 31) == red);
    CHECK(extruded.pixel(79, 50) == green);
    CHECK(separated.pixel(24, 3) == Colour::BLACK);
    CHECK(separated.pixel(3, 24) == Colour::BLACK);
    CHECK(separated.pixel(25, 25) == green);

    Bench<TilesetCutter> game("tool/TileCutter/TilesetCutter", withFolder("content/map/border"));
    CHECK(game.tool->descendant<Label>("Deed")->text() == "done");
    auto png = game.settings.files.game.readBytes("content/map/border/reference_sheet_separated.png");
    // The same sum as above: 4 columns give 4 * 24 + 3 = 99, and 12 rows give 12 * 24 + 11 = 299.
    CHECK(Image::fromPng(png.value())->size() == Vec2i(99, 299));
}
