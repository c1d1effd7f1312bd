// Small animals in the mine: what each kind does, how many there are, and that all disappear in time.
#include "content/critters/Critters.h"
#include "content/critters/Rat.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "systems/options/Options.h"
#include "tests/life/Den.h"
#include "tests/modes/Arena.h"
#include <set>

namespace {
// Looked up anew at each call, because each Den brings a level of its own.
Critters& critters() { return *Level->map->child<Critters>(); }
// Puts a critter in place by hand, without waiting for the game to bring one. The ids, the cell
// and the place, turned from global to local, are set before add() and init(), so that both find
// them ready.
template <class T> T* release(std::string_view kind, Vec2 place, Vec2i cell, int drop = -1, int64_t uid = 5) {
    auto critter = makeScene<T>("content/critters/" + std::string(kind));
    critter->UID = uid, critter->cell = cell, critter->dropId = drop;
    critter->setPosition(critters().toLocal(place));
    critters().add(critter);
    critter->init();
    return critter;
}
// Adds up five groups of the current tree, so in an Arena it counts one machine. A kind that isn't
// in this list goes unnoticed.
size_t alive() {
    size_t all = 0;
    for (auto kind : {"shroomer", "roach", "eyes", "rat", "worm"})
        all += tree().group("critters_" + std::string(kind)).size();
    return all;
}
void dropOre(Vec2 place) { Level->drops->networkSpawn({.type = "iron", .position = place}); }
} // namespace

TEST_CASE("eyes and worms go when somebody comes near, or when their rock breaks") {
    Den den("grey");
    Vec2i rock{5, Den::FLOOR};
    // The round that breaks the rock comes last, as both rounds need solid rock at {5, 9} to start
    // with.
    for (bool breaks : {false, true}) {
        den.stay(Den::inHall(-8, 4), 0.5);
        Weak<Critter> eyes = release<Critter>("CaveCritterEyes", Level->map->getTilePos(rock), rock);
        Weak<Critter> worm = release<Critter>("Worm", Den::inHall(5), rock);
        den.stay(Den::inHall(-8, 4), 2);
        REQUIRE(eyes);
        REQUIRE(worm);
        CHECK(worm->descendant<AnimatedSprite>("Sprite")->animation() == "idle");
        if (breaks) Level->map->freeTiles({rock});
        // Six steps are enough for the eyes to go, while the worm still exists but is on its way
        // out. When the rock breaks, the player is kept 13 columns away, so that his coming near
        // can't be the cause.
        den.stay(breaks ? Den::inHall(-8, 4) : Den::inHall(4), 0.1);
        CHECK(!eyes);
        REQUIRE(worm);
        CHECK(worm->isLeaving());
        den.stay(Den::inHall(4), 2);
        CHECK(!worm);
    }
}

TEST_CASE("a roach nibbles, and runs home when its ore is taken or somebody scares it") {
    Den den("grey");
    for (bool isScared : {false, true}) {
        den.stay(Den::inHall(-8, 4), 0.5);
        dropOre(Den::inHall(5));
        den.stay(Den::inHall(-8, 4), 3);
        // Takes the last entry for the ore that was just dropped.
        Carryable* ore = Level->drops->drops.rbegin()->second;
        REQUIRE(ore);
        Weak<Roach> roach = release<Roach>("Roach", ore->globalPosition() + Vec2(20, 0), {5, 9}, ore->UID);
        den.stay(Den::inHall(-8, 4), 4);
        REQUIRE(roach);
        CHECK(roach->state == Roach::EAT);
        if (!isScared) Level->drops->networkFreeDrop(ore->UID);
        // Both causes end in SCATTER, and the scared flag tells them apart. The ore stays when the
        // player comes, and the player stays away when the ore goes, so each round tests one
        // cause.
        den.stay(isScared ? Den::inHall(4) : Den::inHall(-8, 4), 0.2);
        REQUIRE(roach);
        CHECK(roach->state == Roach::SCATTER);
        CHECK(roach->scared == isScared);
        den.stay(Den::inHall(-8, 4), 3);
        CHECK(!roach);
    }
}

TEST_CASE("a mushroom man walks to edges and walls, hides, and comes back") {
    Den den("grey");
    den.stay(Den::inHall(-8, 4), 0.5);
    Weak<Shroomer> man = release<Shroomer>("Shroomer", Den::inHall(6) + Vec2(0, 12), {6, 9});
    // Start values far beyond any real place, so the first sample replaces both.
    double least = 1e9, most = -1e9;
    for (int i = 0; i < 40 && man; ++i) {
        den.stay(Den::inHall(-8, 4), 1);
        if (!man) break;
        least = std::min(least, double(man->place().x)), most = std::max(most, double(man->place().x));
    }
    REQUIRE(man);
    CHECK(most - least > 10);
    // The place is worked out once, so the player waits 30 to the left of where the man was and 10
    // above it, even if he walks on.
    den.stay(man->place() + Vec2(-30, -10), 1);
    REQUIRE(man);
    CHECK(man->state == Shroomer::HIDE);
    den.stay(Den::inHall(-8, 4), 4);
    REQUIRE(man);
    CHECK(man->state != Shroomer::HIDE);
    // Breaks the tile at the point 12 below the man, which takes the ground from under him.
    Level->map->freeTiles({Level->map->getTileCoord(man->place() + Vec2(0, 12))});
    den.stay(Den::inHall(-8, 4), 2);
    CHECK(!man);
}

TEST_CASE("rats get about, up walls as well") {
    Den den("grey");
    den.stay(Den::inHall(-8, 4), 0.5);
    std::vector<Weak<Rat>> rats;
    std::vector<double> ways(10);
    std::vector<Vec2> last;
    for (int i = 0; i < 10; ++i) {
        // The ids run 3, 80, 157 and so on up to 696, so no two of these rats share one.
        rats.push_back(release<Rat>("Rat", Den::inHall(i - 1), {i - 1, 9}, -1, i * 77 + 3));
        last.push_back(rats.back()->place());
    }
    double highest = 1e9;
    for (int i = 0; i < 38 * 6; ++i) {
        den.steps(10);
        den.tarrow()->setGlobalPosition({0, -30});
        for (size_t rat = 0; rat < 10; ++rat)
            if (rats[rat]) {
                Vec2 now = rats[rat]->place();
                ways[rat] += now.distanceTo(last[rat]);
                last[rat] = now;
                highest = std::min(highest, double(now.y));
            }
    }
    // The limit is about 317 for the 38 seconds, which are 228 rounds of 10 steps. Ways are summed
    // from samples ten steps apart, so turns in between make them come out shorter than what the
    // rat really ran.
    for (double way : ways) CHECK(way > 500 * 38 / 60.0);
    // y grows downwards, so the highest point is the smallest y, and it has to lie more than 24
    // above the hall's lowest open row.
    CHECK(highest < Den::inHall(0).y - 24);
}

TEST_CASE("critters stay below their limits, and leave once the player has gone home") {
    for (bool isDisabled : {false, true}) {
        Den den("red");
        Options->disableCritters = isDisabled;
        for (int i = 0; i < 200; ++i) dropOre(Den::inHall(i % 16 - 8));
        int most = 0;
        for (int i = 0; i < 30; ++i) {
            den.stay(Den::inHall(i % 2 ? -2 : 2, 4), 1);
            CHECK(critters().count(1) <= 20);
            CHECK(critters().count(2) <= 8);
            CHECK(tree().group("critters_roach").size() <= 20);
            most = std::max(most, critters().count(1));
        }
        // This holds in both rounds: even with critters disabled they are still counted, though
        // the next check finds none in the tree.
        CHECK(most > 5);
        CHECK((alive() == 0) == isDisabled);
        Options->disableCritters = true; // critters are switched off in the middle of the run
        Data->localEvent("options.changed");
        den.steps(1);
        CHECK(alive() == 0);
        Options->disableCritters = isDisabled;
        den.tarrow()->teleport(Level->getKolv("team1")->getTarrowPosition());
        for (int i = 0; i < 130 * 60; ++i) den.steps(1);
        CHECK(alive() == 0);
        Options->disableCritters = false;
    }
}

TEST_CASE("rock of each colour has critters of its own, and grey rock has none") {
    using Groups = std::vector<std::string>;
    for (auto& [biome, expected] : std::map<std::string, Groups>{
             {"green", {"shroomer"}}, {"blue", {"worm"}}, {"yellow", {"rat"}}, {"grey", {}}}) {
        INFO(biome);
        Den den(biome);
        std::set<std::string> met;
        for (int i = 0; i < 60; ++i) {
            // Integer division gives three stops of 20 seconds each: i from 0 to 19 stands at x
            // -6, 20 to 39 at 0, and 40 to 59 at 6.
            den.stay(Den::inHall(i / 20 * 6 - 6, 4), 1);
            for (auto kind : {"shroomer", "roach", "eyes", "rat", "worm"})
                if (!tree().group("critters_" + std::string(kind)).empty()) met.insert(kind);
        }
        // The set is sorted, so an expected list with several kinds would have to be in
        // alphabetical order.
        CHECK(Groups(met.begin(), met.end()) == expected);
    }
}

TEST_CASE("guests see critters even if the host has switched them off, but never too many") {
    Arena arena(
        {.mode = "relichunt", .seats = 3, .spoil = [](LevelStartData& data) { Den::digIn(data, "red"); }});
    arena.come(), arena.come();
    arena[0];
    Options->disableCritters = true;
    for (int i = 0; i < 200; ++i) dropOre(Den::inHall(i % 16 - 8));
    // Den::stay() steps a single Game. This one steps the whole arena, and picks the host again
    // before each step so that tarrow() finds the host's player.
    auto stay = [&](Vec2 place, int seconds) {
        for (int step = 0; step < seconds * 60; ++step) {
            arena[0];
            Den::tarrow()->setGlobalPosition(place);
            arena.steps(1);
        }
    };
    const std::pair<const char*, size_t> caps[] = {
        {"shroomer", 4}, {"roach", 20}, {"eyes", 8}, {"rat", 2}, {"worm", 3}};
    size_t most = 0;
    for (int second = 0; second < 20; ++second) {
        // The comma picks the host first, as inHall() reads the map of the current level.
        stay((arena[0], Den::inHall(second % 2 ? -2 : 2, 4)), 1);
        arena[0];
        // Asks for each of these kinds 20 times over the run, far above the caps of 4, 2 and 3, so
        // that the guests' limits are really put to the test.
        for (auto kind : {"shroomer", "rat", "worm"}) critters().bring(kind, *Den::tarrow());
        CHECK(alive() == 0);
        for (size_t guest : {1, 2}) {
            arena[guest];
            for (auto [kind, cap] : caps) CHECK(tree().group("critters_" + std::string(kind)).size() <= cap);
            most = std::max(most, alive());
        }
    }
    CHECK(most > 15);

    arena[0];
    for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
    Den::tarrow()->teleport(Level->getKolv("team1")->getTarrowPosition());
    arena.seconds(130);
    for (size_t machine : {0, 1, 2}) {
        arena[machine];
        CHECK(alive() == 0);
    }
}
