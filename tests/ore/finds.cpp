// Drops that do something: seeds, eggs, treats, spores and packs.
#include "content/drop/egg/Egg.h"
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/drop/seed/Seed.h"
#include "content/drop/treat/Treat.h"
#include "content/kolv/shredder/Shredder.h"
#include "engine/physics/Shape.h"
#include "tests/ore/Shaft.h"
#include <set>

namespace {
// Spawns drops on machine 0, lets some seconds pass and checks what became of them, often on a
// client's copy as well. A copy is found by its UID, since the machines have separate drop systems
// and pointers from one mean nothing on another. That is why the tests note a UID before they
// switch, and choose machine 0 again after a wait. The room is 11 signs wide, so x runs from -5 to
// 5, with open cells from -4 to 4 in rows 1 and 2.
const std::vector<std::string> ROOM{"#####.#####", "#.........#", "#.........#", "#i#######w#",
                                    "###########"};

// Spawns on the current machine and stops the test if the drop isn't of the wanted type, so
// callers can use the result without a check. An empty list of carriers leaves the drop loose.
template <class T = Carryable>
T* drop(const std::string& type, Vec2 at, std::vector<std::string> carriers = {}) {
    auto made = as<T>(
        Level->drops->networkSpawn({.type = type, .position = at, .team = "team1", .carriers = carriers}));
    REQUIRE(made);
    return made;
}
struct Robot : Node, LuredByTreats { // follows treats, as drillbots do
    NODE(Robot, Node)
public:
    // A set, so that two treats with the same carrier count as one arrow.
    std::set<Tarrow*> arrows;
    void showNavigationArrow(Tarrow* tarrow) override { arrows.insert(tarrow); }
    void hideNavigationArrow(Tarrow* tarrow) override { arrows.erase(tarrow); }
};
REGISTER(Robot, c) {}
} // namespace

TEST_CASE("seeds let go in one place take root on tiles of their own") {
    Shaft mine(ROOM, 1);
    // The offsets run from (-4, 0) to (4, -16), so all five seeds fall close together and compete
    // for the same ground.
    for (int i = 0; i < 5; ++i) drop("seed", Shaft::at({0, 1}) + Vec2(i * 2 - 4, -i * 4));
    mine.seconds(15);
    mine.on(0);
    std::set<Vec2i> tiles;
    for (Seed* seed : Shaft::loose<Seed>()) {
        CHECK(seed->phase == Seed::Phase::Rooted);
        REQUIRE(seed->tile());
        CHECK(std::abs(seed->globalPosition().x - Shaft::at(*seed->tile()).x) < 1.1);
        tiles.insert(*seed->tile());
    }
    // Equal tiles would merge in the set, so five entries mean that no two seeds share one.
    CHECK(tiles.size() == 5);
    // These are plain values taken from machine 0, to be compared with the copy once machine 1 is
    // current.
    int uid = Shaft::loose<Seed>()[0]->UID;
    Vec2i tile = *Shaft::loose<Seed>()[0]->tile();
    Vec2 place = Shaft::loose<Seed>()[0]->position();
    mine.on(1);
    auto copy = as<Seed>(Level->drops->getDrop(uid));
    REQUIRE(copy);
    CHECK(copy->phase == Seed::Phase::Rooted);
    CHECK(copy->position().distanceTo(place) < 0.1);

    mine.on(0); // a seed that is picked up again no longer reserves its tile
    CHECK(Seed::isSeeded("team1", tile));
    Level->drops->networkPickup(Level->drops->getDrop(uid), "player1");
    mine.steps(5);
    mine.on(0);
    CHECK_FALSE(Seed::isSeeded("team1", tile));
    // A rooted seed is frozen, and it must be let loose again or it couldn't move with its
    // carrier.
    CHECK_FALSE(as<Seed>(Level->drops->getDrop(uid))->isFrozen());
}

TEST_CASE("an egg that came home stands still, and hatches once nobody is near") {
    Crew crew(1);
    crew.on(0);
    // The one pet that can be unlocked is unlocked already, and in that case the egg is expected
    // to give pet8.
    GameWorld->unlockablePets = {"pet1"}, GameWorld->unlockedPets = {"pet1"};
    std::string hatched = "nobody";
    Vec2 home = as<Node2D>(Crew::kolv()->getDropTarget("egg"))->globalPosition();
    auto egg = drop<Egg>("egg", home + Vec2(0, -8));
    egg->petAdded.connect(egg, [&](const std::string& pet) { hatched = pet; });
    int uid = egg->UID;
    crew.seconds(4);
    CHECK(egg->phase == Egg::Phase::Warm);
    CHECK(egg->isFrozen());
    // The second player is far away from the start, so the first one alone keeps the egg from
    // hatching.
    for (size_t i : {0, 1})
        crew.on(i), Crew::tarrow(0)->setPosition({0, 100}), Crew::tarrow(1)->setPosition({0, 900});
    // This wait is longer than the egg needs. Once the first player is away too, five steps are
    // enough for it to hatch.
    crew.seconds(51);
    CHECK(egg->phase == Egg::Phase::Warm); // the egg doesn't hatch while a player is near
    crew.on(0);
    Crew::tarrow(0)->setPosition({0, 900});
    crew.steps(5);
    CHECK(hatched == "pet8");
    crew.on(1);
    auto copy = as<Egg>(Level->drops->getDrop(uid));
    REQUIRE(copy);
    CHECK(copy->phase == Egg::Phase::Broken);
    CHECK(copy->independent);
}

TEST_CASE("two eggs at home stand beside each other, on all machines") {
    Crew crew(1);
    crew.on(0);
    Vec2 home = as<Node2D>(Crew::kolv()->getDropTarget("egg"))->globalPosition();
    int uids[2];
    // The first egg has 5 s to settle before the second one is dropped at the same point and has
    // to find room beside it.
    for (int& uid : uids) uid = drop<Egg>("egg", home + Vec2(0, -8))->UID, crew.seconds(5), crew.on(0);
    for (size_t i : {0, 1}) {
        crew.on(i);
        Carryable *first = Level->drops->getDrop(uids[0]), *second = Level->drops->getDrop(uids[1]);
        CHECK(first->position().distanceTo(second->position()) > 8);
    }
}

TEST_CASE("treats guide drillbots to their carrier until the last treat is put down") {
    Shaft mine(ROOM);
    Data->apply("team1.drillbot.buffguidance", true);
    auto robot = tree().root()->add(make<Robot>());
    robot->join("team1-drillbots");
    std::vector<Treat*> treats;
    for (int i : {0, 1}) treats.push_back(drop<Treat>("treat", Shaft::at({i, 2}), {"player1"}));
    mine.steps(5);
    CHECK(robot->arrows == std::set{Crew::tarrow(0)});
    Level->drops->networkDrop(treats[0], "player1");
    mine.steps(5);
    // The second treat is still carried, so putting down the first one must not take the arrow
    // away.
    CHECK(robot->arrows.size() == 1);
    Level->drops->networkDrop(treats[1], "player1");
    mine.steps(5);
    CHECK(robot->arrows.empty());
}

TEST_CASE("a dropped spore grows on one bare tile, even on the wall that it touches") {
    Shaft mine(ROOM, 1);
    Vec2 wall = Shaft::at({-4, 2}) + Vec2(-6.5, 0); // so that the spore touches the wall on its left
    // The first pass has a carrier and the second has none. The first ends by removing its spore,
    // so the second finds the same wall still bare.
    for (std::string carrier : {"player1", ""}) {
        auto spore = drop("spore", wall, carrier.empty() ? std::vector<std::string>{} : std::vector{carrier});
        int uid = spore->UID;
        mine.seconds(1);
        mine.on(0);
        if (!carrier.empty()) {
            // the spore doesn't grow while somebody holds it
            CHECK_FALSE(Level->map->getTile({-5, 2})->hasTileOverlay());
            Level->drops->networkFreeDrop(uid);
            mine.steps(3);
            mine.on(0);
            continue;
        }
        CHECK_FALSE(Level->drops->hasDrop(uid));
        for (size_t i : {0, 1}) {
            mine.on(i);
            int covered = 0;
            // These are the wall, the floor and the corner around the spore. Any of them may be
            // covered, but the sum must be 1 on both machines.
            for (Vec2i cell : {Vec2i(-5, 2), {-4, 3}, {-5, 3}})
                covered += Level->map->getTile(cell) &&
                           Level->map->getTile(cell)->isTileOverlayType(TILE_OVERLAY_MYZEL);
            CHECK(covered == 1);
        }
    }
}

TEST_CASE("a pack holds the same lumps on all machines, and each lump counts when it comes home") {
    Shaft mine(ROOM, 1);
    PackedDrop::Contents pack{.size = 0.45, .isNew = true};
    for (auto [ore, x] : {std::pair{PackedDrop::IRON, -8}, {PackedDrop::IRON, 0}, {PackedDrop::SAND, 8}})
        pack.lumps.push_back({ore, Vec2(x, 0)});
    // The pack is spawned directly, so the counts of floating ore are set by hand to match its two
    // iron and one sand.
    Data->apply("inventory.floatingiron", 2), Data->apply("inventory.floatingsand", 1);
    int uid = Level->drops
                  ->networkSpawn(
                      {.type = "pack", .position = Shaft::at({1, 2}), .team = "team1", .data = pack.bytes()})
                  ->UID;
    mine.seconds(1);
    for (size_t i : {0, 1}) {
        mine.on(i);
        auto copy = as<PackedDrop>(Level->drops->getDrop(uid));
        REQUIRE(copy);
        CHECK(copy->contents() == std::vector<std::string>{"iron", "iron", "sand"});
        // A size of 0.45 gives a radius of 2.7, which is six times the size.
        CHECK(copy->child<Shape>()->radius() == doctest::Approx(2.7).epsilon(0.01));
    }
    mine.on(0);
    // Both machines have unpacked the contents by now, and that alone must not change the count.
    CHECK(Data->real("inventory.floatingsand") == 1);
    // The lumps are checked as a gain over these amounts, so the test doesn't depend on what the
    // team starts with.
    Dict before{{"iron", Data->ofOr("team1.inventory.iron", 0)},
                {"sand", Data->ofOr("team1.inventory.sand", 0)}};
    Level->drops->networkShred(Level->drops->getDrop(uid), "team1");
    mine.seconds(1);
    mine.on(0);
    CHECK(Data->real("team1.inventory.iron") == before["iron"].real() + 2);
    CHECK(Data->real("team1.inventory.sand") == before["sand"].real() + 1);
    CHECK(Data->real("inventory.floatingsand") == 0);
    CHECK(Data->real("inventory.floatingiron") == 0);
    CHECK_FALSE(Level->drops->hasDrop(uid));

    // A pack with impossible content is logged and changes nothing.
    pack.lumps.resize(300);
    PackedByteStream bad = PackedByteStream::fromBytes(pack.bytes());
    // Spawned without data, so its list of lumps is empty before the bad bytes are read.
    auto odd = drop<PackedDrop>("pack", Shaft::at({1, 2}));
    // Reading still returns true here, so the refusal shows in the list of lumps, which stays
    // empty, and not in the result.
    CHECK(odd->readFrom(bad));
    CHECK(odd->pack.lumps.empty());
    odd->free();
}
