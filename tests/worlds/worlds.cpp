// The lands: the paths and places that their monsters take, the targets of shots, and what players see there.
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/ParallaxBG.h"
#include "content/worlds/ProjectileTargets.h"
#include "content/worlds/Worldd.h"
#include "content/worlds/world7/World7Creatures.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ColourRect.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"
#include "tests/Game.h"
#include <set>

namespace {
// The least thing that can hold a path or a flyer's point: a node that is also an occupant. The
// tests call died() and moveFinished() on it themselves, so they decide when its place becomes
// free.
struct Beast : Node, Occupant {
    NODE(Beast, Node)
};
REGISTER(Beast, c) {}
struct Land : Game {
    explicit Land(int number = 1) {
        makeServices(*this);
        // The number stands twice in the scene's path: 3 gives content/worlds/world3/World3.
        std::string id = std::to_string(number);
        world = makeScene<Worldd>("content/worlds/world" + id + "/World" + id);
        // The team is set before the land enters the tree. The tests below rely on it when they
        // name data such as team2.monsters.wavepresent and slots such as team2-weather-rain.
        world->teamId = "team2";
        root()->add(world);
    }
    Worldd* world;
};
} // namespace

TEST_CASE("monsters spread over the paths, and gadgets can ask which path has most of them") {
    Land land;
    auto world = land.world;
    auto paths = world->getPaths("walk_medium", "left");
    REQUIRE(paths.size() == 3);
    auto a = land.root()->add(make<Beast>()), b = land.root()->add(make<Beast>());
    CHECK(world->assignRandomPath("walk_medium", "left", a) == paths[0]);
    // The random choice has already recorded this monster on the first path, so the paths now
    // count 2, 0 and, with the next line, 1. The emptiest has index 1, and the defensive order
    // runs from the fullest to the emptiest.
    world->assignPathOccupation("walk_medium", paths[0], a);
    world->assignPathOccupation("walk_medium", paths[2], b);
    CHECK(world->getPathIndex("walk_medium", "left") == 1);
    CHECK(world->getDefensivePaths("walk_medium", "left") == std::vector{paths[0], paths[2], paths[1]});
    a->died(); // the monster was recorded twice, but is removed only once
    // After the death the counts are 1, 0, 1, and these two calls make them 1, 2, 1. The first and
    // third path are then equal and keep their order. Had both records of the dead monster gone,
    // the third would come before the first.
    world->assignPathOccupation("walk_medium", paths[1], b);
    world->assignPathOccupation("walk_medium", paths[1], b);
    CHECK(world->getDefensivePaths("walk_medium", "left") == std::vector{paths[1], paths[0], paths[2]});
    // A kind of path that the land doesn't have gives -1 instead of an index.
    CHECK(world->getPathIndex("walk_huge", "left") == -1);
    CHECK(world->getPaths("walk_large", "right").size() == 2);
}

TEST_CASE("a flyer frees its first point when its move ends") {
    Land land;
    auto points = land.world->getFlyerPathProvider();
    auto beast = land.root()->add(make<Beast>());
    Node2D* first = points->assignRandomPoint("left", beast);
    // The same flyer asks again while it still holds its first point, so it must get another one.
    Node2D* second = points->assignRandomPoint("left", beast);
    CHECK(first != second);
    // A point leads to its index and back, and its position alone is enough to find it again.
    CHECK(points->getPoint(points->getPointIndex(second, "left"), "left") == second);
    CHECK(points->getMarkerFromPoint(first->globalPosition(), "left") == first);
    beast->moveFinished();
    for (int i = 0; i < 3; ++i) { // takes the other places, and the one that is free again
        Node2D* next = points->assignRandomPoint("left", beast);
        CHECK(next != second);
    }
    // Points are looked up on one side only, so a point of the left is unknown on the right.
    CHECK(points->getPointIndex(first, "right") == -1);
    CHECK(points->getSpawn("fly_low_left_low")->name().starts_with("LeftLowSpawn"));
}

TEST_CASE("a flyer that dies on its way leaves its point to others") {
    Land land;
    auto points = land.world->getFlyerPathProvider();
    auto victim = land.root()->add(make<Beast>()), next = land.root()->add(make<Beast>());
    Node2D* point = points->assignRandomPoint("left", victim);
    points->assignPointOccupation(point, victim);
    // The flyer is deleted without any call to died() or moveFinished() from the test, so its
    // deletion alone has to free the point.
    victim->freeNow();
    land.steps(1);
    std::set<Node2D*> taken;
    // The set counts different points: if one were given out twice, or the dead flyer's point
    // stayed taken, four draws would not give four.
    for (int i = 0; i < 4; ++i) taken.insert(points->assignRandomPoint("left", next));
    CHECK(taken.size() == 4);
}

TEST_CASE("only the nearer half of the targets is shot at, by all peers alike") {
    Land land;
    auto targets = make<ProjectileTargets>();
    // The distances are out of order, so the nearer half can't be found by taking the first
    // children.
    for (int x : {50, 10, 40, 20, 30}) targets->add(make<Node2D>())->setPosition({double(x), 0});
    land.root()->add(targets);
    std::map<double, int> hits;
    // Two generators with the same seed stand for two peers. They stay equal only if each shot
    // draws from them in the same way.
    Random here(3), there(3);
    for (int i = 0; i < 2000; ++i) {
        Vec2 target = targets->getStableRandom({}, here);
        REQUIRE(target == targets->getStableRandom({}, there));
        ++hits[target.x];
    }
    REQUIRE(hits.size() == 3);
    // Half of five targets is rounded up to three: 10, 20 and 30. The last of them must get fewer
    // than 500 of the 2000 shots; an even draw would give it about 667.
    CHECK(hits[10] + hits[20] > 3 * hits[30]);
}

TEST_CASE("every land has paths to the Kolv, places for flyers and weather, and its own pictures") {
    for (int number = 1; number <= 7; ++number) {
        CAPTURE(number);
        Land land(number);
        for (auto [kind, ways] : {std::pair{"walk_medium", 3}, {"walk_large", 2}})
            for (int side : {-1, 1}) {
                // Multiplying by the side lets one comparison serve both: a left path that starts
                // at -800 counts as 800.
                auto paths = land.world->getPaths(kind, side < 0 ? "left" : "right");
                CHECK(int(paths.size()) == ways);
                for (Path* path : paths) {
                    CHECK(path->curve->at(0).x * side >= 720);
                    // near enough to hit the Kolv
                    CHECK(path->curve->at(path->curve->length()).x * side < 88);
                }
            }
        auto flyers = land.world->getFlyerPathProvider();
        for (auto side : {"left", "right", "center", "left_low", "right_low", "left_high", "right_high"})
            CHECK(flyers->getRandomPoint(side));
        for (auto spawn : {"fly_top_corner_left", "fly_top_corner_right", "fly_high_left", "fly_high_right",
                           "fly_low_left", "fly_low_right", "fly_top_center"})
            CHECK(flyers->getSpawn(spawn));
        auto view = land.world->createNewParallaxBG();
        land.root()->add(view);
        for (auto slot : {"fognear", "fogfar", "lightning", "meteor", "rain", "snowfar", "spores",
                          "windstorm", "windstormfar"})
            CHECK_MESSAGE(view->hasWeatherSlot("team2-weather-" + std::string(slot)), slot);
        // A set holds each picture once, however many layers show it, and sorts the paths. So the
        // check for the land's number looks at the alphabetically first one.
        std::set<std::string> pictures;
        for (auto& layer : view->children())
            if (auto sprite = as<Sprite>(layer.get()); sprite && sprite->texture())
                pictures.insert(sprite->texture()->path());
        CHECK(pictures.size() == 6);
        CHECK(pictures.begin()->find("world" + std::to_string(number)) != std::string::npos);
    }
}

TEST_CASE("while monsters come the sides of a land are dark: nobody sees them appear") {
    Land land;
    auto dark = land.world->child<Node2D>("Gloom");
    for (bool wave : {true, false}) {
        // The flag is compared with the opacity as 1 or 0: fully dark during the wave and fully
        // clear after it. The 2.1 seconds leave time for the change.
        Data->apply("team2.monsters.wavepresent", wave);
        land.seconds(2.1);
        CHECK(dark->opacity() == wave);
    }
    land.world->bringNearer("left", 500); // another land lies beside this one
    land.steps(1);
    // Only the side with the neighbour loses its outer darkness; the right side must keep its own.
    CHECK_FALSE(dark->child("FarLeft"));
    for (auto& strip : dark->children())
        if (auto sprite = as<Sprite>(strip.get())) CHECK(sprite->position().x > -700);
    CHECK(dark->child("FarRight"));
}

TEST_CASE("monsters that start nearer to the Kolv never walk away from it") {
    constexpr double REACH = 240;
    Land land;
    land.world->bringNearer("right", REACH);
    for (auto kind : {"walk_medium", "walk_large"})
        for (Path* path : land.world->getPaths(kind, "right")) {
            CHECK(path->curve->at(0).x == REACH);
            // Samples the path every 5 units. On the right side a negative x direction leads
            // towards the middle, so even a short bend outwards would fail.
            for (double way = 0; way < path->curve->length(); way += 5)
                CHECK(path->curve->direction(way).x < 0);
        }
}

TEST_CASE("a player who switches backgrounds off sees a plain sky in the land's own colour") {
    Land land(2);
    Style->setPalette("palette_2_1");
    Options->disableWorldBackgrounds = true;
    // The option is written straight into its field, so this event is what tells the land to look
    // at it again.
    Data->localEvent("options.changed");
    auto plain = land.world->descendant<ColourRect>("SimpleBackground");
    CHECK(plain->isVisible());
    CHECK(plain->colour == Style->getColor({4, 10}));
    CHECK_FALSE(plain->material()); // a material would map the colour a second time
}

TEST_CASE("creatures and clouds that leave a land on one side come back on the other") {
    Game game;
    // The comma makes the helper return the node itself, with its own type, after it has been
    // placed. The height of 5 shows later that a jump changes only x.
    auto at = [&](auto* node, double x) { return game.root()->add(node)->setPosition({x, 5}), node; };
    // Both start 0.1 before their limit, at 800 and at -350, so that a single step carries them
    // across.
    auto right = at(make<World7SmallCreature>(), 799.9), left = at(make<World7SmallCreature>(), -349.9);
    left->leftToRight = false, left->speed = -25;
    auto whale = at(make<World7BigCreature>(), 774);
    auto strip = at(make<World7Cloudmove>(), -1299.99);
    game.steps(1);
    CHECK(right->position() == Vec2(-350, 5));
    CHECK(left->position() == Vec2(800, 5));
    CHECK(strip->position().x == doctest::Approx(0).epsilon(0.1));
    // The game step above has left the big one at 774. Each call moves it by 25: to 799, which is
    // still inside, and then past 800, so it starts again at -350.
    whale->advancePosition();
    CHECK(whale->position().x == 799);
    whale->advancePosition();
    CHECK(whale->position().x == -350);
}

TEST_CASE("the couch at the landing place is only there in runs with monsters, and gone with the crash") {
    Land land;
    land.steps(1);
    CHECK_FALSE(land.world->descendant("Couchgag"));
    // The limit is added before the second land is built, as that land is the one expected to have
    // the couch.
    GameWorld->upgradeLimits.push_back("team1.hostile");
    auto world = land.root()->add(makeScene<Worldd>("content/worlds/world2/World2"));
    land.steps(1);
    CHECK(world->descendant("Couchgag"));
    world->kolvImpact();
    land.steps(1);
    CHECK_FALSE(world->descendant("Couchgag"));
}
