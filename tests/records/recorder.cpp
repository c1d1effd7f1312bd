// The recording of a run, and the watchers that look for achievements in it.
#include "systems/recorder/Recorder.h"
#include "content/gadgets/shield/Shield.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "systems/achievements/Achievements.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"

// Fills the recorder by hand in the first two tests, turns its content into bytes or a Dict,
// starts another recording and reads the first one back; `toBytes` serves as the measure of
// equality. The other two tests let a running `Night` do the work: a broken tile must reach the
// recorder, and changed values must reach the watchers within two steps. The services are globals,
// so `makeServices` or a `Night` has to come before their first use. Besides tiles and monsters, a
// recording carries the damage tables of `GameWorld`.
TEST_CASE("a recording arrives whole or not at all") {
    Game game;
    makeServices(game);
    Level->teams = {"team2", "team1"};
    Recorder->startRecording();
    Recorder->recordTileDestroyed({3, 7});
    Recorder->recordTileChangedType({-2, 9}, 1);
    CHECK(Recorder->recordMonsterKilled("flyer", "team1"));
    CHECK(Recorder->recordMonsterKilled("walker", "team2"));
    // The return value tells that this kind was turned down, unlike the two above.
    CHECK_FALSE(Recorder->recordMonsterKilled("scarabarm", "team2"));
    GameWorld->trackedDamageReceivedByTeamId["team1"]["walker"] = 12.5;
    // More entries than a recording carries for one team; the last check finds 255 of them.
    for (int i = 0; i < 300; ++i)
        GameWorld->trackedDamageDealtByTeamId["team2"]["gadget" + std::to_string(i)] = i;
    Bytes sent = Recorder->toBytes();

    Recorder->startRecording();
    // A different recording, so that a failed read which changes something shows up in the
    // comparison with `old`.
    Recorder->recordTileDestroyed({1, 1});
    Bytes old = Recorder->toBytes();
    // Tries each length from 0 up to one byte short of the whole. `fromBytes` must return false
    // and leave the present recording as it was, so it may not store anything before it has read
    // everything.
    for (size_t size = 0; size < sent.size(); ++size) {
        bool taken = Recorder->fromBytes(Bytes(sent.begin(), sent.begin() + long(size)));
        if (taken || Recorder->toBytes() != old) FAIL("cut at " << size);
    }
    Bytes greedy = sent;
    // The count has its lowest byte first, so the two tiles become 0xff000002, or 4,278,190,082.
    // The bytes that follow are far too few for that.
    greedy[3] = 0xff; // claims to have four thousand million tiles
    CHECK_FALSE(Recorder->fromBytes(greedy));

    REQUIRE(Recorder->fromBytes(sent));
    REQUIRE(Recorder->tileEvents.size() == 2);
    CHECK(Recorder->tileEvents[0].coord == Vec2(3, 7));
    CHECK(Recorder->tileEvents[0].type == TileDestroyedEvent::DESTROYED);
    CHECK(Recorder->tileEvents[1].type == 1);
    REQUIRE(Recorder->monsterEventsByTeamId["team1"].size() == 1);
    CHECK(Recorder->monsterEventsByTeamId["team1"][0].monsterId == "flyer");
    CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"]["walker"] == 12.5);
    // The table was filled with 300 entries, so a size of 255 shows that it was read from the
    // bytes.
    CHECK(GameWorld->trackedDamageDealtByTeamId["team2"].size() == 255);
}

TEST_CASE("a recording goes into a save and back, also from a save with one team") {
    Game game;
    makeServices(game);
    Level->teams = {"team1"};
    Recorder->startRecording();
    Recorder->recordTileDestroyed({3, 7});
    Recorder->recordMonsterKilled("flyer", "team1");
    // The deep copy keeps the saved data apart from whatever the recorder does to its own
    // afterwards.
    Dict saved = Recorder->serialize().deepCopy();
    Bytes before = Recorder->toBytes();
    // Without a fresh recording in between, the comparison would hold even if `deserialize` did
    // nothing.
    Recorder->startRecording();
    Recorder->deserialize(saved);
    CHECK(Recorder->toBytes() == before);
    // Builds the form with one team: the events of `team1` lie directly under `monsterEvents`,
    // without a level for the team. Reading it must give them to the level's only team.
    saved.set("monsterEvents", saved.get("monsterEvents").dict().get("team1"));
    Recorder->deserialize(saved);
    CHECK(Recorder->toBytes() == before);
}

TEST_CASE("a run records each tile that breaks") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
    REQUIRE(Recorder->initialMapData);
    auto before = Recorder->initialMapData->getRemainingMineableTileCount();
    // The night may have recorded tiles already, so the test counts from here.
    size_t known = Recorder->tileEvents.size();
    stage->MAP->revealTile({0, 1});
    Tile* tile = stage->MAP->getTile({0, 1});
    REQUIRE(tile);
    // Keeps a copy of the place, so that the tile isn't needed after the blow that breaks it.
    Vec2 cell(tile->coord);
    // The damage is high enough to break the tile with one hit.
    tile->hit({0, 1}, 10'000, "team1");
    night.seconds(0.5);
    REQUIRE(Recorder->tileEvents.size() == known + 1);
    CHECK(Recorder->tileEvents.back().coord == cell);
    // the recorder keeps the mine as it was at the start of the run
    CHECK(Recorder->initialMapData->getRemainingMineableTileCount() == before);
}

TEST_CASE("achievements in a level are earned at their threshold, not before") {
    Night night;
    night.start();
    night.seconds(3);
    Tarrow* tarrow = Tarrows->first();
    // Passes the opposite value along with the new one, so a second `enter(true)` without leaving
    // is again a change from false to true.
    auto enter = [](bool inside) { Data->event("team1.event.tarrows.insidekolv", !inside, inside); };
    struct Feat {
        const char* id;
        std::function<void()> almost, done;
    };
    const Feat feats[] = {
        {"KOLV_LOWHEALTH", [] { Data->apply("team1.monsters.cycle", 1); },
         [] {
             // Health goes down to 1 % before the cycle changes. In the step before, the cycle
             // changed with health untouched, and that must not be enough.
             Data->apply("team1.kolv.health", Data->real("team1.kolv.maxhealth") * 0.01);
             Data->apply("team1.monsters.cycle", 2);
         }},
        {"RESOURCES_COBALTSTACK", [] { Data->apply("team1.inventory.sand", 7); },
         [] { Data->apply("team1.inventory.sand", 8); }},
        {"SHIELD_STRONG",
         [] {
             // The two strengths count together: 80 + 119 = 199 is too little, 80 + 120 = 200
             // earns it.
             Data->apply("team1.shield.strength", 80), Data->apply("team1.shield.additionalstrength", 119);
         },
         [] {
             Data->apply("team1.shield.strength", 80), Data->apply("team1.shield.additionalstrength", 120);
         }},
        {"TARROW_MARATHON", [] { GameWorld->achievementStats["player1.travelledDistance"] = 100'000; },
         [] { GameWorld->achievementStats["player1.travelledDistance"] = 176'000; }},
        {"TARROW_BOTTOM", [=] { tarrow->setPosition({0, 2400}); }, [=] { tarrow->setPosition({0, 2500}); }},
        {"TARROW_TIMELY", // two seconds before the monsters is too early
         [=] {
             // The last entry is at 110 and the monsters come at 112, two seconds later.
             GameWorld->runTime = 100, enter(true);
             GameWorld->runTime = 110, enter(true);
             GameWorld->runTime = 112, Data->apply("team1.monsters.wavepresent", true);
         },
         [=] {
             // The flag has to go back to false first, or setting it to true would be no change.
             // This time the entry and the monsters share the time 140.
             Data->apply("team1.monsters.wavepresent", false);
             GameWorld->runTime = 140, enter(true);
             Data->apply("team1.monsters.wavepresent", true);
         }},
        {"RELICHUNT_SPEEDY", [] { GameWorld->runTime = 1300, Data->apply("game.over", "lost"); },
         [] { GameWorld->runTime = 1100, Data->apply("game.over", "won"); }},
    };
    // The feats share one night and each leaves its values to the next, so their order matters;
    // the one that ends the game comes last. Two steps after each change give the watchers time to
    // notice it. An open achievement is one that isn't earned yet.
    for (auto& feat : feats) {
        CAPTURE(std::string(feat.id));
        feat.almost();
        night.steps(2);
        CHECK(Achievements->isOpen(feat.id));
        feat.done();
        night.steps(2);
        CHECK_FALSE(Achievements->isOpen(feat.id));
    }
}
