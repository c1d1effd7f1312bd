/*
 * Runs a particle emitter through simulated time and checks how many particles live, where they
 * are drawn and when the emitter reports its end. Sparks hangs the emitter below a holder that can
 * be moved and turned, and counts the `finished` signals; places() draws into a Record and turns
 * the recorded corners back into world positions. Steps within a test build on each other, since
 * the clock and the living particles carry over.
 */
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "tests/Game.h"
#include "tests/io/temporary.h"
#include "tests/sprites/Record.h"

namespace {
struct Sparks {
    Game game;
    Node2D* holder = game.root()->add(make<Node2D>());
    Particles* sparks = holder->add(make<Particles>());
    int ends = 0;

    Sparks() {
        // The checks count on a lifetime of one second: ten particles then mean a birth every 0.1
        // seconds. Without spread and with equal speed limits, all of them fly the same way at 60
        // units a second.
        sparks->amount = 10;
        sparks->settings.own() = {.spread = 0, .speed = {60, 60}};
        sparks->finished.connect(sparks, [this] { ++ends; });
    }
    ParticleSettings& settings() { return sparks->settings.own(); }
    // The middle of each particle in the world, the oldest first.
    std::vector<Vec2> places() {
        Record canvas;
        canvas.item = sparks->globalTransform();
        sparks->draw(canvas);
        Transform world = canvas.item * canvas.extra;
        // Each particle has four corners in a row. Corners 0 and 2 lie opposite each other, so
        // half their sum is the middle at any size or rotation.
        std::vector<Vec2> middles;
        for (auto& call : canvas.calls)
            for (size_t i = 0; i < call.corners.size(); i += 4)
                middles.push_back(
                    world.toOuter((call.corners[i].position + call.corners[i + 2].position) / 2));
        return middles;
    }
};
} // namespace

TEST_CASE("an emitter keeps its number of particles, and lets them finish once it is switched off") {
    Sparks s;
    s.game.seconds(0.5);
    CHECK(s.sparks->count() == 5);
    // After 3.05 seconds in total the oldest particle has flown for 0.95 seconds, 60 * 0.95 = 57
    // units. Neighbours are 0.1 seconds apart, which makes 6 units.
    s.game.seconds(2.55);
    CHECK(s.sparks->count() == 10);
    auto places = s.places();
    // the particles are spread evenly along their way
    CHECK(places.front().x == doctest::Approx(57).epsilon(0.05));
    CHECK(places[4].x - places[5].x == doctest::Approx(6).epsilon(0.01));

    s.sparks->share = 0.5;
    s.game.seconds(2);
    CHECK(s.sparks->count() == 5);

    s.sparks->setEmitting(false);
    CHECK_FALSE(s.sparks->isEmitting());
    s.game.seconds(0.5);
    CHECK(s.sparks->count() > 0);
    CHECK(s.ends == 0);
    // 1.1 seconds after the switch even the last particle has outlived its second. The signal
    // comes then, and only once.
    s.game.seconds(0.6);
    CHECK(s.ends == 1);
    s.game.seconds(3);
    CHECK(s.ends == 1);
}

TEST_CASE("a burst ends by itself, and can be told to begin anew") {
    Sparks s;
    s.sparks->oneShot = true;
    s.sparks->explosiveness = 1;
    s.game.frame(0.1);
    CHECK(s.sparks->count() == 10);
    s.game.frame(0.8);
    CHECK(s.sparks->isEmitting()); // a burst lasts until its last particle is gone
    s.game.frame(0.2);
    CHECK(s.sparks->count() == 0);
    CHECK_FALSE(s.sparks->isEmitting());
    CHECK(s.ends == 1);

    s.sparks->setEmitting(true);
    s.game.frame(0.1);
    s.sparks->amount = 3;
    s.settings().speed = {0, 0};
    s.sparks->restart();
    s.game.frame(0.1);
    CHECK(s.sparks->count() == 13); // old particles fly on
    // Neither restart() nor clear() reports an end: the bursts broken off here leave `ends` at 1
    // until the last burst has run out.
    s.sparks->clear();
    s.sparks->restart();
    s.game.frame(0.1);
    CHECK(s.places() == std::vector<Vec2>(3));
    s.game.frame(30); // as when the machine slept
    CHECK(s.ends == 2);

    s.sparks->setEmitting(true);
    s.sparks->setEmitting(false); // no burst had begun, so none ends
    s.game.frame(5);
    CHECK(s.ends == 2);
}

TEST_CASE("particles stay in the world or move along, and lie evenly behind a fast emitter") {
    Sparks s;
    s.settings().speed = {0, 0};
    s.sparks->lifetime = 0.2; // a new particle every 0.02 seconds
    s.holder->setRotation(PI / 2);
    for (int i = 0; i < 4; ++i) {
        // 50 units in 0.05 seconds make 20 units in the 0.02 seconds between two births, so births
        // have to be spread between the holder's old and new place.
        s.holder->setPosition({i * 50.0, 7});
        s.game.frame(0.05);
    }
    auto places = s.places();
    REQUIRE(places.size() == 10);
    for (size_t i = 3; i < 10; ++i) CHECK(nearly(places[i], places[i - 1] + Vec2(20, 0)));
    CHECK(places.back().y == 7);
    CHECK(s.sparks->globalTransform().toOuter(*s.sparks->extent()).grown(0.1).contains(places[0]));

    s.sparks->movesAlong = true;
    s.sparks->clear();
    s.sparks->restart();
    s.game.frame(0.05);
    // No frame follows this move, so drawing alone has to take the particles along.
    s.holder->setPosition({500, 0});
    CHECK(s.places() == std::vector<Vec2>(3, {500, 0}));
}

TEST_CASE("settings steer where particles begin, fly and what they look like") {
    Sparks s;
    s.sparks->explosiveness = 1;
    s.sparks->oneShot = true;
    s.sparks->amount = 200;
    s.sparks->lifetime = 10;
    // Replaces the settings before the new burst begins. Many small frames keep the error of
    // stepwise movement within the tolerances below.
    auto after = [&](double seconds, ParticleSettings settings) {
        settings.spread = 0;
        s.settings() = settings;
        s.sparks->clear();
        s.sparks->restart();
        for (int i = 0; i < 100; ++i) s.game.frame(seconds / 100);
        return s.places();
    };
    using Shape = ParticleSettings::Shape;
    for (Vec2 p : after(0.01, {.shape = Shape::Box, .centre = {50, 0}, .extents = {4, 30}}))
        CHECK(Rect(46, -30, 8, 60).contains(p));
    for (Vec2 p : after(0.01, {.shape = Shape::Ring, .radius = 20, .innerRadius = 18}))
        CHECK(p.length() == doctest::Approx(19).epsilon(0.06));
    CHECK(after(1, {.direction = {0, -3}, .speed = {10, 10}, .gravity = {20, 0}})[0].x ==
          doctest::Approx(10).epsilon(0.02));
    // Braking by 10 a second stops a speed of 10 after one second and 5 units. In the two seconds
    // that remain the particle must not fly backwards.
    CHECK(after(3, {.speed = {10, 10}, .damping = {10, 10}})[0].x == doctest::Approx(5).epsilon(0.04));
    // 1 * 2 units from the speed and 10 * 2 * 2 / 2 from the acceleration make 22.
    CHECK(after(2, {.speed = {1, 1}, .radial = {10, 10}})[0].x == doctest::Approx(22).epsilon(0.02));
    CHECK(after(0.5, {.speed = {10, 10}, .tangential = {10, 10}})[0].y > 0.5); // clockwise

    // A picture turns to dust: each visible pixel becomes a particle of its colour.
    Image image(6, 4);
    image.fill({3, 0, 2, 4}, {1, 0, 0, 1});
    ParticleSettings dust;
    dust.setSpots(image, {2, 0, 4, 4}, true);
    REQUIRE(dust.spots.size() == 8);
    s.sparks->amount = 8;
    auto places = after(0.01, dust);
    // Sorts by column, then by row, as y only runs from -2 to 1. Equal places would end up side by
    // side, so adjacent_find shows that each pixel is used once.
    std::ranges::sort(places, {}, [](Vec2 p) { return p.x * 10 + p.y; });
    CHECK(places.front() == Vec2(0, -2));
    CHECK(places.back() == Vec2(1, 1));
    CHECK(std::ranges::adjacent_find(places) == places.end());
    Record canvas;
    s.sparks->draw(canvas);
    CHECK(canvas.calls.at(0).corners[0].colour == Colour(1, 0, 0));
}

TEST_CASE("scenes share the particle settings of a file until one of them changes its own copy") {
    TemporaryFolder place;
    Folder out(place.path);
    out.writeText("dust.yaml",
                  "speed: [5, 9]\nshape: ring\nscaleCurve: { 0: 1, 1: 0 }\nramp: ['#ff0000', '#0000ff']\n");
    out.writeText("Dust.yaml", "class: Particles\namount: 3\nemitting: false\nsettings: dust\n");
    out.writeText("Odd.yaml", "class: Particles\nsettings: { sped: 3, shape: cube, speed: 3 }\n");
    Program program({.files = {.game = Folder(place.path, true)}});
    program.log.listen([](auto, auto) {}, true);

    auto one = makeScene<Particles>("Dust"), other = makeScene<Particles>("Dust");
    REQUIRE(one);
    CHECK_FALSE(one->isEmitting());
    CHECK(one->settings == other->settings);
    CHECK(one->settings->speed == ParticleSettings::Between{5, 9});
    CHECK(one->settings->ramp.at(0.5) == Colour(0.5, 0, 0.5));
    CHECK(one->settings->scaleCurve.at(1) == 0);
    one->settings.own().colour = Colour::BLACK;
    CHECK(other->settings->colour == Colour::WHITE);

    CHECK(program.log.errors() == 0);
    // The unknown name and the unknown shape cost one error each, and the valid speed is still
    // read. A single number also sets the upper limit.
    CHECK(makeScene<Particles>("Odd")->settings->speed.high == 3);
    CHECK(program.log.errors() == 2);
}

TEST_CASE("particles don't use up the program's random numbers") {
    Sparks s;
    Random before = s.game.random;
    s.game.seconds(1);
    CHECK(s.game.random.state() == before.state());
}
