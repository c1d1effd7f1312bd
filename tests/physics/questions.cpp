// Casting rays and balls, and finding what overlaps a shape.
#include "engine/scene/Scene.h"
#include "tests/io/temporary.h"
#include "tests/physics/Scenery.h"

TEST_CASE("a ray names the tile that it hits, and the tile where it starts only if asked to") {
    Game game;
    auto grid = mine({"##..##", //
                      "######"});
    struct Case {
        Vec2 from, to;
        bool fromInside;
        Vec2i cell; // the cell that is hit; (-1, -1): none
        Vec2 point, normal;
    };
    const Vec2i NONE(-1, -1);
    // The gap between the upper tiles reaches from x = 36 to 84, and the lower row begins at y =
    // 12. The second ray, for example, meets x = 36 after 24 of its 110 pixels to the left, so y
    // is 24 / 110 = 0.22. A miss gives the end of the ray as its point and a zero normal. The
    // normal is also zero if the tile around the start counts, as no surface was crossed.
    for (auto& each : {
             Case{{60, 0}, {200, 0}, false, {4, 0}, {84, 0}, {-1, 0}},
             Case{{60, 0}, {-50, 1}, false, {1, 0}, {36, 0.22}, {1, 0}},
             Case{{60, 0}, {61, 50}, false, {3, 1}, {60.24, 12}, {0, -1}},
             Case{{60, 0}, {83.9, 0}, false, NONE, {83.9, 0}, {}},
             Case{{60, 0}, {84.1, 0}, false, {4, 0}, {84, 0}, {-1, 0}},
             Case{{96, 0}, {60, 0}, false, NONE, {60, 0}, {}},  // starts inside a tile, which doesn't count
             Case{{96, 0}, {60, 0}, true, {4, 0}, {96, 0}, {}}, // starts inside a tile, which counts
             Case{{96, 0}, {96, 20}, false, {4, 1}, {96, 12}, {0, -1}}, // from one tile into the next
             Case{{60, -5000}, {60, 5000}, false, {3, 1}, {60, 12}, {0, -1}},
             Case{{84, 0}, {90, 0}, false, {4, 0}, {84, 0}, {-1, 0}}, // starts on the surface of a tile
             Case{{36, 0}, {30, 0}, false, {1, 0}, {36, 0}, {1, 0}},
             Case{{60, 0}, {60, 0}, false, NONE, {60, 0}, {}},
             Case{{96, 0}, {96, 0}, true, {4, 0}, {96, 0}, {}},
         }) {
        INFO(each.from.x, " ", each.from.y, " to ", each.to.x, " ", each.to.y);
        auto hit = physics().cast({.from = each.from, .to = each.to, .fromInside = each.fromInside});
        CHECK(hit.object == (each.cell == NONE ? nullptr : grid->tile(each.cell)));
        CHECK(hit.point.distanceTo(each.point) < 0.01);
        CHECK(hit.normal == each.normal);
    }
    // A tile that is switched off no longer stops rays, so the same ray goes on to the tile behind
    // it.
    grid->tile({4, 0})->setOff(true);
    CHECK(physics().cast({.from = {60, 0}, .to = {200, 0}}).object == grid->tile({5, 0}));
}

TEST_CASE("rays and balls hit the nearest shape of their mask, even if it is rotated or mirrored") {
    Game game;
    auto box = place<FixedBody>(Form::rectangle({10, 2}), {50, 0});
    // The turn makes the box narrow and tall: it now covers x from 48 to 52 and y from -10 to 10.
    box->setRotation(90 * DEGREE);
    auto disc = place<Area>(Form::circle(5), {20, 0});
    auto pill = place<MovedBody>(Form::capsule(3, 20), {80, 0});
    pill->setLayers(layerBit(7));
    // A roof with a wall at its right end. It is mirrored, so the wall is on the left.
    auto roof =
        place<FixedBody>(Form::polygon({{0, 0}, {40, 0}, {40, 30}, {30, 30}, {30, 10}, {0, 10}}), {0, 100});
    // Mirrored, the wall covers x from -40 to -30 and reaches down to y = 130, while the rest of
    // the roof ends at y = 110. The two upward rays below tell these parts apart. If the hollow
    // under the roof were filled up to a convex outline, the ray at x = -15 would stop too early,
    // at about y = 120.
    roof->setScale({-1, 1});

    Ray ray{.from = {0, 0}, .to = {100, 0}};
    auto hit = physics().cast(ray);
    CHECK(hit.object == box);
    CHECK(hit.id() == box->id());
    CHECK(hit.point.distanceTo({48, 0}) < 0.001);
    CHECK(hit.normal.distanceTo({-1, 0}) < 0.001);
    // The share is the part of the way up to the hit: 48 of 100 pixels.
    CHECK(hit.share == doctest::Approx(0.48));
    // Areas are passed unless the ray asks for them. The disc at x = 20 is nearer than the box,
    // but it didn't stop the ray above.
    ray.areas = true;
    CHECK(physics().cast(ray).object == disc);
    // Without the box and the disc, the ray reaches the pill, whose radius of 3 puts its side at x
    // = 80 - 3 = 77.
    ray.areas = false, ray.except = {box->id()};
    CHECK(physics().cast(ray).point.distanceTo({77, 0}) < 0.001);
    // The box may be hit again, but it isn't in layer 7, so the ray passes it because of the mask
    // alone.
    ray.mask = layerBit(7), ray.except = {};
    CHECK(physics().cast(ray).object == pill);

    CHECK(physics().cast({.from = {-35, 200}, .to = {-35, 90}}).point.distanceTo({-35, 130}) < 0.01);
    CHECK(physics().cast({.from = {-15, 200}, .to = {-15, 90}}).point.distanceTo({-15, 110}) < 0.01);

    // A ball with a radius of 3 touches the corner of a box beside its way. Another one, 1.1 pixels farther
    // away, passes it.
    auto touch = physics().cast({.from = {0, 12}, .to = {100, 12}, .radius = 3, .mask = 1});
    CHECK(touch.object == box);
    CHECK(touch.point.distanceTo({48, 10}) < 0.01);
    // The share belongs to the centre of the ball, the point to the spot it touches. The centre
    // passes 2 pixels below the corner (48, 10), so it touches at a distance of 3 when it is
    // sqrt(9 - 4) = sqrt(5) pixels before x = 48.
    CHECK(touch.share * 100 == doctest::Approx(48 - std::sqrt(5)));
    CHECK_FALSE(physics().cast({.from = {0, 13.1}, .to = {100, 13.1}, .radius = 3, .mask = 1}));
}

TEST_CASE("a search finds the tiles that overlap a ball, up to a limit") {
    Game game;
    mine({"###", "###", "###"});
    // The ball sits in the centre of the middle tile, 12 pixels from each side. A radius of 11
    // stays inside. One of 12.5 also reaches the four neighbours at the sides, but not those at
    // the corners, which are 17 pixels away.
    CHECK(physics().overlapping({.from = {24, 24}, .radius = 11}).size() == 1);
    CHECK(physics().overlapping({.from = {24, 24}, .radius = 12.5}).size() == 5);
    CHECK(physics().overlapping({.from = {24, 24}, .radius = 12.5}, 2).size() == 2);
    CHECK(physics().overlapping({.from = {24, 24}, .radius = 12.5, .mask = 2}).empty());
}

TEST_CASE("a ray node looks once a step, passes through its owner, and forgets deleted bodies") {
    Game game;
    auto right = place<FixedBody>(Form::circle(5), {40, 0}),
         below = place<FixedBody>(Form::circle(5), {0, 40});
    auto player = place<MovedBody>(Form::circle(5), {0, 0});
    auto ray = player->add(make<RayNode>());
    ray->target = {50, 0};
    // The ray starts in the middle of its own player. Even with this flag it must not report that
    // player.
    ray->fromInside = true;
    game.steps(1);
    CHECK(ray->object() == right);
    player->setRotation(90 * DEGREE);
    // The node keeps the answer of the last step, so the turn doesn't show here yet. Only
    // castNow() looks along the new direction at once.
    CHECK(ray->object() == right);
    CHECK(ray->castNow().object == below);
    game.steps(1);
    CHECK(ray->point().distanceTo({0, 35}) < 0.01);
    below->free();
    game.steps(1);
    CHECK(ray->object() == nullptr);
    ray->setOff(true);
    CHECK_FALSE(ray->hit());
}

TEST_CASE("scene files set the shapes and layers of a body, and a copy has them too") {
    // Declared before the program, the folder outlives it.
    TemporaryFolder place;
    Folder(place.path).writeText("Beast.yaml", R"(
class: Area
layers: [BEASTS, 9]
mask: [2]
children:
  Walk: { class: Shape, rect: [20, 12], position: [0, -12] }
  Bite: { class: Shape, circle: 4, off: true }
  Tail: { class: Shape, polygon: [[0, 0], [10, 0], [0, 10]] }
  Pill: { class: Shape, form: { capsule: [4, 20] } }
)");
    Program program({.files = {.game = Folder(place.path, true)}});
    constexpr std::pair<std::string_view, int> NAMES[] = {{"DROPS", 2}, {"BEASTS", 8}};
    // The names have to be known before the scene is made, as its file writes layer 8 as BEASTS.
    physics().layerNames = NAMES;
    auto beast = makeScene<Area>("Beast");
    REQUIRE(beast);
    for (auto each : {beast, as<Area>(copyOf(beast))}) {
        CHECK(each->layers() == (layerBit(8) | layerBit(9)));
        CHECK(each->mask() == layerBit(2));
        // A scene file gives the full size of a rectangle, here 20 by 12, unlike Form::rectangle,
        // which takes half of it.
        CHECK(each->child<Shape>("Walk")->halfSize() == Vec2(10, 6));
        CHECK(each->child<Shape>("Walk")->form().kind == Form::Kind::Rectangle);
        CHECK(each->child<Shape>("Bite")->radius() == 4);
        CHECK(each->child<Shape>("Bite")->isOff());
        CHECK(each->child<Shape>("Tail")->polygon().size() == 3);
        CHECK(each->child<Shape>("Pill")->form().kind == Form::Kind::Capsule);
    }
    // One bad entry spoils the whole list, even beside a good one: a name that isn't known, or a
    // number outside the range, such as 33 or 0.
    for (auto unknown : {List{"BEAST"}, List{"BEASTS", 33}, List{0}}) CHECK_FALSE(fits<LayerSet>(unknown));
}
