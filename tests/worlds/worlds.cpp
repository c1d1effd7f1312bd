// Which ways and points monsters take, and what shots aim at.
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/ProjectileTargets.h"
#include "content/worlds/Worldd.h"
#include "engine/scene/Scene.h"
#include "game/Services.h"
#include "tests/Game.h"

namespace {
struct Beast : Node, Occupant {
    NODE(Beast, Node)
};
REGISTER(Beast, c) {}
struct Land : Game {
    Land() {
        makeServices(*this);
        world = makeScene<Worldd>("content/worlds/world1/World1");
        world->teamId = "team2";
        root()->add(world);
    }
    Worldd* world;
};
} // namespace

TEST_CASE("monsters spread over the ways, and gadgets ask where most have come") {
    Land land;
    auto world = land.world;
    auto paths = world->getPaths("walk_medium", "left");
    REQUIRE(paths.size() == 3);
    auto a = land.root()->add(make<Beast>()), b = land.root()->add(make<Beast>());
    CHECK(world->assignRandomPath("walk_medium", "left", a) == paths[0]);
    world->assignPathOccupation("walk_medium", paths[0], a);
    world->assignPathOccupation("walk_medium", paths[2], b);
    CHECK(world->getPathIndex("walk_medium", "left") == 1);
    CHECK(world->getDefensivePaths("walk_medium", "left") == std::vector{paths[0], paths[2], paths[1]});
    a->died(); // recorded twice, taken off once
    world->assignPathOccupation("walk_medium", paths[1], b);
    world->assignPathOccupation("walk_medium", paths[1], b);
    CHECK(world->getDefensivePaths("walk_medium", "left") == std::vector{paths[1], paths[0], paths[2]});
    CHECK(world->getPathIndex("walk_huge", "left") == -1);
    CHECK(world->getPaths("walk_large", "right").size() == 2);
}

TEST_CASE("a flyer frees its first point when its move ends") {
    Land land;
    auto points = land.world->getFlyerPathProvider();
    auto beast = land.root()->add(make<Beast>());
    Node2D* first = points->assignRandomPoint("left", beast);
    Node2D* second = points->assignRandomPoint("left", beast);
    CHECK(first != second);
    CHECK(points->getPoint(points->getPointIndex(second, "left"), "left") == second);
    CHECK(points->getMarkerFromPoint(first->globalPosition(), "left") == first);
    beast->move_finished();
    for (int i = 0; i < 3; ++i) { // the others, and the one that is free again
        Node2D* next = points->assignRandomPoint("left", beast);
        CHECK(next != second);
    }
    CHECK(points->getPointIndex(first, "right") == -1);
    CHECK(points->getSpawn("fly_low_left_low")->name().starts_with("LeftLowSpawn"));
}

TEST_CASE("only the nearer half of the targets is shot at, by all peers alike") {
    Land land;
    auto targets = make<ProjectileTargets>();
    for (int x : {50, 10, 40, 20, 30}) targets->add(make<Node2D>())->setPosition({double(x), 0});
    land.root()->add(targets);
    std::map<double, int> hits;
    Random here(3), there(3);
    for (int i = 0; i < 2000; ++i) {
        Vec2 target = targets->getStableRandom({}, here);
        REQUIRE(target == targets->getStableRandom({}, there));
        ++hits[target.x];
    }
    REQUIRE(hits.size() == 3);
    CHECK(hits[10] + hits[20] > 3 * hits[30]);
}
