// Index colours, the palette that gives them their real colours, and everything that changes with it.
#include "systems/style/Style.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/FontSettings.h"
#include "engine/ui/Label.h"
#include "game/Services.h"
#include "tests/Game.h"

namespace {
constexpr Colour RED{1, 0, 0}, TEAL{0, 0.5, 0.5};
// The index colour of a cell: red counts columns in steps of 8, blue counts rows in steps of 20.
// Column 5, row 3 is red 40 and blue 60 of 255.
Colour cell(int column, int row, double opacity = 1) {
    return Colour(column * 8 / 255.0, 0, row * 20 / 255.0, opacity);
}

// A palette with only these cells filled.
Shared<Texture> paletteOf(std::initializer_list<std::pair<Vec2i, Colour>> cells) {
    // This size holds 32 by 12 cells of 10 pixels. Cells that are not named stay black, which is
    // what the first test means by an empty cell.
    Image image(320, 120);
    image.fill(Colour::BLACK);
    for (auto& [cell, colour] : cells) image.fill(Recti(cell.x * 10, cell.y * 10, 10, 10), colour);
    return Texture::of(image);
}
bool same(const Colour& a, const Colour& b) {
    // The four differences share one tolerance, about five steps of 1/255 in all.
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) + std::abs(a.a - b.a) < 0.02;
}

// Fetches its colour itself when it is told of a new palette. It asks with the index colour each
// time, so it has no original to remember.
struct Vane : Node, PaletteListener {
    NODE(Vane, Node)
public:
    Colour colour;
    void updateStyleColor() override { colour = Style->mapColor(cell(5, 3)); }
};
REGISTER(Vane, c) {}
} // namespace

TEST_CASE("an index colour shows its cell of the palette, and an empty cell keeps its last colour") {
    Game game;
    makeServices(game);
    Style->setPaletteToImg(paletteOf({{{5, 3}, RED}, {{4, 4}, TEAL}}));
    CHECK(same(Style->mapColor(cell(5, 3, 0.5)), RED.withAlpha(0.5)));
    CHECK(Style->mapColor(Colour::WHITE) == Colour::WHITE);
    // this index colour names a cell outside the palette
    CHECK(same(Style->mapColor(Colour(1, 0, 240 / 255.0)), Colour::WHITE));
    Style->setPaletteToImg(paletteOf({{{5, 3}, TEAL}}));
    CHECK(same(Style->mapColor(cell(5, 3)), TEAL));
    // The second palette leaves this cell black, so the TEAL here comes from the first.
    CHECK(same(Style->mapColor(cell(4, 4)), TEAL));

    // A palette that can't be found changes the id and reports one error, but the palette in use
    // must remain the same object.
    auto shown = Style->palette;
    Style->setPalette("palette_9_9");
    CHECK(game.takeErrors().size() == 1);
    CHECK(Style->paletteId == "palette_9_9");
    CHECK(Style->palette == shown);
}

TEST_CASE("a new palette recolours everything at once, always from its original colour") {
    Game game;
    makeServices(game);
    auto scene = make<Node2D>();
    auto sprite = scene->add(make<Sprite>());
    sprite->setTint(cell(5, 3));
    auto plain = scene->add(make<Sprite>());
    auto line = scene->add(make<Line>());
    line->colour = cell(5, 3);
    auto rect = scene->add(make<ColourRect>()), overlay = scene->add(make<ColourRect>());
    rect->colour = cell(5, 3), overlay->colour = Style->OVERLAY_COLOR_IN;
    auto label = scene->add(make<Label>());
    label->setLook("colour", Value(cell(5, 3)));
    label->join("styleLabelCallback");
    auto vane = scene->add(make<Vane>());
    vane->join("customStyle");
    ParticleSettings sparks, smoke;
    sparks.colour = cell(5, 3);
    smoke.ramp.stops = {{0, cell(5, 3)}, {1, cell(5, 3, 0)}};
    // the emitters share their settings, as all instances of a scene do
    Shared<ParticleSettings> sharedSparks(sparks), sharedSmoke(smoke);
    std::vector<Particles*> emitters;
    // Each of the two settings goes to two emitters, so recolouring emitter by emitter meets the
    // same settings twice. Mapping them again from the colour already shown would go wrong.
    for (auto& settings : {sharedSparks, sharedSmoke, sharedSparks, sharedSmoke}) {
        emitters.push_back(scene->add(make<Particles>()));
        emitters.back()->settings = settings;
    }
    game.root()->add(scene);

    Style->setPaletteToImg(paletteOf({{{5, 3}, TEAL}}));
    Style->init(scene);
    CHECK(plain->material() == Style->spriteMaterial);
    // Only a colour that is mapped from its index colour can follow all these changes. Once TEAL
    // has replaced it, the shown colour no longer says which cell it came from.
    for (const Colour& now : {TEAL, RED, TEAL}) {
        Style->setPaletteToImg(paletteOf({{{5, 3}, now}}));
        Style->init(scene); // a second call must change nothing
        CHECK(same(sprite->tint(), now));
        CHECK(same(line->colour, now));
        CHECK(same(rect->colour, now));
        CHECK(overlay->colour == Style->OVERLAY_COLOR_IN);
        CHECK(same(label->look("colour").colour(), now));
        CHECK(same(vane->colour, now));
        for (Particles* emitter : emitters) {
            auto& ramp = emitter->settings->ramp.stops;
            CHECK(same(ramp.empty() ? emitter->settings->colour : ramp[0].colour, now));
        }
    }
    // An instance that is made later shares the same settings.
    auto late = game.root()->add(make<Particles>());
    late->settings = sharedSmoke;
    // The settings already show TEAL when this emitter brings them along, so they must not be
    // mapped a second time.
    Style->init(late);
    CHECK(same(late->settings->ramp.stops[0].colour, TEAL));
}
