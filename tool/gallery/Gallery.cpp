#include "tool/gallery/Gallery.h"
#include "engine/render/Copies.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Pixels.h"
#include "engine/render/Polygon.h"
#include "engine/render/TilePicture.h"

REGISTER(Gallery, c) {}

constexpr int ROOM_WIDTH_CELLS = 20, FLOOR_DEPTH_CELLS = 8;
constexpr double CELL_SIZE = 24;

// A light that is bright in the middle and fades to nothing at the edge.
static Shared<Texture> glow() {
    constexpr int GLOW_SIZE = 104;
    Image image(GLOW_SIZE, GLOW_SIZE);
    for (int y = 0; y < GLOW_SIZE; ++y)
        for (int x = 0; x < GLOW_SIZE; ++x) {
            double far = (Vec2(x, y) - Vec2(GLOW_SIZE, GLOW_SIZE) / 2).length() / (GLOW_SIZE / 2);
            image.setPixel(x, y, {1, 1, 1, std::pow(std::max(1 - far, 0.0), 1.5)});
        }
    return Texture::of(std::move(image));
}

void Gallery::onBuilt() {
    child<Polygon>("Light")->texture = glow();
    layRocks(*child<TilePicture>("Rocks"));
    sowGrass(*child<Copies>("Grass"));
    crumble(*child<Particles>("Crumbs"));
}

void Gallery::frame(double dt) {
    time += dt;
    auto comet = child<Node2D>("Comet"); // the particles of its trail stay behind
    comet->setPosition(Vec2(240, 52) + Vec2(std::cos(time * 2.2) * 60, std::sin(time * 4.4) * 22));
    hangRope(*child<Line>("Rope"));
    shine(*child<Polygon>("Light"));
}

// The rock gets harder toward the bottom. Ore is drawn over it, in a second layer.
void Gallery::layRocks(TilePicture& rocks) {
    Random dice(7);
    for (int y = FLOOR_DEPTH_CELLS; y < FLOOR_DEPTH_CELLS + 3; ++y)
        for (int x = 0; x < ROOM_WIDTH_CELLS; ++x) {
            rocks.layers.set(0, {x, y}, {y - FLOOR_DEPTH_CELLS, {x % 8, y % 8}});
            if (dice.chance(0.15)) rocks.layers.set(1, {x, y}, {9, {dice.whole(2, 6), 11}});
        }
}

void Gallery::sowGrass(Copies& grass) {
    Random dice(3);
    for (int i = 0; i < 160; ++i) {
        Vec2 at(dice.real(0, ROOM_WIDTH_CELLS * CELL_SIZE), FLOOR_DEPTH_CELLS * CELL_SIZE);
        double height = dice.real(3, 9), lean = dice.real(-0.4, 0.4), shade = dice.real(0.5, 1);
        grass.copies.push_back({Transform(at, lean, {1, height}), Colour(0.35, 0.6, 0.4) * shade});
    }
    grass.setShape({{{-1, 0}, {}, {}}, {{1, 0}, {}, {}}, {{0, -1}, {}, {}}}, {0, 1, 2});
}

// A piece of ore turns to dust again and again, pixel by pixel.
void Gallery::crumble(Particles& dust) {
    ParticleSettings& settings = dust.settings.own();
    settings.setSpots(pixelsOf(*dust.texture), {72, 264, 24, 24});
    for (auto& spot : settings.spots) spot.colour = Colour(1, 0.75, 0.65) * (0.35 + spot.colour.r);
    dust.amount = int(settings.spots.size());
    dust.texture = {};
}

void Gallery::hangRope(Line& rope) {
    Vec2 from(20, 40), to(130, 60 + std::sin(time * 2) * 10);
    rope.points.clear();
    for (int i = 0; i <= 24; ++i) {
        double share = i / 24.0, sag = 4 * share * (1 - share) * 30;
        rope.points.push_back(from.lerp(to, share) + Vec2(0, sag));
    }
}

// The wavy light of a lamp, which ends at the floor.
void Gallery::shine(Polygon& light) {
    std::vector<Vec2> rim;
    for (int i = 0; i < 90; ++i) {
        double angle = TAU * i / 90, reach = 46 + 3 * std::sin(angle * 9 + time * 3);
        rim.push_back(Vec2::fromAngle(angle) * reach);
        rim.back().y = float(std::min(rim.back().y + 0.0, 30.0));
    }
    light.pins.clear(); // places in the texture `glow`, whose middle is the lamp
    for (Vec2 point : rim) light.pins.push_back(point + Vec2(52, 52));
    light.setPoints(std::move(rim));
}
