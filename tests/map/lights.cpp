// Lamps light what is in their sight. They only cast rays when that may have changed.
#include "content/map/Map.h"
#include "content/map/lighteffect/LightEffect.h"
#include "content/map/lights/MapLights.h"
#include "content/map/sketches/MapSketch.h"
#include "content/map/tile/Tile.h"
#include "content/shared/LightLineOfSight.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Services.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

namespace {
struct Tunnel : Game {
    Map* map;
    MapLights* lights;

    explicit Tunnel(std::vector<std::string> rows) {
        // The services must exist before the sketch enters the tree. Adding the sketch builds the
        // map, so its rows are set before that and Level->map is read after it.
        makeServices(*this);
        auto sketch = make<MapSketch>();
        sketch->rows = std::move(rows);
        root()->add(sketch);
        map = Level->map;
        lights = map->child<MapLights>("ViewportLights");
    }
    LightLineOfSight* lamp(Vec2i cell) {
        auto lamp = make<LightLineOfSight>();
        lamp->setPosition(map->getTilePos(cell));
        return map->add(lamp);
    }
    int shown() const { return int(lights->children().size()); }
    // raysCast holds the number for the latest step, so it has to be read after each single step
    // and added up.
    int raysIn(int count) { // rays that are cast during `count` steps
        int sum = 0;
        for (int i = 0; i < count; ++i) steps(1), sum += lights->raysCast;
        return sum;
    }
};
} // namespace

TEST_CASE("a lamp that stands still costs rays once, and again when rock beside it breaks") {
    Tunnel tunnel({"#########", "#...#####", "#########"});
    auto lamp = tunnel.lamp({2, 1});
    tunnel.steps(1); // the lamp only knows after a frame whether it is visible
    // One round for one lamp is 96 rays. Five steps cost no more than that, so the lamp cast once
    // and then rested.
    CHECK(tunnel.raysIn(5) == 96);
    CHECK(tunnel.shown() == 1);
    CHECK(tunnel.raysIn(30) == 0);

    // The tile closes the right end of the tunnel, in the lamp's sight. Its break may cause more
    // than one round, hence at least 96, but afterwards the lamp must rest again.
    tunnel.map->getTile({4, 1})->hit({1, 0}, 1000, "team1");
    CHECK(tunnel.raysIn(10) >= 96);
    CHECK(tunnel.raysIn(10) == 0);

    // A change of scale alters the reach, so it counts like a movement and costs one round in
    // either direction.
    lamp->setScale({0.2, 0.2}); // the lamp shrinks, as after a teleport
    CHECK(tunnel.raysIn(10) == 96);
    lamp->setScale({1, 1});
    CHECK(tunnel.raysIn(10) == 96);

    lamp->setLightActive(false);
    tunnel.steps(2);
    CHECK(tunnel.shown() == 0);
    lamp->setLightActive(true);
    tunnel.steps(2);
    CHECK(tunnel.shown() == 1);
    // The light is a child of MapLights and not of the lamp, so it has to be removed there once
    // the lamp is gone.
    lamp->free();
    tunnel.steps(2);
    CHECK(tunnel.shown() == 0);
}

TEST_CASE("many moving lamps share a fixed number of rays, and half resolution halves their updates") {
    Tunnel tunnel({"####################", "#..................#", "####################"});
    std::vector<LightLineOfSight*> lamps;
    for (int i = 0; i < 10; ++i) lamps.push_back(tunnel.lamp({4 + i, 1}));
    // All lamps move before the step, so all ten ask for new rays in it. That would be 10 * 96 =
    // 960 rays, but a step casts no more than 240.
    auto move = [&](int count) {
        int rays = 0;
        while (count-- > 0) {
            for (auto lamp : lamps) lamp->setPosition(lamp->position() + Vec2(0.5, 0));
            rays += tunnel.raysIn(1);
        }
        return rays;
    };
    // The first steps let the lamps become visible, as in the test above.
    move(3);
    CHECK(move(1) == 240);
    Options->renderHalfRes = true;
    Data->localEvent("options.changed");
    // No step has run since the last check, so this is still the number at full resolution.
    int before = tunnel.lights->raysCast;
    CHECK(before == 240);
    int seen = 0;
    for (int i = 0; i < 10; ++i) { // in every second step the light must keep its shape
        auto effect = tunnel.lights->child<LightEffect>();
        Vec2 at = effect->position();
        move(1);
        // The effect moves when its light is updated. With updates in every second step, ten steps
        // give five moves.
        seen += effect->position() != at;
    }
    CHECK(seen == 5);
}

TEST_CASE("a glow without shadows follows its owner and ends with it") {
    Tunnel tunnel({"#####", "#...#", "#####"});
    auto owner = tunnel.map->add(make<Node2D>());
    auto glow = owner->add(makeScene<LightPatch>("content/map/lights/Glow"));
    CHECK(!glow->isVisible()); // this glow looks like a white disc unless it is one of the map's lights
    tunnel.lights->addSimpleLight(owner, glow);
    CHECK(glow->isVisible());
    owner->setPosition({30, 100});
    tunnel.steps(2);
    // The glow now hangs below the lights, so it no longer moves or dies with its owner by itself.
    // MapLights has to copy the place and notice the end.
    CHECK(glow->parent() == tunnel.lights);
    // The owner stands at (30, 100) and the glow belongs two units higher. placeOf() turns that
    // place in the map into one among the lights.
    CHECK(glow->position() == tunnel.lights->placeOf({30, 98}));
    owner->free();
    tunnel.steps(3);
    CHECK(tunnel.shown() == 0);
}
