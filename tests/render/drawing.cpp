#include "tests/render/Pictures.h"

namespace {
// A coloured rectangle or a picture about its place, as sprites are.
struct Block : Drawn {
    NODE(Block, Drawn)
public:
    Vec2 size{40, 40};
    Colour colour;
    Shared<Texture> texture;
    void draw(Canvas& canvas) const override {
        canvas.quad(texture, {size / -2, size}, {0, 0, 1, 1}, colour);
    }
    std::optional<Rect> extent() const override { return Rect(size / -2, size); }
};
REGISTER(Block, c) { c.field("size", &Block::size).field("colour", &Block::colour); }

Block* block(Node* parent, Vec2 at, Colour colour, Vec2 size = {40, 40}) {
    auto made = make<Block>();
    made->setPosition(at);
    made->colour = colour;
    made->size = size;
    return parent->add(made);
}
// A card may round a byte up or down.
bool close(const Colour& a, const Colour& b) {
    Colour d = (a - b) * 255;
    return std::max({std::abs(d.r), std::abs(d.g), std::abs(d.b), std::abs(d.a)}) < 1.5;
}
const Colour RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1}, DARK{0.2, 0.1, 0.3};
} // namespace

TEST_CASE("tints brighten beyond white and are cut off only on the picture") {
    Drawing game;
    auto whole = block(game.root(), {50, 50}, DARK);
    whole->setTint({3, 3, 3});
    CHECK(close(game.picture().pixel(50, 50), Colour::fromBytes(153, 77, 230)));
    whole->setSelfTint({0.5, 0.5, 0.5, 0.5});
    auto child = block(whole, {60, 0}, DARK);
    child->setTint({-1, 1, 100});
    Image image = game.picture();
    CHECK(close(image.pixel(50, 50), Colour::fromBytes(38, 19, 57)));
    CHECK(close(image.pixel(110, 50), Colour::fromBytes(0, 77, 255)));
}

TEST_CASE(
    "order: the tree, numbers relative or not, behind the parent; also among items that share batches") {
    Drawing game;
    auto pattern = [](Colour a, Colour b) {
        Image image(2, 2);
        image.fill(a);
        image.setPixel(0, 0, b), image.setPixel(1, 1, b);
        return Texture::of(std::move(image));
    };
    Shared<Texture> pictures[] = {{}, pattern(RED, BLUE), pattern(GREEN, DARK)};
    // A net of overlapping blocks whose pictures take turns: any wrong batch shows.
    for (int i = 0; i < 60; ++i) {
        auto one = block(game.root(), {20.0 + i % 12 * 25, 20.0 + i / 12 * 16},
                         Colour::fromHsv(i / 60.0, 0.6, 1), {34, 20});
        one->texture = pictures[i * 7 % 3];
        one->setRotation(i % 5 * 0.1);
    }
    auto parent = block(game.root(), {60, 140}, RED);
    block(parent, {15, -10}, GREEN)->setDrawsBehindParent(true);
    block(parent, {-15, -10}, BLUE);
    auto raised = block(game.root(), {160, 140}, RED);
    raised->setDrawOrder(2);
    auto onTop = block(raised, {15, 5}, GREEN);
    onTop->setDrawOrder(-1); // 1 in all
    block(game.root(), {185, 140}, BLUE)->setDrawOrder(1);
    auto fixed = block(raised, {-20, 10}, DARK * 2);
    fixed->setDrawOrderRelative(false);
    block(game.root(), {270, 140}, RED, {30, 30})->setDrawOrder(-1);
    block(game.root(), {280, 150}, GREEN, {30, 30})->setDrawOrder(-2);
    CHECK(looksLike(game.picture(), "order"));
}

TEST_CASE("two views of one world, each with its camera, its bits, its layer and its size") {
    Drawing game;
    View* views[2];
    for (int i = 0; i < 2; ++i) {
        views[i] = game.root()->add(make<View>());
        views[i]->viewBits = 1 | 2u << i;
        auto shown = block(game.root(), {80.0 + 160 * i, 90}, Colour::WHITE, {156, 176});
        shown->texture = views[i]->texture();
        auto camera = views[i]->add(make<Camera>());
        camera->setPosition({100, 100});
        camera->setZoom(Vec2::ONE * (i + 1));
    }
    auto [first, second] = views;
    first->setSize({156, 176});
    second->setSize({78, 88}, {156, 176}); // half as fine
    second->showWorldOf(first);
    first->background = DARK, second->background = DARK * 0.5;

    block(first, {100, 100}, RED);
    block(first, {100, 140}, GREEN)->setViewBits(2); // the first player's
    auto both = block(first, {60, 100}, BLUE);
    both->setViewBits(4);                           // the second player's
    block(both, {0, -30}, GREEN, {20, 20});         // by bit 0, but below one that isn't seen everywhere
    block(second, {140, 100}, {1, 1, 0}, {20, 20}); // hangs below the second view and shows in both
    auto layer = second->add(make<Layer>());
    layer->setScale({2, 2});
    block(layer, {20, 10}, Colour::WHITE, {30, 10});
    auto under = first->add(make<Layer>());
    under->number = -1;
    block(under, {78, 88}, {0.5, 0.5, 0.5}, {100, 100});
    // One inside the other, drawn in the same frame.
    auto monitor = first->add(make<View>());
    monitor->setSize({40, 40});
    monitor->transparent = true;
    block(monitor, {20, 20}, {1, 1, 1, 0.5}, {20, 40});
    block(first, {100, 60}, Colour::WHITE)->texture = monitor->texture();
    CHECK(looksLike(game.picture(), "views"));
    CHECK(close(monitor->image().pixel(20, 20), Colour::fromBytes(255, 255, 255, 128)));
}
