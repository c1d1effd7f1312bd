// A guest reports its hits and broken tiles. They become part of the run's statistics, so the host must check
// them.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/PrimaryWeapon.h"
#include "content/weapons/WeaponSynchronizer.h"
#include "engine/net/Call.h"
#include "game/Tarrows.h"
#include "systems/network/PackedByteStream.h"
#include "tests/hunt/Hunt.h"
#include <chrono>

// Plays hunts with a host and a guest in one process and checks what the host makes of the guest's
// reports. hunt[0] or hunt[1] makes that machine's globals, such as Level, Tarrows and GameWorld,
// the current ones, so a test selects a machine before it acts or looks, and again after time has
// passed. The reports go out as calls to the host, then the hunt is stepped, and the checks read
// the host's state.
TEST_CASE("a guest can't flood the host's statistics with made-up sources of damage") {
    Hunt hunt;
    hunt[0];
    Data->apply("team1.kolv.maxhealth", 1e6), Data->apply("team1.kolv.health", 1e6);
    Monsters::of("team1")->networkSpawnMonster("walker", "left");
    hunt[1];
    Level->getKolv("team1")->stations[0]->useHit(Tarrows->local.first());
    hunt.seconds(3);
    hunt[1];
    auto monster = tree().first<Monster>("team1-monster");
    REQUIRE(monster);
    PackedByteStream hits;
    constexpr int COUNT = 60'000;
    // The number of entries goes first, as 16 bits, so it must stay below 65'536. For each entry
    // an id, a name and two floats follow.
    hits.encodeU16(COUNT);
    for (int i = 0; i < COUNT; ++i) {
        hits.encodeU32(monster->UID);
        // Every entry names another source, "source0" to "source59999", so a table with a line for
        // each source would grow by 60'000 lines.
        hits.encodeVar("source" + std::to_string(i));
        hits.encodeFloat(0), hits.encodeFloat(0);
    }
    auto station = Level->getKolv("team1")->stations[0];
    REQUIRE(!station->getControlledWeapons().empty());
    Call(station->weaponSynchronizer, "take_hits",
         {int64_t(station->getControlledWeapons()[0]->UID), hits.data})
        .toHost();
    // The time is only printed. What decides the test is the number of lines.
    auto start = std::chrono::steady_clock::now();
    hunt.steps(5);
    std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    hunt[0];
    MESSAGE(passed.count() << " s, " << GameWorld->trackedDamageDealtByTeamId["team1"].size() << " lines");
    CHECK(GameWorld->trackedDamageDealtByTeamId["team1"].size() < 200);
    for (size_t machine : {0, 1}) hunt[machine].takeErrors();
}

TEST_CASE("a tile that a guest breaks can't count for a made-up team") {
    Hunt hunt(1, withMeeting(), [](LevelStartData& data) {
        // Four tiles of column 0, from y = -1 to y = 2, lose their hardness and resource before
        // the level is built.
        for (int y = -1; y < 3; ++y)
            data.tileData->setHardnessv({0, y}, 0), data.tileData->setResourcev({0, y}, TILE_EMPTY);
    });
    hunt[1];
    std::string team(1'000'000, 'x');
    int sent = 0;
    // Only the first destructable tile is hit: once sent is 1 the condition fails for all the
    // others.
    for (auto& node : Level->map->tilesNode->children())
        if (auto tile = as<Tile>(node.get()); tile && tile->mark("destructable") && sent == 0) {
            Call(Level->map->tilesNode, "propagate_hit", {tile->coord, Vec2(0, 1), 1000.0, team, "tarrow1"})
                .toHost();
            ++sent;
        }
    REQUIRE(sent > 0);
    hunt.seconds(1);
    hunt[0];
    // The length of the longest key is enough here: a key made from the team's name would have
    // over a million characters, whatever else is in it.
    size_t longest = 0;
    for (auto& [key, value] : GameWorld->runStats) longest = std::max(longest, std::string(key).size());
    CHECK(longest < 100);
    for (size_t machine : {0, 1}) hunt[machine].takeErrors();
}

TEST_CASE("a guest that tells of two thousand throws at once doesn't halt the host") {
    using Arguments = std::function<std::vector<Value>(const Tarrow&, int)>;
    const std::tuple<const char*, const char*, Arguments> throws[] = {
        {"tarrow3", "networkThrowKunai",
         [](auto& tarrow, int) { return std::vector<Value>{false, Vec2(1, 0), tarrow.globalPosition()}; }},
        {"tarrow2", "networkShootPinball", [](auto& tarrow, int i) {
             return std::vector<Value>{tarrow.globalPosition(), 1.0, 0.0, Vec2(100, 40), 1, i};
         }}};
    for (auto& [kind, operation, arguments] : throws) {
        CAPTURE(std::string(operation));
        auto hunters = [&](LevelStartData& data) {
            playAs(data, kind, 8);
            data.loadout->tarrows[1]->peerId = 0;
        };
        Hunt hunt(1, withMeeting(), hunters, 2);
        hunt.seconds(2);
        hunt[1];
        Tarrow* tarrow = Tarrows->local.first();
        // No step runs between the calls, so all 2000 are made before either machine moves on.
        for (int i = 1; i <= 2000; ++i) Call(tarrow, operation, arguments(*tarrow, i)).toHost();
        // The guest is stepped alone and before the clock starts, so that the time below is the
        // host's work only.
        hunt[1].steps(1);
        auto start = std::chrono::steady_clock::now();
        hunt[0].steps(60);
        CHECK(std::chrono::steady_clock::now() - start < std::chrono::seconds(2)); // it took 25
    }
}

TEST_CASE("a guest's last hit before getting up reaches the host") {
    Hunt hunt(1);
    hunt.road->weather = {.delay = 0.05};
    hunt[0];
    Monsters::of("team1")->networkSpawnMonster("walker", "left");
    hunt.seconds(0.5);
    hunt[1];
    auto seat = Level->getKolv("team1")->stations[0];
    seat->useHit(Tarrows->local.first());
    hunt.seconds(0.5);
    hunt[1].tap("kolv_battle");
    hunt.seconds(0.6);
    hunt[1];
    // Hit and exit follow each other without a step between them, so the host hears of both at
    // nearly the same time.
    seat->getControlledWeapons()[0]->hitMonster(tree().first<Monster>("team1-monster"), "laser", 10, 0);
    seat->forceTarrowExit();
    hunt.seconds(1);
    hunt[0];
    auto walker = tree().first<Monster>("team1-monster");
    // Exactly 10 must be missing: a lost hit would leave full health, and one counted twice would
    // take 20.
    CHECK(walker->currentHealth == walker->maxHealth - 10);
}
