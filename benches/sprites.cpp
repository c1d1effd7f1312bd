/*
 * Measures how long particles, animated sprites, lines, a polygon and a tile picture take to
 * advance or draw. All of them hang in one tree and draw to one empty canvas, but no frame of the
 * program is run: each measurement calls its own nodes directly, so those left from earlier ones
 * do not count. The steps for the tiles depend on their order, as each works on the grid that the
 * step before has left.
 */
#include "benches/Bench.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Polygon.h"
#include "engine/render/TilePicture.h"
#include "engine/scene/Program.h"

namespace {
struct Nowhere : Canvas { // draws nothing, so that only the work of the nodes is measured
    void triangles(const Shared<Texture>&, std::span<const Corner>, std::span<const uint16_t>) override {}
    void quad(const Shared<Texture>&, const Rect&, const Rect&, const Colour&) override {}
    void setTransform(const Transform&) override {}
    void beginClip(const Rect&) override {}
    void endClip() override {}
    double sharpness() const override { return 1; }
};

Shared<Sheet> sheet() {
    Sheet made;
    made.texture = Texture::of(Image(96, 96));
    made.frameSize = {24, 24};
    made.columns = 4;
    made.animations = {{"walk", 0, 16, 12, true}};
    return made;
}
} // namespace

BENCH(sprites) {
    Program program({.seed = 1});
    Nowhere canvas;
    auto add = []<class T>(T* node) { return tree().root()->add(node); };

    auto sparks = add(make<Particles>());
    sparks->amount = 10000;
    sparks->preprocess = 1;
    sparks->settings.own() = {.speed = {20, 80},
                              .gravity = {0, 98},
                              .damping = {5, 10},
                              .spin = {1, 5},
                              .scale = {1, 2},
                              .scaleCurve = {{{0, 1}, {1, 0}}},
                              .ramp = {{{0, Colour::WHITE}, {0.4, {1, 0.6, 0.2}}, {1, Colour::CLEAR}}}};
    // The first advance happens outside the measurement, so work that the particles do only at
    // their start is not taken for the cost of a frame.
    sparks->advance(STEP);
    atMost("a frame of 10,000 particles",
           milliseconds([&] { sparks->advance(STEP), sparks->draw(canvas); }, 60), "ms", 0.7);

    std::vector<AnimatedSprite*> walkers;
    for (int i = 0; i < 1000; ++i) {
        walkers.push_back(add(make<AnimatedSprite>()));
        walkers.back()->setFrames(sheet());
        walkers.back()->play();
    }
    atMost("a frame of 1,000 animated sprites",
           milliseconds(
               [&] {
                   for (auto walker : walkers) walker->advance(STEP), walker->draw(canvas);
               },
               60),
           "ms", 0.15);

    std::vector<Line*> ropes;
    for (int i = 0; i < 300; ++i) {
        ropes.push_back(add(make<Line>()));
        ropes.back()->gradient = Gradient{{{0, Colour::WHITE}, {1, Colour::CLEAR}}};
        for (int p = 0; p < 40; ++p) ropes.back()->points.push_back({p * 5.0, std::sin(p) * 4});
    }
    atMost("300 lines of 40 points",
           milliseconds(
               [&] {
                   for (auto rope : ropes) rope->draw(canvas);
               },
               60),
           "ms", 1);

    auto light = add(make<Polygon>());
    std::vector<Vec2> edge;
    // Of every seven rays three end at 60 and four between 100 and 104, so the outline keeps
    // jumping: ray 2 ends at 60, ray 3 at 103.
    for (int i = 0; i < 240; ++i)
        edge.push_back(Vec2::fromAngle(TAU * i / 240) * (i % 7 < 3 ? 60 : 100 + i % 5));
    atMost("a light of 240 rays", milliseconds([&] { light->setPoints(edge), light->draw(canvas); }, 60),
           "ms", 0.1);

    auto mine = add(make<TilePicture>());
    mine->tiles = TileSet{24, {{0, sheet()}}};
    auto fill = [&] {
        mine->layers.clear();
        // The lowest two bits repeat the 4 x 4 frames of the sheet over the grid: cell (5, 6)
        // shows frame (1, 2).
        for (int y = 0; y < 150; ++y)
            for (int x = 0; x < 250; ++x) mine->layers.set(0, {x, y}, {0, {x & 3, y & 3}});
    };
    atMost("a grid of 250 x 150 cells, filled", milliseconds(fill), "ms", 4);
    // The tile set is replaced by a copy of itself before each draw, so that repeated runs still
    // measure a first picture.
    auto paint = [&] { mine->tiles = TileSet(*mine->tiles), mine->draw(canvas); };
    atMost("its first picture", milliseconds(paint), "ms", 2);
    int turn = 0;
    // Each run erases the next cell to the right in row 70. Erasing the same one again would
    // change nothing, and the row is 250 cells wide, enough for all runs.
    atMost("a picture after one dug cell",
           milliseconds([&] { mine->layers.erase(0, {++turn, 70}), mine->draw(canvas); }, 60), "ms", 0.1);
}
