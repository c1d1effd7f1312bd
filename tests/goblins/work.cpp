// The work of goblins for their player, on one machine.
#include "content/map/drops/Drops.h"
#include "engine/physics/Physics.h"
#include "tests/goblins/Colony.h"
#include <set>

namespace {
// Most cases here build a colony from a small map, dig holes, and let time run while they watch
// the goblins. The stock of the team, where a missing entry counts as 0, is read once before the
// work, and only the gain is judged. After time has run, colony.on(0) comes before the checks, as
// globals such as Data belong to the machine selected last. Waiting loops stop at their goal or at
// a bound, and the checks that follow tell which it was. In the maps written out here, x 0 is the
// column of the T and y 0 is the top row.
double ironAtHome() { return Data->ofOr("team1.inventory.iron", 0).real(); }
} // namespace

TEST_CASE("two goblins bring home what lies around their hole, and then rest in the cellar") {
    Colony colony;
    auto& goblins = colony.on(0);
    SUBCASE("with usual gravity") {}
    SUBCASE("with gravity upside down") {
        // Gravity is turned both in the property and in the physics, before the hole is dug and
        // the iron is spawned, so the whole trip runs under it.
        Data->apply("world.inversegravity", true);
        physics().gravityDirection = Vec2::UP;
    }
    CHECK(goblins.all().size() == 2);
    colony.dugHole({3, 4});
    for (int i = 0; i < 10; ++i) spawn("iron", Level->map->getTilePos({i - 5, 4}));
    double before = ironAtHome();
    int half = 0;
    // Allows up to 150 s in half seconds. The loop ends at ten lumps or more, so the exact check
    // below also catches a lump that was counted twice.
    for (; half < 300 && ironAtHome() < before + 10; ++half) colony.seconds(0.5), colony.on(0);
    CHECK(ironAtHome() == before + 10);
    MESSAGE("ten lumps came home in ", half / 2, " s");
    colony.seconds(5);
    colony.on(0);
    for (auto goblin : goblins.all()) CHECK(goblin->isInCellar);
}

TEST_CASE("goblins dig ore piece by piece, and leave dirt or an open cell") {
    Colony colony({"111111111111111111111", "111111111111111111111", "111111111111111111111",
                   "11111...........11111", "11111.....T.....11111", "1111111111i1111111111",
                   "111111111111111111111"});
    auto& goblins = colony.on(0);
    Colony::set(".catgoblinminingspeed", 1);
    SUBCASE("emptied ore turns to dirt") {}
    SUBCASE("emptied ore breaks") { Colony::set(".goblindestroytileondig", true); }
    bool breaks = Data->flag("player1.tarrow4.goblindestroytileondig");
    Level->map->getTile({0, 5})->richness = 3;
    colony.dugHole({3, 4});
    double before = ironAtHome(), time = 0;
    std::vector<double> pieces; // seconds from the first blow to each piece
    for (int i = 0; i < 60 * 80; ++i) {
        colony.steps(1);
        colony.on(0);
        bool isBegun =
            std::ranges::any_of(goblins.all(), [](auto goblin) { return goblin->state == Goblin::MINING; });
        // The clock stands at 0 until some goblin mines, and then runs on with each step, also
        // when nobody mines for a while.
        time = isBegun || time > 0 ? time + STEP : 0;
        auto mined = size_t(GameWorld->runStats["team1.resources_mined"].whole());
        // Pieces counted within one step share its time: with one entry and a count of 3, two
        // entries with the same time are added.
        if (mined > pieces.size()) pieces.resize(mined, time);
    }
    REQUIRE(pieces.size() >= 3);
    // The pieces are due 4.4, 8.8 and 13.2 s after the first blow. All times count from that blow,
    // so a small error in each piece adds up and shows at the third.
    for (size_t i = 0; i < 3; ++i) CHECK(std::abs(pieces[i] - 4.4 * double(i + 1)) < 0.07);
    double won = ironAtHome() - before;
    CHECK((breaks ? won >= 3 : won == 3)); // a tile may give more when it breaks
    Tile* tile = Level->map->getTile({0, 5});
    CHECK(bool(tile) == !breaks);
    if (tile) CHECK(tile->type == "dirt");
}

TEST_CASE("goblins begin with the ore next to their hole") {
    // The ore lies at x -5, 1 and 6 of row 5. From the hole at x 2 these are 7, 1 and 4 columns
    // away, so only (1, 5) touches the hole's cell, at a corner.
    Colony colony({"111111111111111111111", "111111111111111111111", "111111111111111111111",
                   "11111...........11111", "11111.....T.....11111", "11111i11111i1111i1111",
                   "111111111111111111111"});
    auto& goblins = colony.on(0);
    Colony::set(".catgoblincount", 1);
    Colony::set(".catgoblinminingspeed", 1);
    colony.dugHole({2, 4});
    std::optional<Vec2i> first;
    for (int i = 0; i < 60 && !first; ++i) {
        colony.steps(6);
        colony.on(0);
        for (auto goblin : goblins.all())
            if (goblin->targetTile) first = goblin->targetTile;
    }
    // If no goblin chose a tile within 360 steps, the optional is still empty, which equals no
    // cell, and the check fails too.
    CHECK(first == Vec2i(1, 5));
}

TEST_CASE("goblins sometimes get two pieces of ore at once") {
    Colony colony({"111111111111111111111", "111111111111111111111", "111111111111111111111",
                   "11111...........11111", "11111.....T.....11111", "1111111111i1111111111",
                   "111111111111111111111"});
    colony.on(0);
    constexpr int PIECES = 400; // so many that their share of pairs hardly depends on chance
    Colony::set(".catgoblinminingspeed", 80);
    Colony::set(".goblinextraresourcechance", 0.25);
    Level->map->getTile({0, 5})->richness = PIECES;
    colony.dugHole({1, 4});
    double mined = 0;
    for (int i = 0; i < 6000 && mined < PIECES; ++i) {
        colony.steps(6);
        colony.on(0);
        // Removing the drops leaves nothing to carry home, so the goblins can keep digging. The
        // pieces are therefore counted by the statistics and not by the stock.
        for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
        // Taken from the richness that is left: 130 left means 270 mined. A tile that is gone
        // counts as 0 left, so the loop ends in that case as well.
        mined = PIECES - (Level->map->getTile({0, 5}) ? Level->map->getTile({0, 5})->richness : 0);
    }
    auto total = GameWorld->runStats["team1.resources_mined"].real();
    CHECK(mined == PIECES);
    // With a quarter of 400 pieces doubled, about 500 are expected. The bounds are 460 and 540,
    // while chance alone spreads the total by only about 9.
    CHECK(total >= 1.15 * PIECES);
    CHECK(total <= 1.35 * PIECES);
}

TEST_CASE("goblins whose holes have closed come home soon, with empty hands, also after a save") {
    bool isSaved = false;
    SUBCASE("without a save") {}
    SUBCASE("after a save") { isSaved = true; }
    Colony colony;
    auto& goblins = colony.on(0);
    auto hole = colony.dugHole({3, 4});
    for (int i = 0; i < 4; ++i) spawn("iron", Level->map->getTilePos({i - 5, 4}));
    auto areOut = [&] { return std::ranges::none_of(goblins.all(), &Goblin::isInCellar); };
    for (int i = 0; i < 200 && !areOut(); ++i) colony.steps(6);
    colony.seconds(2);
    colony.on(0);
    REQUIRE(areOut());
    hole->reach(GoblinBurrow::CLOSING);
    auto digsOut = [](auto goblin) { return goblin->state == Goblin::DISAPPEARING; };
    int patience = 60 * 10;
    // Goes on in single steps until a goblin is in the state DISAPPEARING, so the save catches it
    // in the middle of that. Without a save the loop is skipped and patience stays at 600.
    while (isSaved && patience-- > 0 && std::ranges::none_of(goblins.all(), digsOut))
        colony.steps(1), colony.on(0);
    CHECK(patience > 0);
    if (isSaved) {
        // The goblins are written down first, then freed and built again. Pointers to the old ones
        // end here, and the count of 2 shows that none was lost or doubled.
        Dict all = goblins.serialize();
        for (auto goblin : goblins.all()) goblin->freeNow();
        goblins.deserialize(all);
        CHECK(goblins.all().size() == 2);
    }
    colony.seconds(20);
    colony.on(0);
    CHECK(tree().group("goblin_holes").empty());
    for (auto goblin : goblins.all()) CHECK((goblin->isInCellar && !goblin->isCarrying()));
}

TEST_CASE("a squad digs out a buried find first, stays near its hole and goes, ten times in a row") {
    Colony colony({"111111111111111111111", "111111111111111111111", "111111111111111111111",
                   "11111...........11111", "11111.....T.....11111", "111111111111111111111",
                   "111111111111111111111", "111111111111111111111"});
    auto& goblins = colony.on(0);
    for (auto [name, value] : {std::pair{".holesquad", 3}, {".holesquadduration", 12}, {".squadcount", 1}})
        Colony::set(name, value);
    auto hole = colony.dugHole({0, 4});
    Tarrow* tarrow = Tarrows->getTarrow("player1");
    auto diggers = [&] { return std::ranges::count_if(goblins.all(), &Goblin::isSquadGoblin); };
    // A hole that closes before a goblin has come out must not block the squad.
    auto other = colony.dugHole({-4, 4});
    goblins.networkTriggerSquad(tarrow, other);
    CHECK(goblins.getSquadData("player1").size() == 1);
    other->reach(GoblinBurrow::CLOSING);
    colony.seconds(1);
    colony.on(0);
    CHECK(goblins.getSquadData("player1").empty());
    tarrow->setPosition(hole->globalPosition());

    const Vec2i FIND(2, 5);
    Level->map->getTile(FIND)->type = "powercore";
    std::optional<Vec2i> first;
    for (int squad = 0; squad < 10; ++squad) {
        goblins.networkTriggerSquad(tarrow, hole);
        goblins.networkTriggerSquad(tarrow, hole); // a second call for the same hole changes nothing
        CHECK(goblins.getSquadData("player1").size() == 1);
        double far = 0;
        long most = 0;
        // Looks at every sixth of 900 steps and keeps the largest number of squad goblins and the
        // largest distance, since a single look could miss both.
        for (int i = 0; i < 150; ++i) {
            colony.steps(6);
            colony.on(0);
            most = std::max(most, diggers());
            for (auto goblin : goblins.all()) {
                if (!goblin->isSquadGoblin) continue;
                far = std::max(far, goblin->globalPosition().distanceTo(hole->globalPosition()));
                if (!first) first = goblin->targetTile;
            }
        }
        colony.seconds(12);
        colony.on(0);
        CHECK(most == 3);
        CHECK(far < 130);
        CHECK(diggers() == 0);
        CHECK(goblins.getSquadData("player1").empty());
    }
    CHECK(first == FIND);
    int broken = 0;
    // Each open cell among these 11 by 8 adds 1. More than 30 means that at least 9 cells were
    // opened beyond the first 22.
    for (int x = -5; x <= 5; ++x)
        for (int y = 0; y < 8; ++y) broken += Level->map->isTileEmpty({x, y});
    CHECK(broken > 30); // 22 cells were open before
}

TEST_CASE("the goblins of two players never want the same ore, and don't idle while there is work") {
    // Two halls of two rows each are joined by the gap at x 0, and the layer between them holds
    // four ores. So the goblins of both players meet the same lumps and tiles.
    Colony colony({"1111111111111111111111111111111", "1.............................1",
                   "1..............T..............1", "11i1111i1111111.1111i1111i11111",
                   "1.............................1", "1.............................1",
                   "1111111111111111111111111111111"},
                  1);
    auto& goblins = colony.on(0);
    for (auto player : {"player1", "player2"}) {
        Data->apply(player, ".tarrow4.catgoblincount", 10);
        Data->apply(player, ".tarrow4.goblinnapduration", 0);
    }
    for (Vec2i cell : {Vec2i(-10, 2), {0, 2}, {10, 2}, {-10, 5}, {3, 5}, {10, 5}}) colony.dugHole(cell);
    // x runs from -14 to 13 and then starts again, with 30 lumps in each hall: lump 29 lands at
    // (-13, 2), lump 30 at (-12, 5).
    for (int i = 0; i < 60; ++i) spawn("iron", Level->map->getTilePos({i % 28 - 14, i < 30 ? 2 : 5}));
    for (auto player : {"player1", "player2"}) Data->apply(player, ".tarrow4.catgoblinminingspeed", 1);
    CHECK(goblins.all().size() == 20);
    std::map<Goblin*, int> idle;
    int longest = 0;
    size_t mostTiles = 0;
    double before = ironAtHome();
    for (int step = 0; step < 60 * 90 && ironAtHome() < before + 60; ++step) {
        colony.steps(1);
        colony.on(0);
        std::set<int> wanted;
        std::vector<Vec2i> tiles;
        for (auto goblin : goblins.all()) {
            // A carried lump counts like a wanted one, so a goblin that still aims at a lump in
            // another's hands is caught. A negative uid means none.
            int drop = goblin->isCarrying() ? goblin->carriedResourceUid : goblin->targetResourceUid;
            if (drop >= 0) CHECK(wanted.insert(drop).second);
            if (!goblin->targetTile) continue;
            CHECK(std::ranges::find(tiles, *goblin->targetTile) == tiles.end());
            tiles.push_back(*goblin->targetTile);
        }
        mostTiles = std::max(mostTiles, tiles.size());
        size_t open = 0;
        // This runs after all wishes are gathered, as otherwise a lump that a later goblin wants
        // would pass for open work.
        for (auto& [uid, drop] : Level->drops->drops)
            open += drop && GoblinTaskManager::isFree(*drop) && !wanted.contains(uid);
        for (auto goblin : goblins.all()) {
            bool rests = goblin->isIdle() || goblin->isWaiting();
            // Counts steps in a row: one step in which the goblin works, or in which no lump is
            // open, sets it back to 0. So short rests don't add up to the limit of 120.
            idle[goblin] = open > 0 && rests ? idle[goblin] + 1 : 0;
            longest = std::max(longest, idle[goblin]);
        }
    }
    CHECK(ironAtHome() >= before + 60);
    CHECK(longest < 120);
    // Unless two tiles were wanted in the same step, the check for doubles above would have proved
    // nothing.
    CHECK(mostTiles > 1);
}

TEST_CASE("goblins also fetch what floats in the cellar, and leave what a player has taken") {
    Colony colony;
    auto& goblins = colony.on(0);
    colony.dugHole({3, 4});
    int floating =
        Level->drops->networkSpawn({.type = "water", .position = {0, 50}, .gravityScale = 0, .linearDamp = 1})
            ->UID;
    int lying = spawn("iron", Level->map->getTilePos({-4, 4}))->UID;
    colony.seconds(0.3);
    colony.on(0);
    auto wants = [&](int uid) { return std::ranges::count(goblins.all(), uid, &Goblin::targetResourceUid); };
    CHECK(wants(floating) == 1);
    CHECK(wants(lying) == 1);
    CHECK(Level->drops->getDrop(floating)->drawOrder() == 1); // drawn in front of the cellar's walls
    Carryable* drop = Level->drops->getDrop(lying);
    // The lump is taken from under a goblin that already wants it, as checked above. That goblin
    // must give it up and still go home.
    Tarrows->getTarrow("player1")->setPosition(drop->globalPosition());
    Tarrows->getTarrow("player1")->attachCarry(drop);
    colony.seconds(12);
    colony.on(0);
    CHECK(Level->drops->getDrop(lying) == drop);
    CHECK(drop->isCarriedBy(Tarrows->getTarrow("player1")));
    CHECK(Data->ofOr("team1.inventory.water", 0).real() >= 1);
    for (auto goblin : goblins.all()) CHECK(goblin->isInCellar);
}
