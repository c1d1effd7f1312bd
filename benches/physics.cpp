// Compares a mine of 4,000 tiles and 400 loose bodies with the same mine in the bare physics library.
#include "engine/physics/Physics.h"
#include "benches/Bench.h"
#include "engine/physics/Area.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Shape.h"
#include "engine/physics/TileGrid.h"
#include <box2d/box2d.h>
#include <memory>

namespace {
// The mine has 100 x 50 places, and the cave leaves 50 x 20 of them open: 5,000 - 1,000 = 4,000
// tiles.
constexpr int WIDTH = 100, HEIGHT = 50, LOOSE_BODIES = 400, AREAS = 40, RAYS = 2000, STEPS = 120;
constexpr double TILE = 24, BODY_RADIUS = 4, RAY_LENGTH = 64;
const Recti CAVE(20, 10, 50, 20);

template <class Call> void eachTile(Call call) {
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x)
            if (!CAVE.contains(Vec2i(x, y))) call(Vec2(x, y) * TILE);
}
// Places five rows of 80 bodies near the cave's floor. Body 85 is number 5 in row 1, so it lies 20
// + 70 + 3 = 93 to the right of the cave's first tile and 480 - 80 + 12 = 412 below it. The
// distances of 14 and 12 exceed the diameter of 8, so no bodies overlap at the start.
template <class Call> void eachLoose(Call call) {
    for (int i = 0; i < LOOSE_BODIES; ++i)
        call(Vec2(CAVE.position) * TILE +
             Vec2(20 + i % 80 * 14 + i / 80 * 3, CAVE.size.y * TILE - 80 + i / 80 * 12));
}
template <class Call> void eachRay(Call call) {
    // The dice start again from the same seed on each call, so both worlds get the same rays.
    Random dice(7);
    for (int i = 0; i < RAYS; ++i) {
        Vec2 from = Vec2(CAVE.position) * TILE +
                    Vec2(dice.real(0, CAVE.size.x * TILE - 24), dice.real(0, CAVE.size.y * TILE - 24));
        call(from, from + Vec2::fromAngle(i * TAU / 96) * RAY_LENGTH);
    }
}

struct Ours {
    Program program;
    std::vector<RigidBody*> loose;

    Ours() {
        auto grid = program.root()->add(make<TileGrid>());
        eachTile([&](Vec2 at) {
            auto tile = make<TileBody>();
            tile->setPosition(at);
            grid->add(tile);
        });
        auto drops = program.root()->add(make<Node2D>());
        eachLoose([&](Vec2 at) {
            auto body = make<RigidBody>();
            body->add(make<Shape>())->setCircle(BODY_RADIUS);
            body->setPosition(at);
            body->linearDamping = 0.1;
            drops->add(body);
            loose.push_back(body);
        });
        for (int i = 0; i < AREAS; ++i) {
            auto area = make<Area>();
            area->add(make<Shape>())->setCircle(12);
            // The index i * 400 / 40 picks bodies 0, 10, 20 and so on up to 390. An area reaches
            // three times as far as its body. Bare has no counterpart, so this work counts against
            // Ours.
            loose[size_t(i * LOOSE_BODIES / AREAS)]->add(area);
        }
    }
    void steps(int count) {
        program.enter();
        while (count-- > 0) program.frame(STEP);
    }
    void rays() {
        program.enter();
        Ray ray;
        eachRay([&](Vec2 from, Vec2 to) {
            ray.from = from, ray.to = to;
            physics().cast(ray);
        });
    }
};

struct Bare {
    // Box2D works best with moving bodies of about 0.1 to 10 metres. At this scale a tile is 24 /
    // 32 = 0.75 metres wide and a ball 0.25.
    static constexpr float PIXELS_PER_METRE = 32;
    b2World world{{0, 98 / PIXELS_PER_METRE}};
    std::vector<b2Body*> loose;

    static b2Vec2 units(Vec2 v) { return {v.x / PIXELS_PER_METRE, v.y / PIXELS_PER_METRE}; }
    b2Body* add(b2BodyType type, Vec2 at, const b2Shape& shape) {
        b2BodyDef made;
        made.type = type;
        made.position = units(at);
        made.linearDamping = 0.1f;
        auto body = world.CreateBody(&made);
        // The fixture keeps its own copy of the shape, so one local shape serves for thousands of
        // bodies.
        body->CreateFixture(&shape, 1);
        return body;
    }
    Bare() {
        b2PolygonShape square;
        // SetAsBox takes half the width and height, here 12 / 32 = 0.375, so neighbouring tiles
        // touch without a gap.
        square.SetAsBox(float(TILE / 2 / PIXELS_PER_METRE), float(TILE / 2 / PIXELS_PER_METRE));
        eachTile([&](Vec2 at) { add(b2_staticBody, at, square); });
        b2CircleShape ball;
        ball.m_radius = float(BODY_RADIUS / PIXELS_PER_METRE);
        eachLoose([&](Vec2 at) { loose.push_back(add(b2_dynamicBody, at, ball)); });
    }
    void steps(int count) {
        while (count-- > 0) world.Step(float(STEP), 8, 3);
    }
    void rays() {
        struct : b2RayCastCallback {
            float ReportFixture(b2Fixture*, const b2Vec2&, const b2Vec2&, float share) override {
                // Shortens the ray to this hit, so that whatever is reported later is no farther
                // away. Returning 1 would keep the full length.
                return share;
            }
        } nearest;
        eachRay([&](Vec2 from, Vec2 to) { world.RayCast(&nearest, units(from), units(to)); });
    }
};
} // namespace

BENCH(physics) {
    auto ours = std::make_unique<Ours>();
    auto bare = std::make_unique<Bare>();
    auto compare = [&](const char* name, double mine, double theirs) {
        std::string line = std::string(name) + ", bare " + std::to_string(theirs).substr(0, 5) + " ms";
        atMost(line, mine, "ms", theirs * 1.5);
    };
    // Bodies at rest in the heaps would otherwise fall asleep and cost next to nothing.
    for (auto body : ours->loose) body->setMaySleep(false);
    for (auto body : bare->loose) body->SetSleepingAllowed(false);
    ours->steps(300), bare->steps(300); // until all lie in heaps
    compare("a step, 400 awake", milliseconds([&] { ours->steps(STEPS); }) / STEPS,
            milliseconds([&] { bare->steps(STEPS); }) / STEPS);
    for (auto body : ours->loose) body->setMaySleep(true);
    for (auto body : bare->loose) body->SetSleepingAllowed(true);
    // Box2D lets bodies sleep after they have rested for a while, so these steps must come before
    // the measurement.
    ours->steps(600), bare->steps(600);
    compare("a step, 400 asleep", milliseconds([&] { ours->steps(STEPS); }) / STEPS,
            milliseconds([&] { bare->steps(STEPS); }) / STEPS);
    compare("2000 rays", milliseconds([&] { ours->rays(); }), milliseconds([&] { bare->rays(); }));
}
