/*
 * Tests pictures and what is built from them as data: encoding and copying images, loading
 * textures, sheets and materials by name, and cutting polygons into triangles. The tests that need
 * files get a small project folder from folderWithPictures(), start a Program on it and load from
 * there. That folder is emptied and written anew at each call, so what one test adds doesn't reach
 * the next.
 */
#include "engine/math/Triangles.h"
#include "engine/render/Drawn.h"
#include "engine/render/Pixels.h"
#include "engine/render/Sheet.h"
#include "engine/scene/Scene.h"
#include "tests/Game.h"
#include "tests/io/temporary.h"
#include <filesystem>

namespace {
// A project folder with one picture, as the painter makes them, one material and one scene.
Files folderWithPictures() {
    // Static, so that the folder outlives this call and the returned paths stay good until the
    // program ends.
    static TemporaryFolder place;
    auto folder = place.path + "/pictures";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/art");
    Folder out(folder);
    Image sheet(12, 8);
    // In frames of 4 by 4 with three columns, this is the middle one of the second row, frame 4.
    // The tests look for its colour, bytes 40, 0, 60, at pixel 5, 5.
    sheet.fill({4, 4, 4, 4}, Colour::fromBytes(8 * 5, 0, 20 * 3));
    out.writeBytes("art/imp.png", sheet.toPng());
    // The same picture without a table beside it, for loading a sheet that has no animations
    // listed.
    out.writeBytes("art/still.png", sheet.toPng());
    out.writeText("art/imp.json", R"({ "frame": [4, 4], "columns": 3,
        "animations": { "walk": { "first": 0, "count": 4, "fps": 12, "loop": true },
                        "die": { "first": 4, "count": 1, "fps": 5, "loop": false } } })");
    out.writeText("glow.yaml", "shader: palette\nblend: add\nstrength: 1\nshade: '#ff0000'\npalette: imp\n");
    // Gives strength 2 where glow.yaml has 1, so a test can tell which of the two wins.
    out.writeText("Imp.yaml", "class: Drawn\nmaterial: glow\nfilter: linear\nstrength: 2\n");
    return {.game = Folder(folder, true), .made = Folder(folder, true)};
}
} // namespace

TEST_CASE("pictures read back as they were written") {
    Image image(3, 2);
    // Written as bytes, 0.5 becomes 128 and 0.25 becomes 64, while 2 and -1 are cut off to 255 and
    // 0.
    image.setPixel(1, 1, {0.5, 2, -1, 0.25});
    image.setPixel(3, 0, Colour::WHITE); // a pixel outside the picture changes nothing
    auto back = Image::fromPng(image.toPng());
    REQUIRE(back);
    CHECK(back->pixel(1, 1) == Colour::fromBytes(128, 255, 0, 64));
    CHECK(back->pixel(0, 0) == Colour::CLEAR);
    CHECK(Image::fromPng(Image(2, 2, Image::Format::Rgb).toPng())->format() == Image::Format::Rgb);

    Bytes broken = image.toPng();
    broken.resize(broken.size() / 2);
    CHECK_FALSE(Image::fromPng(broken));
    CHECK_FALSE(Image::fromPng({}));

    // This format keeps numbers outside 0 to 1 as they are.
    Image data(2, 2, Image::Format::Real);
    data.setPixel(0, 1, {300, -2, 0.1, 7});
    CHECK(data.pixel(0, 1) == Colour(300, -2, 0.1, 7));

    Image target(4, 4);
    target.fill(Colour::BLACK);
    // The third column would land at x 4, outside the target, and is dropped. The clear pixel at
    // 0, 0 leaves the black below it alone, while the one at 1, 1 is copied with its alpha of 0.25
    // and isn't mixed with the black.
    target.copyFrom(image, {0, 0, 3, 2}, {2, 2}, true);
    CHECK(target.pixel(2, 2) == Colour::BLACK);
    CHECK(target.pixel(3, 3) == image.pixel(1, 1));
    CHECK(target.part({3, 3, 1, 1}).pixel(0, 0) == image.pixel(1, 1));
}

TEST_CASE("a picture's size is known before its pixels are read, and a damaged picture is transparent") {
    Files files = folderWithPictures();
    Folder folder(files.game.root());
    Bytes png = folder.readBytes("art/imp.png").value();
    // The size stands at the start of a PNG and survives the cut. The closing chunk takes 12
    // bytes, so losing 20 also damages what comes before it.
    png.resize(png.size() - 20);
    folder.writeBytes("art/torn.png", png);
    Program program({.files = files});
    program.log.listen([](Log::Level, std::string_view) {}, true);

    auto imp = Texture::load("imp"), torn = Texture::load("torn");
    CHECK(imp->size() == Vec2i(12, 8));
    CHECK(imp->image().empty());
    CHECK(torn->size() == Vec2i(12, 8));
    CHECK(pixelsOf(*torn).size() == Vec2i(12, 8));
    CHECK(pixelsOf(*torn).pixel(5, 5) == Colour::CLEAR);

    Image dot(1, 1);
    dot.fill(Colour::WHITE);
    // The pixels of imp haven't been asked for yet. Changing one of them must not lose the rest,
    // which the check at 5, 5 shows.
    imp->update(dot, {0, 0});
    CHECK(pixelsOf(*imp).pixel(0, 0) == Colour::WHITE);
    CHECK(pixelsOf(*imp).pixel(5, 5) == Colour::fromBytes(40, 0, 60));
}

TEST_CASE("a scene uses a material from a file, and can change its values for itself alone") {
    Program program({.files = folderWithPictures()});
    auto sheet = Sheet::load("imp");
    CHECK(sheet == Sheet::load("imp"));
    REQUIRE(sheet->animations.size() == 2);
    CHECK(sheet->animations[0].name == "walk");
    CHECK(sheet->animation("die")->first == 4);
    CHECK_FALSE(sheet->animation("die")->loop);
    // With three columns, frame 4 is in column 4 % 3 = 1 and row 4 / 3 = 1, so it starts at 4, 4.
    CHECK(sheet->frameRect(4) == Rect(4, 4, 4, 4));
    CHECK(pixelsOf(*sheet->texture).pixel(5, 5) == Colour::fromBytes(40, 0, 60));
    CHECK(Sheet::load("still")->animation("default")->count == 1); // a picture without a table

    auto imp = makeScene<Drawn>("Imp"), other = makeScene<Drawn>("Imp");
    CHECK(imp->filter == Filter::Linear);
    CHECK(imp->material()->blend == Material::Blend::Add);
    CHECK(imp->material()->get<double>("strength") == 2);
    // The file names the palette only as text; it has to lead to the same texture that the sheet
    // uses.
    CHECK(imp->material()->get<Shared<Texture>>("palette") == sheet->texture);
    // Sets a single channel, so red keeps the 1 from the file.
    CHECK(setField(*imp, "shade:g", 0.5));
    CHECK(getField(*imp, "shade").colour() == Colour(1, 0.5, 0));
    // the change above affects only the first object's own copy of the material
    CHECK(getField(*other, "shade").colour() == Colour(1, 0, 0));
    CHECK_FALSE(setField(*imp, "nothing", 1));
}

TEST_CASE("a missing picture says so and has no pixels") {
    Game game;
    // Loading still returns a texture that can be asked for its size, which is zero, and logs
    // exactly one error.
    CHECK(Texture::load("art/no/such/picture")->size() == Vec2i());
    CHECK(game.takeErrors().size() == 1);
}

TEST_CASE("any polygon is cut into triangles that cover just its area") {
    std::vector<std::vector<Vec2>> shapes = {
        {{0, 0}, {4, 0}, {4, 4}, {0, 4}},
        {{0, 4}, {4, 4}, {4, 0}, {0, 0}}, // the same square in the other direction
        {{0, 0}, {6, 0}, {6, 6}, {4, 6}, {4, 2}, {2, 2}, {2, 6}, {0, 6}}, // an arch
        {{0, 0}, {2, 0}, {4, 0}, {4, 4}, {2, 1}, {0, 4}},                 // a corner that lies on an edge
        // a star
        {{5, 0}, {6.5, 3.5}, {10, 4}, {7, 6}, {8, 10}, {5, 7.5}, {2, 10}, {3, 6}, {0, 4}, {3.5, 3.5}},
    };
    for (auto& shape : shapes) {
        double area = 0, covered = 0;
        // The sum of cross products gives an area with a sign: 16 for the first square and -16 for
        // the same one the other way round. The remainder joins the last corner to the first.
        for (size_t i = 0; i < shape.size(); ++i) area += shape[i].cross(shape[(i + 1) % shape.size()]) / 2;
        auto triangles = triangulate(shape);
        // A polygon with n corners gives n - 2 triangles of three indices each, so the arch with 8
        // corners needs 18. A corner in the middle of a straight edge counts too.
        CHECK(triangles.size() == 3 * (shape.size() - 2));
        for (size_t i = 0; i < triangles.size(); i += 3) {
            Vec2 a = shape[triangles[i]], b = shape[triangles[i + 1]], c = shape[triangles[i + 2]];
            // Each triangle counts as positive, so one that is turned round can't cancel out
            // another that covers too much.
            covered += std::abs((b - a).cross(c - a) / 2);
        }
        CHECK(covered == doctest::Approx(std::abs(area)));
    }
}
