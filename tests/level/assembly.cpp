// Building a level from its start data: which things and players it has, and that damaged data is refused.
#include "content/kolv/Kolv.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/physics/Physics.h"
#include "game/Tarrows.h"
#include "stages/level/LevelTarrowSpawner.h"
#include "tests/level/Night.h"

// Builds levels through Night::start and compares what then stands in Level and Tarrows with what
// the start data asked for. Data is changed through spoil, which start calls just before it opens
// the stage, so it has to be set first. Expected failures are counted with takeErrors, which also
// empties the list, so a count covers what happened since the last call. Tables of cases get a new
// Night per row, so no row inherits a level.
TEST_CASE("a level gets its worlds, Kolvs, monster directors and Tarrows from its start data") {
    struct Case {
        std::string_view what;
        int teams, entries;
        bool restarted;
        std::string stands;
        size_t errors;
    };
    const std::string one = "team1World team1Kolv MonsterManager-team1 ",
                      both = one + "team2World team2Kolv MonsterManager-team2 ";
    // The expected names are in the order in which the loops below join them. In the last row
    // three teams meet a mine with two shafts, so the third is left out, and the two others must
    // stand in spite of the two errors.
    const Case cases[] = {
        {"a new run", 1, 1, false, one + "player1", 0},
        {"the same run restarted", 1, 1, true, one + "player1", 0},
        {"two Kolvs", 2, 2, false, both + "player1", 0},
        {"a third Kolv without an entrance to the mine", 3, 2, false, both + "player1", 2},
    };
    for (auto& c : cases) {
        INFO(c.what);
        Night night;
        auto stage = night.start(c.teams, c.entries, c.restarted);
        REQUIRE(stage);
        CHECK(night.takeErrors().size() == c.errors);
        std::string stands;
        for (auto& [team, kolv] : Level->kolvsByTeamId) {
            Node* world = Level->worldsByTeamId[team];
            stands += world->name() + " " + kolv->name() + " " + Level->monstersByTeamId[team]->name() + " ";
            // smallMine puts the second shaft 20 columns to the right, and a column is 24 wide: 20
            // * 24 = 480.
            CHECK(world->as2D()->position().x == (team == "team2" ? 480 : 0));
            CHECK(std::abs(kolv->position().x - world->as2D()->position().x) < 1);
        }
        for (Tarrow* tarrow : Tarrows->getAll()) stands += tarrow->name();
        CHECK(stands == c.stands);
        CHECK(stage->presentPlayerIds == std::vector<std::string>{"player1"});
        Tarrow* tarrow = Tarrows->first();
        Vec2 start = Level->loadout->getLoadoutTarrowByPlayerId("player1")->position;
        CHECK(start == Level->getKolv("team1")->getTarrowPosition());
        CHECK(tarrow->position().distanceTo(start) < 3);
    }
}

TEST_CASE("more players mean stronger monsters and harder rock") {
    Night night;
    night.start(2, 2);
    // Players 2 to 4 join team1, which then has four with player1, and player 5 is alone in team2.
    // So team2's strength stays at 1.
    for (int player = 2; player <= 5; ++player) { // four more players
        auto other = make<Tarrow>();
        other->playerId = "player" + std::to_string(player), other->teamId = player == 5 ? "team2" : "team1";
        other->peerId = 9;
        night.root()->add(other);
        Tarrows->registerTarrow(other);
    }
    CHECK(Data->real("team1.monsters.strengthmodfromplayercount") == 2.39);
    CHECK(Data->real("team2.monsters.strengthmodfromplayercount") == 1);
    // Approx allows 0.002 * (1 + 3.26), so about 0.0085 to either side.
    CHECK(Data->real("map.tilebasehealth") == doctest::Approx(3.26).epsilon(0.002));
}

TEST_CASE("damaged start data is reported, and leaves no half-built level") {
    struct Case {
        std::string_view what;
        std::function<void(LevelStartData&)> spoil;
        bool stands;
    };
    const Case cases[] = {
        {"no mine", [](auto& start) { start.tileData = nullptr; }, false},
        {"no loadout", [](auto& start) { start.loadout = nullptr; }, false},
        {"a path for a world", [](auto& start) { start.loadout->worldId = "../../worlds/world1"; }, true},
        {"a path for a mode", [](auto& start) { start.loadout->modeId = "../relichunt"; }, true},
    };
    for (auto& c : cases) {
        INFO(c.what);
        Night night;
        night.spoil = c.spoil;
        auto stage = night.start();
        CHECK(night.takeErrors().size() == 1);
        // stands turns into a number here: true asks for exactly one, false for none.
        CHECK(Tarrows->getAll().size() == c.stands);
        CHECK(Level->kolvsByTeamId.size() == c.stands);
        CHECK(bool(Level->mode) == c.stands);
        CHECK((stage && stage->isLevelBuilt) == c.stands);
    }
}

TEST_CASE("spawn data that was cut off spawns nobody") {
    Night night;
    auto stage = night.start();
    auto spawner = stage->levelTarrowSpawner;
    Bytes whole = LevelTarrowSpawner::stageSpawnData();
    // Tries the data cut at 0 bytes, at 1 and so on up to one byte short of the whole, and wants
    // one error per cut.
    for (size_t length = 0; length < whole.size(); ++length) {
        spawner->spawnInitial(Bytes(whole.begin(), whole.begin() + long(length)));
        CHECK(night.takeErrors().size() == 1);
    }
    spawner->networkDespawn(99, 0); // an unknown player
    CHECK(Tarrows->getAll().size() == 1);
    CHECK(Level->loadout->tarrows.size() == 1);
}

TEST_CASE("a run's own gravity ends with the run") {
    Night night;
    double usual = physics().gravityStrength;
    // The checks below show the keys: 1 sets gravity, 3 the linear damping.
    night.spoil = [](LevelStartData& start) { start.loadout->globalAreaOverrides = {{1, -20}, {3, 0.5}}; };
    night.start();
    CHECK(physics().gravityStrength == -20);
    CHECK(physics().linearDamping == 0.5);
    // usual was read before the run, so this shows that leaving for another stage puts the old
    // value back.
    StageManager->startStage("stages/title/title");
    night.seconds(2);
    CHECK(physics().gravityStrength == usual);
}
