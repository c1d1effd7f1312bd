/*
 * Draws small scenes without a screen and compares the result with expected pixels, reference
 * pictures or numbers of draw calls. A test builds a Drawing, hangs Blocks below its root, a view
 * or a layer, and then draws a frame with picture() or frame(0). Pixels show the state at that
 * frame, so a change to the scene needs another frame before it is checked. Errors logged in
 * between are collected by the Drawing and fail the test when it is destroyed.
 */
#include "engine/render/Pixels.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "tests/render/Pictures.h"
#include <atomic>
#include <dlfcn.h>
#include <pthread.h>
#include <thread>

namespace {
// Draws a coloured rectangle or a picture with its middle at its place, as sprites do.
struct Block : Drawn {
    NODE(Block, Drawn)
public:
    Vec2 size{40, 40};
    Colour colour;
    Shared<Texture> texture;
    void draw(Canvas& canvas) const override {
        // The rectangle starts half its size before the place, so a block of 40 by 40 at 50, 50
        // covers 30 to 70 both ways. The expected pixels in the tests are worked out from this.
        canvas.quad(texture, {size / -2, size}, {0, 0, 1, 1}, colour);
    }
    // Must stay the same rectangle that draw() fills, as the two are written out separately.
    std::optional<Rect> extent() const override { return Rect(size / -2, size); }
};
REGISTER(Block, c) { c.field("size", &Block::size).field("colour", &Block::colour); }

// The place counts from the parent and means the middle of the block. The parent is handed the new
// block, and callers keep only a plain pointer to it, which is good as long as the tree holds the
// block.
Block* block(Node* parent, Vec2 at, Colour colour, Vec2 size = {40, 40}) {
    auto made = make<Block>();
    made->setPosition(at);
    made->colour = colour;
    made->size = size;
    return parent->add(made);
}
// Compares colours; a graphics card may round a byte up or down.
bool close(const Colour& a, const Colour& b) {
    // Scaled to bytes, a limit of 1.5 accepts a difference of one step and refuses two. Alpha
    // counts like the other channels.
    Colour d = (a - b) * 255;
    return std::max({std::abs(d.r), std::abs(d.g), std::abs(d.b), std::abs(d.a)}) < 1.5;
}
const Colour RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1}, DARK{0.2, 0.1, 0.3};
} // namespace

TEST_CASE("tints brighten beyond white and are cut off only on the picture") {
    Drawing game;
    auto whole = block(game.root(), {50, 50}, DARK);
    // 0.2, 0.1 and 0.3 times 3 give 0.6, 0.3 and 0.9, which are the bytes 153, 77 and 230.
    whole->setTint({3, 3, 3});
    CHECK(close(game.picture().pixel(50, 50), Colour::fromBytes(153, 77, 230)));
    // The self tint applies to this block but not to its child. Red becomes 0.6 * 0.5 = 0.3, and
    // its alpha of 0.5 over black leaves 0.15, or byte 38.
    whole->setSelfTint({0.5, 0.5, 0.5, 0.5});
    auto child = block(whole, {60, 0}, DARK);
    // Multiplied with the parent's tint of 3, green is 0.1 * 3 * 1 = 0.3, or byte 77. Cutting the
    // parent's tint off at 1 would give 26 instead. Red falls below 0 and blue rises far above 1,
    // and both are cut off only in the picture.
    child->setTint({-1, 1, 100});
    Image image = game.picture();
    CHECK(close(image.pixel(50, 50), Colour::fromBytes(38, 19, 57)));
    CHECK(close(image.pixel(110, 50), Colour::fromBytes(0, 77, 255)));
}

TEST_CASE("items are drawn in the order of the tree and of their numbers, whatever batches they share") {
    Drawing game;
    // Gives a chequered picture of two by two pixels, with b at the top left and bottom right.
    auto pattern = [](Colour a, Colour b) {
        Image image(2, 2);
        image.fill(a);
        image.setPixel(0, 0, b), image.setPixel(1, 1, b);
        return Texture::of(std::move(image));
    };
    // The first entry is empty, so blocks without a picture take turns with blocks that have one.
    Shared<Texture> pictures[] = {{}, pattern(RED, BLUE), pattern(GREEN, DARK)};
    // Overlapping blocks with alternating pictures: a wrong batch would show.
    for (int i = 0; i < 60; ++i) {
        // Twelve columns and five rows, 25 and 16 apart. Blocks of 34 by 20 therefore overlap
        // their neighbours in both directions, and a wrong order becomes visible.
        auto one = block(game.root(), {20.0 + i % 12 * 25, 20.0 + i / 12 * 16},
                         Colour::fromHsv(i / 60.0, 0.6, 1), {34, 20});
        // As 7 leaves 1 when divided by 3, this runs 0, 1, 2, 0 and so on, and two blocks in a row
        // never have the same picture.
        one->texture = pictures[i * 7 % 3];
        one->setRotation(i % 5 * 0.1);
    }
    auto parent = block(game.root(), {60, 140}, RED);
    block(parent, {15, -10}, GREEN)->setDrawsBehindParent(true);
    block(parent, {-15, -10}, BLUE);
    // The raised block has number 2 and its first child ends up at 1, like the blue block added
    // after it. These two overlap, so their place in the tree has to decide between them.
    auto raised = block(game.root(), {160, 140}, RED);
    raised->setDrawOrder(2);
    auto onTop = block(raised, {15, 5}, GREEN);
    onTop->setDrawOrder(-1); // added to its parent's order, this makes 1
    block(game.root(), {185, 140}, BLUE)->setDrawOrder(1);
    auto fixed = block(raised, {-20, 10}, DARK * 2);
    // Without this the block would get 2 from its parent; now its own number stands alone.
    fixed->setDrawOrderRelative(false);
    block(game.root(), {270, 140}, RED, {30, 30})->setDrawOrder(-1);
    // Added after the red block but with a lower number, so the green one has to lie underneath
    // where they overlap.
    block(game.root(), {280, 150}, GREEN, {30, 30})->setDrawOrder(-2);
    CHECK(looksLike(game.picture(), "order"));
}

TEST_CASE("sprites, a line, particles and text in four scripts look like the reference picture") {
    Drawing game({480, 270});
    game.root()->add(makeScene("tests/render/Things"));
    // Equal steps, together with the fixed seed that Drawing sets, bring the particles to the same
    // places in each run.
    for (int i = 0; i < 30; ++i) game.frame(STEP);
    // with another random seed the particles fly elsewhere
    if (!otherDice()) CHECK(looksLike(game.picture(), "things"));
}

TEST_CASE("two views show the same world, each with its own camera, layers and size") {
    Drawing game;
    View* views[2];
    for (int i = 0; i < 2; ++i) {
        views[i] = game.root()->add(make<View>());
        // The first view gets 1 | 2 = 3 and the second 1 | 4 = 5. An item with bits 2 shares a bit
        // only with the first view, and one with bits 4 only with the second.
        views[i]->viewBits = 1 | 2u << i;
        auto shown = block(game.root(), {80.0 + 160 * i, 90}, Colour::WHITE, {156, 176});
        shown->texture = views[i]->texture();
        auto camera = views[i]->add(make<Camera>());
        camera->setPosition({100, 100});
        // The first camera has zoom 1 and the second zoom 2, so the same blocks appear twice as
        // large in the second view.
        camera->setZoom(Vec2::ONE * (i + 1));
    }
    auto [first, second] = views;
    first->setSize({156, 176});
    second->setSize({78, 88}, {156, 176}); // a quarter of the pixels for the same area
    second->showWorldOf(first);
    first->background = DARK, second->background = DARK * 0.5;

    block(first, {100, 100}, RED);
    block(first, {100, 140}, GREEN)->setViewBits(2); // only visible for the first player
    auto both = block(first, {60, 100}, BLUE);
    both->setViewBits(4);                           // only visible for the second player
    block(both, {0, -30}, GREEN, {20, 20});         // visible in all views, but its parent isn't
    block(second, {140, 100}, {1, 1, 0}, {20, 20}); // part of the second view, but visible in both
    auto layer = second->add(make<Layer>());
    layer->setScale({2, 2});
    block(layer, {20, 10}, Colour::WHITE, {30, 10});
    auto under = first->add(make<Layer>());
    under->number = -1;
    block(under, {78, 88}, {0.5, 0.5, 0.5}, {100, 100});
    // One view inside the other, drawn in the same frame.
    auto monitor = first->add(make<View>());
    monitor->setSize({40, 40});
    monitor->transparent = true;
    block(monitor, {20, 20}, {1, 1, 1, 0.5}, {20, 40});
    // The monitor is a picture inside the first view, which is itself a picture in the main view.
    // As picture() draws a single frame, the innermost view has to be finished first, or an outer
    // one would show old or empty contents.
    block(first, {100, 60}, Colour::WHITE)->texture = monitor->texture();
    CHECK(looksLike(game.picture(), "views"));
    // Half transparent white must stay white with alpha 128. Mixing it with the clear background
    // would have darkened the colour.
    CHECK(close(monitor->image().pixel(20, 20), Colour::fromBytes(255, 255, 255, 128)));
}

TEST_CASE("one palette recolours every picture of a material; white stays") {
    Drawing game;
    // Only one cell is filled, so a lookup that lands in another cell finds none of the expected
    // colour.
    auto paletteOf = [](Colour cell) {
        Image image(320, 120);
        image.fill({50, 20, 10, 10}, cell); // the cell in column 5 and row 2
        return Texture::of(std::move(image));
    };
    // The left pixel has red 43 and blue 31. 43 / 8 is about 5.4 and goes to column 5, while 31 /
    // 20 is 1.55 and goes up to row 2, the cell that paletteOf fills.
    Image index(2, 1);
    // a colour between two cells means the nearest
    index.setPixel(0, 0, Colour::fromBytes(5 * 8 + 3, 99, 2 * 20 - 9));
    index.setPixel(1, 0, Colour::WHITE);
    auto picture = Texture::of(std::move(index));

    Material look;
    look.shader = "palette";
    Shared<Material> shared = look;
    std::vector<Block*> blocks;
    for (auto shader : {"palette", "palette", "palette_unmodulated", "palette_greyscale"}) {
        // The place is worked out before the block joins the list, so size() runs from 0 to 3 and
        // the middles lie at 20, 60, 100 and 140. Each block shows the index pixel in its left
        // half and white in its right half.
        auto one =
            blocks.emplace_back(block(game.root(), {20 + 40.0 * double(blocks.size()), 20}, Colour::WHITE));
        one->texture = picture;
        one->setMaterial(shared);
        // The first two blocks keep the shared material. The other two change the shader in a copy
        // of their own, which leaves the shared one as it is.
        if (shader != look.shader) one->ownMaterial().shader = shader;
        if (blocks.size() > 1) one->setTint({0.5, 1, 1});
    }
    // Sets the palette before drawing, then reads the left half of each block. Blocks with their
    // own material need the palette too, so it is set through each of them.
    auto shown = [&](Colour cell) {
        for (auto one : blocks) one->material()->set("palette", paletteOf(cell));
        Image image = game.picture();
        CHECK(close(image.pixel(30, 20), Colour::WHITE));
        return std::vector{image.pixel(10, 20), image.pixel(50, 20), image.pixel(90, 20),
                           image.pixel(130, 20)};
    };
    auto first = shown({0.2, 0.4, 0.8});
    CHECK(close(first[0], {0.2, 0.4, 0.8}));
    // The tint halves red, from 0.2 to 0.1. The next shader leaves the tint out and keeps 0.2.
    CHECK(close(first[1], {0.1, 0.4, 0.8}));
    CHECK(close(first[2], {0.2, 0.4, 0.8}));
    // Weights of 0.299, 0.587 and 0.114 turn the cell into a grey of 0.386, and the tint then
    // halves red to 0.193.
    CHECK(close(first[3], {0.193, 0.386, 0.386}));
    // A second palette on the same materials must replace the first one in the next frame.
    CHECK(close(shown({1, 0.4, 0})[0], {1, 0.4, 0}));
}

TEST_CASE("a repeating picture looks the same whether it is drawn from an atlas or alone") {
    Drawing drawing;
    auto sprite = drawing.root()->add(make<Sprite>());
    sprite->setTexture(Texture::load("content/gadgets/lift/rails"));
    sprite->centred = false, sprite->scroll = {7, 5}, sprite->regionSize = {200, 100};
    // Changes a copy of the loaded material, so the loaded one keeps its shader. The results are
    // compared as encoded files, which allows no difference in any pixel.
    auto drawnWith = [&](const char* shader) {
        Material look = *Material::load("systems/style/materials/sprite_palette");
        look.shader = shader;
        sprite->setMaterial(look);
        return drawing.picture().toPng();
    };
    auto inAtlas = drawnWith("palette");
    // After drawing from the atlas the texture holds no pixels of its own, yet pixelsOf() still
    // finds them in full size.
    CHECK(sprite->texture()->image().empty());
    CHECK(pixelsOf(*sprite->texture()).size() == sprite->texture()->size());
    // this shader draws the picture in one piece, which must look the same
    CHECK(drawnWith("palette_unmodulated") == inAtlas);
}

TEST_CASE("a sprite drawn from its whole picture looks like its neighbour drawn from the atlas") {
    Drawing drawing;
    // The first shader draws from the whole picture, the second one from the atlas.
    for (auto& [shader, left] : {std::pair("palette_unmodulated", 0.0), std::pair("palette", 100.0)}) {
        // The sprites aren't centred and are 100 wide, so they fill 0 to 100 and 100 to 200
        // without touching each other's half. Both are drawn in one frame, and the halves must
        // match exactly.
        auto sprite = drawing.root()->add(make<Sprite>());
        sprite->setTexture(Texture::load("content/gadgets/lift/rails"));
        sprite->centred = false, sprite->scroll = {7, 5}, sprite->regionSize = {100, 100};
        sprite->setPosition({left, 0});
        Material look = *Material::load("systems/style/materials/sprite_palette");
        look.shader = shader;
        sprite->setMaterial(look);
    }
    Image both = drawing.picture();
    CHECK(both.part({0, 0, 100, 100}).toPng() == both.part({100, 0, 100, 100}).toPng());
}

TEST_CASE("a shader gets numbers, lists, pictures and views from its material") {
    Drawing game;
    auto mask = game.root()->add(make<View>());
    mask->setSize({80, 40});
    // Covers only the left half of the mask, which is 80 wide. The right half stays empty.
    block(mask, {20, 20}, {1, 0.5, 0});
    auto bright = block(game.root(), {40, 20}, Colour::WHITE, {80, 40});
    auto usual = block(game.root(), {40, 80}, Colour::WHITE, {80, 40});
    for (auto one : {bright, usual}) {
        one->ownMaterial().shader = "tests/render/spots";
        one->ownMaterial().set("spots",
                               std::vector<Colour>{{20, 20, 10, 1}, {30, 80, 10, 1}, {60, 20, 10, 1}});
    }
    // A count of 3 takes in the spot at 60, 20 as well, so it is the empty mask that makes that
    // place black and not a spot left out.
    bright->ownMaterial().set("count", 3.0);
    bright->ownMaterial().set("strength", 1.0);
    bright->ownMaterial().set("mask", Weak<View>(mask));
    usual->ownMaterial().set("count", 2.0); // a value that the material doesn't give comes from the shader
    Image image = game.picture();
    CHECK(close(image.pixel(20, 20), {1, 0.5, 0}));
    CHECK(close(image.pixel(35, 20), Colour::BLACK));
    CHECK(close(image.pixel(60, 20), Colour::BLACK)); // the mask is empty here
    // With a count of 2 the second spot, at 30, 80, is still drawn. This block gives no strength
    // and no mask, so its grey depends on the values in the shader.
    CHECK(close(image.pixel(30, 80), {0.25, 0.25, 0.25}));
}

TEST_CASE("the time that shaders see stands still with the view, also in its layers") {
    Drawing game;
    auto view = game.root()->add(make<View>());
    view->setSize({80, 40});
    // No block shows the picture of this view, so its drawing isn't left to depend on whether it
    // is seen.
    view->draws = View::Draws::Always;
    // One block lies directly in the view and one in a layer of it, side by side, so that the same
    // row of pixels shows both clocks.
    for (auto [parent, x] : {std::pair<Node*, double>(view, 20), {view->add(make<Layer>()), 60}})
        block(parent, {x, 20}, Colour::WHITE)->ownMaterial().shader = "tests/render/clock";
    auto checkAfter = [&](double seconds, double brightness) {
        game.frame(seconds);
        Image image = view->image();
        // The epsilon is scaled by 1 plus the brightness, so about 0.055 is allowed here. That is
        // less than the 0.1 that one second adds.
        for (int x : {20, 60}) CHECK(image.pixel(x, 20).r == doctest::Approx(brightness).epsilon(0.05));
    };
    checkAfter(1, 0.1);
    view->setStill(true);
    checkAfter(3, 0.1);
    view->setStill(false);
    // Only the two seconds in which the view ran count. If it caught up on the three it stood
    // still, the brightness would be 0.5.
    checkAfter(1, 0.2);
}

TEST_CASE("a coarse shader runs once for each pixel of the world, which keeps its place as cameras move") {
    Drawing game;
    auto wall = block(game.root(), {0, 0}, Colour::WHITE, {900, 900});
    wall->ownMaterial().shader = "tests/render/coarse";
    auto other = game.root()->add(make<View>());
    other->setSize({90, 60});
    other->showWorldOf(&View::main());
    // Each view needs a camera of its own, so that the same wall is seen at two zooms in one
    // frame.
    for (View* view : {&View::main(), other})
        (view == other ? static_cast<Node*>(other) : game.root())->add(make<Camera>());

    auto check = [](const View& view) {
        Image image = view.image();
        double zoom = view.camera()->zoom().x;
        int wrong = 0;
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x) {
                // Takes the middle of the screen pixel into the world and rounds down to the world
                // pixel that contains it.
                Vec2 pixel = view.toWorld({x + 0.5, y + 0.5}).floor();
                // The pattern repeats every 16 world pixels, also below zero: a world x of -3
                // wraps to 13 and gives a red of 13 / 15.
                Colour expected{wrap(pixel.x, 0.0, 16.0) / 15, wrap(pixel.y, 0.0, 16.0) / 15, 1.0};
                Colour shown = image.pixel(x, y);
                // a view that doesn't enlarge the world runs the shader for each pixel of the screen, so blue
                // isn't compared there
                if (zoom <= 1) shown.b = 1;
                // Mistakes are counted and checked once at the end, so a shifted pattern gives one
                // message and not thousands.
                wrong += !close(shown, expected);
            }
        CAPTURE(zoom);
        CAPTURE(view.camera()->position().x);
        CHECK(wrong == 0);
    };
    // The other view gets zoom 1, 2.5 and 4.5 in turn. The cameras stand at fractions of a pixel,
    // where a pattern tied to the screen instead of the world would be out of place.
    for (double zoom : {4.0, 2.5, 0.5})
        for (double at : {10.1, 10.3, 10.7, 11.1}) {
            View::main().camera()->setZoom({zoom, zoom}), other->camera()->setZoom({5 - zoom, 5 - zoom});
            for (View* view : {&View::main(), other}) view->camera()->setPosition({at, -3 * at});
            game.frame(0);
            check(View::main()), check(*other);
        }

    // A layer isn't moved by the camera, so its pixels keep their own coordinates.
    wall->hide();
    block(game.root()->add(make<Layer>()), {200, 100}, Colour::WHITE)->setMaterial(wall->material());
    View::main().camera()->setZoom({4, 4});
    Image image = game.picture();
    for (double side : {-1, 1}) {
        // The block covers 180 to 220 across and 80 to 120 down. 15 from the middle is inside and
        // 25 is outside; were the camera's zoom of 4 applied, 25 would be inside too.
        CHECK(image.pixel(int(200 + side * 15), int(100 + side * 15)) != Colour::BLACK);
        CHECK(image.pixel(int(200 + side * 25), 100) == Colour::BLACK);
        CHECK(image.pixel(200, int(100 + side * 25)) == Colour::BLACK);
    }
}

TEST_CASE("what lies wholly behind an opaque shader is not drawn") {
    Drawing game;
    block(game.root(), {20, 20}, RED);
    auto wall = block(game.root(), {50, 50}, GREEN, {100, 100});
    wall->ownMaterial().shader = "tests/render/opaque";
    auto calls = [&] {
        game.frame(0);
        return game.room<Renderer>().figures().drawCalls;
    };
    // The red block covers 0 to 40 and the wall 0 to 100, so only the wall is left to draw.
    CHECK(calls() == 1);
    CHECK(close(View::main().image().pixel(20, 20), GREEN));
    // Each change lets something behind the wall show: it turns see-through, its corners turn
    // away, or it shrinks to 1 to 99 and bares a strip at the left. The plus turns the lambdas
    // into function pointers, which gives the list a single type.
    for (auto change :
         {+[](Block& wall) { wall.setOpacity(0.5); }, +[](Block& wall) { wall.setRotation(0.1); },
          +[](Block& wall) { wall.size.x = 98; }}) {
        // Undoes the previous change first, so that each one is tried alone.
        wall->setOpacity(1), wall->setRotation(0), wall->size.x = 100;
        change(*wall);
        CHECK(calls() == 2);
    }
}

TEST_CASE("materials with the same inputs are drawn together, and apart once they differ") {
    Drawing game;
    std::vector<Block*> blocks;
    for (int i = 0; i < 4; ++i) {
        blocks.push_back(block(game.root(), {20 + 40.0 * i, 20}, Colour::WHITE));
        // Each block has a material object of its own, so drawing them together depends on equal
        // contents and not on sharing one object.
        blocks.back()->ownMaterial().shader = "tests/render/spots";
        blocks.back()->ownMaterial().set("strength", 0.5);
    }
    auto calls = [&] {
        game.frame(0);
        return game.room<Renderer>().figures().drawCalls;
    };
    CHECK(calls() == 1);
    // The last block is changed, so the other three still follow one another: one call for them
    // and one for it.
    blocks.back()->ownMaterial().set("strength", 1.0);
    CHECK(calls() == 2);
}

TEST_CASE("the highest layer works on the finished picture, the interface included") {
    Drawing game;
    block(game.root(), {20, 20}, {0.25, 0.25, 0.25});
    auto last = game.root()->add(make<Layer>());
    // This layer is added before the other one, and its number must still put it last. Otherwise
    // the block at 60, 20 would keep its 0.25.
    last->number = 100;
    auto sheet = block(last, {160, 90}, Colour::WHITE, {320, 180});
    sheet->ownMaterial().shader = "gamma";
    // Gamma 2 takes the square root, so 0.25 becomes 0.5. The sheet covers the whole picture and
    // shows what lies below it instead of its own white.
    sheet->ownMaterial().set("gamma", 2.0);
    block(game.root()->add(make<Layer>()), {60, 20}, {0.25, 0.25, 0.25});
    Image image = game.picture();
    CHECK(close(image.pixel(20, 20), {0.5, 0.5, 0.5}));
    CHECK(close(image.pixel(60, 20), {0.5, 0.5, 0.5}));
}

TEST_CASE("a view draws and clears when it is told to") {
    Drawing game;
    auto view = game.root()->add(make<View>());
    view->setSize({40, 40});
    view->draws = View::Draws::Once;
    view->clears = View::Clears::Once;
    view->transparent = true;
    auto brush = block(view, {10, 10}, RED, {10, 10});
    // Moves the brush, draws one frame and reads both places, so the pair tells where the brush is
    // now and whether its old mark is still there.
    auto drawnAt = [&](Vec2 at) {
        brush->setPosition(at);
        game.frame(0);
        Image image = view->image();
        return std::pair{image.pixel(10, 10), image.pixel(30, 30)};
    };
    CHECK(drawnAt({10, 10}) == std::pair{RED, Colour::CLEAR});
    CHECK(drawnAt({30, 30}) == std::pair{RED, Colour::CLEAR}); // the view draws only when asked to
    view->draws = View::Draws::Once;
    CHECK(drawnAt({30, 30}) == std::pair{RED, RED}); // draws over the old picture, as the view doesn't clear
    view->draws = View::Draws::WhileVisible;
    view->clears = View::Clears::Always;
    // Clearing in each drawing removes the mark at 10, 10 that the drawing before had kept.
    CHECK(drawnAt({30, 30}) == std::pair{Colour::CLEAR, RED});
}

TEST_CASE("a list shows its rows only within its area, whatever shares their batch") {
    struct Clipper : Drawn {
        std::optional<Rect> clipsBelow() const override { return Rect(0, 0, 40, 40); }
    };
    // Inside this test the name hides the engine's Window, which the last test uses.
    struct Window : Drawn {
        void draw(Canvas& canvas) const override {
            // The clip cuts the wide green bar to 0 to 20 across and 10 to 20 down. The blue
            // rectangle lies below that area and shows only because the clip has ended by then.
            canvas.beginClip({0, 0, 20, 20});
            canvas.rect({-50, 10, 100, 30}, GREEN);
            canvas.endClip();
            canvas.rect({0, 20, 10, 10}, BLUE);
        }
    };
    Drawing game;
    auto list = new Clipper;
    adopt(list);
    list->setPosition({100, 50});
    game.root()->add(list);
    block(list, {0, 20}, RED); // half of the block lies outside the list
    block(game.root(), {60, 70}, RED);
    auto within = new Window;
    adopt(within);
    // The list covers 100 to 140 across and this item starts at 130. The green bar would reach 150
    // by its own clip, but the list must cut it at 140, which the pixel at 141 checks.
    within->setPosition({30, 0});
    list->add(within);
    Image image = game.picture();
    CHECK(close(image.pixel(99, 70), Colour::BLACK));
    CHECK(close(image.pixel(101, 70), RED));
    CHECK(close(image.pixel(135, 65), GREEN));
    CHECK(close(image.pixel(135, 75), BLUE));
    CHECK(close(image.pixel(141, 65), Colour::BLACK));
    CHECK(close(image.pixel(60, 70), RED));
}

TEST_CASE("while the software renderer draws, a mutex is only destroyed once no thread holds it") {
    Drawing scene;
    if (!scene.room<Window>().card().starts_with("llvmpipe")) return;
    pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
    // Atomic, because both threads use them. The main thread waits for isHeld, so the mutex is
    // surely locked when it is destroyed.
    std::atomic<bool> isHeld = false, isFree = false;
    std::thread other([&] {
        pthread_mutex_lock(&mutex);
        isHeld = true;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        // Set before unlocking, so a destroy that waits for the lock is bound to find it true, and
        // one that returns early finds it false.
        isFree = true;
        pthread_mutex_unlock(&mutex);
    });
    while (!isHeld) std::this_thread::yield();
    // Looks the function up by name while running, which finds the first definition in the
    // program's search order, the one that other libraries would normally get too.
    auto destroy = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));
    CHECK(destroy(&mutex) == 0);
    CHECK(isFree);
    // A thread that is still joinable ends the program when it is destroyed. The checks above
    // don't stop the test, so this line is reached even if they fail.
    other.join();
}
