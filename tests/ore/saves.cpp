// Gadgets that work the ore must come back from a save as they were.
#include "content/drop/egg/Egg.h"
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/drop/seed/Seed.h"
#include "content/gadgets/lift/Lift.h"
#include "content/gadgets/lift/LiftOrb.h"
#include "tests/ore/Shaft.h"

namespace {
// Loads a drop as a continued run does: its record is read before it enters the mine.
template <class T> T* comeBack(T* drop) {
    // Record, scene, team and place are all copied before the drop is freed, as nothing can be
    // read from it afterwards.
    Dict record = drop->serialize();
    std::string scene = drop->scenePath(), team = drop->teamId();
    Vec2 place = drop->globalPosition();
    // From here on the old pointer is invalid, so callers that still need the drop must keep the
    // returned one.
    drop->freeNow();
    auto again = as<T>(makeScene(scene));
    // The team is set before the drop is handed to the mine, and its place before the record is
    // read.
    again->setTeam(team);
    Level->drops->loadDrop(again);
    again->setGlobalPosition(place);
    again->deserialize(record);
    return again;
}
} // namespace

TEST_CASE("a rooted seed, a warm egg and a pack go on as they were when a save is loaded") {
    Shaft mine({"#####.#####", "#.........#", "#.........#", "###########"});
    auto seed = as<Seed>(
        Level->drops->networkSpawn({.type = "seed", .position = Shaft::at({2, 2}), .team = "team1"}));
    auto egg =
        as<Egg>(Level->drops->networkSpawn({.type = "egg", .position = Shaft::at({-2, 2}), .team = "team1"}));
    // Two kinds of ore and a size that is set by hand, so the checks at the end can tell this pack
    // from an empty one.
    PackedDrop::Contents net{
        .lumps = {{PackedDrop::IRON, {-5, 0}}, {PackedDrop::SAND, {5, 0}}}, .size = 0.45, .isNew = true};
    auto pack = as<PackedDrop>(Level->drops->networkSpawn(
        {.type = "pack", .position = Shaft::at({0, 2}), .team = "team1", .data = net.bytes()}));
    mine.seconds(3);
    // The egg gets three seconds to settle before it is made to grow.
    egg->grow();
    mine.seconds(10);
    REQUIRE(seed->phase == Seed::Phase::Rooted);
    REQUIRE(egg->phase == Egg::Phase::Warm);
    // Taken just before the reload, to compare with the time left afterwards.
    double growth = seed->countDown, warmth = egg->countDown;
    // Relies on the check above: a rooted seed has a tile to read.
    Vec2i tile = *seed->tile();

    // All three variables are replaced together, because the old drops no longer exist.
    seed = comeBack(seed), egg = comeBack(egg), pack = comeBack(pack);
    mine.seconds(1);
    CHECK(seed->phase == Seed::Phase::Rooted);
    CHECK(seed->tile() == tile);
    // One second less than before, within a tenth. A countdown that started over would be well
    // above that.
    CHECK(seed->countDown == doctest::Approx(growth - 1).epsilon(0.1));
    CHECK(egg->phase == Egg::Phase::Warm);
    CHECK(egg->countDown == doctest::Approx(warmth - 1).epsilon(0.1));
    CHECK(egg->isFrozen());
    CHECK(pack->contents() == std::vector<std::string>{"iron", "sand"});
    CHECK(pack->pack.size == doctest::Approx(0.45));
}

TEST_CASE("a lift's orbs have their loads again when a save is loaded") {
    Shaft mine(std::vector<std::string>(12, "##.##"));
    GameWorld->addUpgrade("lift", "team1"), GameWorld->addUpgrade("liftorbs", "team1");
    mine.seconds(16);
    // Four lumps side by side, from x -5 to 4, in the bottom row.
    for (int i = 0; i < 4; ++i)
        Level->drops->networkSpawn({.type = "iron", .position = Shaft::at({0, 11}) + Vec2(i * 3 - 5, 0)});
    auto lift = Level->map->child<Lift>("team1-Lift");
    REQUIRE(lift);
    // Counts the loads of all orbs the lift has at this moment, so it also works with the new orbs
    // after the reload.
    auto loads = [&] {
        size_t all = 0;
        for (LiftOrb* orb : lift->orbs()) all += orb->record().loads.size();
        return all;
    };
    for (int patience = 100; patience > 0 && loads() < 3; --patience) mine.seconds(0.2);
    // With fewer loads the comparison after the reload would prove little.
    REQUIRE(loads() >= 3);
    size_t before = loads();
    // Taken while the orbs still exist; without them the record would have no loads to give back.
    Dict record = lift->serialize();
    for (LiftOrb* orb : lift->orbs()) orb->freeNow();
    // The lumps come back before the lift's record is read, so that its orbs can find their loads
    // again.
    for (Carryable* iron : Shaft::loose("iron")) comeBack(iron);
    lift->deserialize(record);
    mine.steps(5);
    CHECK(lift->orbs().size() == 6);
    CHECK(loads() == before);
    // All four lumps must arrive, so the restored orbs really carry and don't just list their
    // loads.
    mine.seconds(20);
    CHECK(Data->real("team1.inventory.totaliron") == 4);
}
