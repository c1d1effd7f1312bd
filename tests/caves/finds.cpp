// Caves give a find once, to one player, and all machines see the same.
#include "content/caves/PickUpCave.h"
#include "content/caves/bombcave/CaveBomb.h"
#include "content/caves/bombcave/ExplosionCaveBomb.h"
#include "content/caves/mushroomcave/MushroomCave.h"
#include "content/map/tile/Tile.h"
#include "systems/audio/Sound.h"
#include "tests/caves/Hollow.h"

TEST_CASE("one of two players who press at once gets a cave's find, and nobody gets it in a pause") {
    // Each pair is a cave and the type of drop it gives, which can differ: cobalt's cave gives
    // sand.
    for (auto [id, gift] :
         {std::pair{"seed", "seed"}, {"bomb", "cavebomb"}, {"iron", "iron"}, {"cobalt", "sand"}}) {
        CAPTURE(id);
        Hollow cave(id, 2);
        CHECK(cave.at(2)->isVisible());
        for (size_t i : {0, 1, 2}) cave.on(i), GameWorld->pause(true);
        // press tells that the request went out, not that it was granted. During the pause the
        // host gives nothing for it.
        CHECK(cave.press(1));
        cave.steps(20);
        CHECK(cave.drops(0, gift).empty());
        for (size_t i : {0, 1, 2}) cave.on(i), GameWorld->unpause();
        // Both clients press before a step runs, so neither knows of the other's request and the
        // host has to choose.
        for (size_t i : {1, 2}) CHECK(cave.press(i));
        cave.steps(20);
        for (size_t i : {0, 1, 2}) {
            auto found = cave.drops(i, gift);
            REQUIRE(found.size() == 1);
            CHECK(found[0]->carrierCount() == 1);
            CHECK(!cave.press(i));
        }
    }
}

TEST_CASE("a cave's helmet or mushroom goes to the first player who presses, and to nobody in a pause") {
    for (auto [id, gift] : {std::pair{"helmet", "zoominmine"}, {"mushroom", "speedbuff"}}) {
        CAPTURE(id);
        Hollow cave(id, 2);
        auto served = [&] {
            int count = 0;
            // on(0) runs once before the loop, so the values are read from the host's data. These
            // finds are numbers there and not drops.
            for (cave.on(0); auto player : {"player1", "player2", "player3"})
                count += Data->ofOr(std::string(player) + ".tarrow.", gift, 0).real() > 0;
            return count;
        };
        for (size_t i : {0, 1, 2}) cave.on(i), GameWorld->pause(true);
        CHECK(cave.press(1));
        cave.steps(20);
        CHECK(served() == 0);
        for (size_t i : {0, 1, 2}) cave.on(i), GameWorld->unpause();
        for (size_t i : {1, 2}) CHECK(cave.press(i));
        cave.steps(20);
        CHECK(served() == 1);
        for (size_t i : {0, 1, 2}) CHECK(!cave.press(i));
    }
}

TEST_CASE("a cave's find stays there if its player has just left the game") {
    Hollow cave("seed", 1);
    CHECK(cave.press(1));
    cave.on(0);
    Tarrow* taker = Diggers::tarrow(1);
    // No step has run since the press, so this answer empties the cave before the request of
    // player2 arrives. The seed appears without a carrier.
    as<SharedUse>(cave.at(0))->answered("player9", 0, true); // as if the player had just left
    cave.steps(10);
    REQUIRE(cave.drops(0, "seed").size() == 1);
    CHECK(cave.drops(0, "seed")[0]->carrierCount() == 0);
    CHECK(taker);
    Hollow helmet("helmet");
    as<SharedUse>(helmet.at(0))->answered("player9", 0, true);
    CHECK(helmet.at<FindCave>(0)->hasFind); // the helmet waits in the cave for another player
}

TEST_CASE("a cave's iron and water grow back on all machines, and its cobalt never does") {
    // The two numbers are the bounds in seconds between which the regrow cooldowns must lie.
    for (auto [id, least, most] : {std::tuple{"iron", 16, 168}, {"water", 48, 200}}) {
        CAPTURE(id);
        Hollow cave(id, 1);
        int count = cave.at<PickUpCave>(1)->uses();
        for (int i = 0; i < count; ++i) CHECK(cave.press(1, i));
        cave.steps(20);
        CHECK(cave.drops(1, id).size() == size_t(count));
        for (size_t i : {0, 1}) CHECK(!cave.press(i, 0));
        Dict saved = cave.at(0)->serialize();
        double soonest = 1e9, latest = 0;
        for (auto& [key, value] : saved)
            if (key.text().ends_with("_regrowCooldown"))
                soonest = std::min(soonest, value.real()), latest = std::max(latest, value.real());
        // One second of tolerance covers the 20 steps, a third of a second, that the cooldowns
        // have already run.
        CHECK(soonest >= least - 1);
        CHECK(latest <= most);
        cave.seconds(latest + 1);
        for (size_t i : {0, 1})
            for (int what = 0; what < count; ++what) CHECK(as<SharedUse>(cave.at(i))->canUse(nullptr, what));
    }
    Hollow cobalt("cobalt");
    for (int i : {0, 1}) CHECK(cobalt.press(0, i));
    // 300 seconds are more than the 200 that iron or water may need.
    cobalt.seconds(300);
    CHECK(cobalt.at(0)->serialize().get("cobalt2") == Value(false));
}

TEST_CASE("a cave's helmet widens only its wearer's view, and its mushroom speeds up its eater and regrows") {
    Hollow cave("helmet", 1);
    CHECK(cave.press(1));
    cave.steps(10);
    cave.on(0);
    CHECK(Data->real("player2.tarrow.zoominmine") == 3.05);
    CHECK(!Data->has("player1.tarrow.zoominmine"));

    Hollow meal("mushroom", 1);
    CHECK(meal.press(1));
    meal.steps(10);
    meal.on(0);
    CHECK(Data->real("player2.tarrow.speedbuff") == 45);
    // Together with the two seconds below this bounds the effect: it lasts longer than 47 seconds
    // and has ended after about 49.
    meal.seconds(47);
    CHECK(Data->real("player2.tarrow.speedbuff") == 45);
    meal.seconds(2);
    meal.on(0);
    CHECK(Data->real("player2.tarrow.speedbuff") == 0);
    // Counted from the meal, the mushroom is still missing after about 154 seconds and back after
    // about 162.
    meal.seconds(105);
    for (size_t i : {0, 1}) CHECK(!meal.at<FindCave>(i)->hasFind);
    meal.seconds(8);
    for (size_t i : {0, 1}) CHECK(meal.at<FindCave>(i)->hasFind);
}

TEST_CASE("a cave's bomb burns once it is let go, rests in a pause, and can be stopped") {
    Hollow cave("bomb", 1);
    CHECK(cave.press(0));
    cave.steps(10);
    // drops selects machine i, so Level then belongs to it. at(0) throws if the bomb is gone,
    // which fails the test.
    auto bomb = [&](size_t i) { return as<CaveBomb>(cave.drops(i, "cavebomb").at(0)); };
    // Longer than the fuse, which burns for about 3.1 seconds, so it can't have been lit while the
    // bomb is carried.
    cave.seconds(4);
    CHECK(!bomb(0)->activated);
    Level->drops->networkDrop(bomb(0), "player1");
    cave.seconds(2);
    for (size_t i : {0, 1}) CHECK(bomb(i)->activated);
    for (size_t i : {0, 1}) cave.on(i), GameWorld->pause(true);
    // With the 2 seconds before, this would be past the fuse's end if it burned on in the pause.
    cave.seconds(3);
    for (size_t i : {0, 1}) cave.on(i), GameWorld->unpause();
    cave.on(0);
    Level->drops->networkPickup(bomb(0), "player1");
    cave.seconds(4);
    for (size_t i : {0, 1}) CHECK(!bomb(i)->activated);
    cave.on(0);
    Diggers::tarrow(0)->setPosition(Level->map->getTilePos({-6, 8}));
    bomb(0)->teleport(Level->map->getTilePos({-6, 8}));
    Level->drops->networkDrop(bomb(0), "player1");
    // A fuse that went on from the earlier 2 seconds would end after about 1.1. The bomb is still
    // there after 2.8 and gone after 3.3, so it began anew.
    cave.seconds(2.8);
    CHECK(cave.drops(1, "cavebomb").size() == 1);
    cave.seconds(0.5);
    for (size_t i : {0, 1}) CHECK(cave.drops(i, "cavebomb").empty());
    cave.seconds(1);
    cave.on(0);
    CHECK(Level->map->isTileEmpty({-6, 10}));
    // The blast goes straight down from {-6, 8} through two rows of rock, and spares the cell
    // diagonally below.
    CHECK(!Level->map->isTileEmpty({-5, 9}));
}

TEST_CASE("a cave's bomb is heard once, on all machines at almost the same time") {
    Hollow cave("bomb", 1, {.delay = 0.1});
    CHECK(cave.press(0));
    cave.seconds(0.5);
    std::array<Node*, 2> places{};
    // The host comes last so that it stays selected for networkDrop. The parents are kept because
    // the bombs vanish, while the blasts appear beside them.
    for (size_t i : {1, 0}) places[i] = cave.drops(i, "cavebomb").at(0)->parent();
    Level->drops->networkDrop(cave.drops(0, "cavebomb").at(0), "player1");
    std::array<double, 2> heard{};
    for (double time = 0; time < 4; time += STEP) {
        cave.steps(1);
        for (size_t i : {0, 1}) {
            cave.on(i);
            int bangs = 0;
            for (auto& node : places[i]->children())
                if (auto blast = as<ExplosionCaveBomb>(node.get()))
                    bangs += blast->child<Sound>()->shouldPlay;
            CHECK(bangs <= 1);
            // 0 marks a machine that has heard nothing yet, so just the first bang is recorded.
            if (bangs == 1 && heard[i] == 0) heard[i] = time;
        }
    }
    for (double time : heard) CHECK(time == doctest::Approx(3.1).epsilon(0.05));
    CHECK(std::abs(heard[0] - heard[1]) < 0.2);
}

TEST_CASE("a saved bomb starts its fuse again, and its blast runs thirty cells through rock") {
    // The rim stands at 33, so cell 31, which the blast must not reach, is still soft rock.
    constexpr int REACH = 30, CELLS_TO_SIDE = 33;
    Diggers party(0);
    GameWorld->prepareCleanData();
    Level->teams = {"team1"};
    MapData grid;
    for (int y = -2; y < 5; ++y)
        for (int x = -CELLS_TO_SIDE; x <= CELLS_TO_SIDE; ++x) {
            bool isRim = (y < 0 && x != 0) || y == 4 || std::abs(x) == CELLS_TO_SIDE;
            grid.setBiomev({x, y}, 0);
            grid.setHardnessv({x, y}, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
            // && binds first: the open cells are the shaft at x 0 down to y 2. The bomb lies at
            // its bottom, with rock on both sides.
            grid.setResourcev({x, y}, isRim ? TILE_BORDER : x == 0 && y < 3 ? TILE_EMPTY : TILE_DIRT_START);
        }
    Level->map = tree().root()->add(makeScene<Map>("content/map/Map"));
    Level->map->biomes = {"grey"};
    Level->map->setTileData(grid);
    Level->map->init();
    Level->map->revealInitialState();
    auto lay = [] {
        auto bomb = as<CaveBomb>(Level->drops->networkSpawn(
            {.type = "cavebomb", .position = Level->map->getTilePos({0, 2}), .team = "team1"}));
        REQUIRE(bomb);
        return bomb;
    };
    CaveBomb* first = lay();
    Level->drops->networkPickup(first, "player1");
    party.steps(5);
    Level->drops->networkDrop(first, "player1");
    party.seconds(2);
    REQUIRE(first->activated);
    Dict saved = first->serialize();
    first->free();
    party.steps(2);

    auto loaded = makeScene<CaveBomb>("content/caves/bombcave/CaveBomb");
    loaded->deserialize(saved);
    Level->drops->loadDrop(loaded);
    loaded->setPosition(Level->map->getTilePos({0, 2}));
    // A Weak turns null when the bomb is freed, whereas loaded would be left dangling.
    Weak<CaveBomb> bomb = loaded;
    party.seconds(2.8);
    CHECK(bomb);
    party.seconds(0.4);
    CHECK(!bomb);
    // The blast spreads over time, so the far cells are checked after a wait.
    party.seconds(2.7);
    for (int way : {-1, 1}) {
        for (int x = 1; x <= REACH; ++x) CHECK(Level->map->isTileEmpty({x * way, 2}));
        CHECK(!Level->map->isTileEmpty({(REACH + 1) * way, 2}));
    }
}

TEST_CASE("a cave is as it was left for a player who joins and after a save is loaded") {
    for (auto id : {"helmet", "mushroom", "bomb", "seed", "iron", "water", "cobalt"}) {
        CAPTURE(id);
        Hollow cave(id);
        CHECK(cave.press(0));
        cave.steps(10);
        Dict saved = cave.at(0)->serialize();
        // Two ways out of the same cave: serialize for a save, writeTo for a player who joins.
        PackedByteStream told;
        cave.at(0)->writeTo(told);
        Hollow loaded(id), joined(id);
        loaded.at(0)->deserialize(saved);
        CHECK(!loaded.press(0));
        CHECK(loaded.at(0)->isVisible());
        CHECK(loaded.at(0)->serialize() == saved);
        auto in = PackedByteStream::fromBytes(told.data);
        CHECK(joined.at(0)->readFrom(in));
        CHECK(!joined.press(0));
    }
}

TEST_CASE("invalid calls about a cave change nothing and are logged") {
    Hollow cave("iron", 1);
    std::vector<std::string> lines;
    cave[0].log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    cave.on(1);
    auto wire = cave.at(1)->child<StateSynchronizer>();
    wire->request("player1", 0); // a call for another player, which is refused
    // The cave has no find 9, so the host logs this call like the one before it, which makes two
    // lines.
    wire->request("player2", 9);
    cave.steps(10);
    CHECK(lines.size() == 2);
    auto cut = PackedByteStream::fromBytes({1, 1});
    cave.at(0)->child<StateSynchronizer>()->setInitialData(cut);
    // Initial data that is cut short must leave the cave usable, so the next press still gets its
    // iron.
    CHECK(cave.press(1));
    cave.steps(10);
    CHECK(cave.drops(0, "iron").size() == 1);
    cave.on(0);
    CHECK(!Level->map->addLandmark({1'000'000, 0}, makeScene<Cave>("content/caves/watercave/WaterCave")));
    CHECK(lines.size() == 3);
}
