// The start of a relic hunt, and the music on the way home with the relic.
#include "content/gamemode/relichunt/Relichunt.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"
#include "tests/map/Open.h"

TEST_CASE("the relic's music goes on when a relic that was put down during the intro is taken again") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
    auto mode = as<Relichunt>(Level->mode);
    auto player = [&](const char* name) { return mode->child<SoundPlayer>(name); };
    // Intro and loop are two players. The loop stays silent at -60 dB until the intro is over and
    // the relic is carried.
    auto intro = player("RelicRetrievalLayer1Intro"), loop = player("RelicRetrievalLayer1Loop");
    openCells({0, 0}, {1, 12}, [&] { night.steps(2); });
    Tarrows->first()->teleport({0, 250}); // far from the Kolv, which would take the relic in
    // The level owns the relic and may remove it, so the weak reference is tested before each use.
    Weak<Carryable> relic =
        Level->drops->networkSpawn({.type = "relic", .position = {0, 240}, .carriers = {"player1"}});
    night.seconds(1.5);
    REQUIRE(mode->started);
    REQUIRE((relic && relic->isCarried()));
    CHECK(intro->isPlaying());
    CHECK(intro->volume() == doctest::Approx(0));
    CHECK(loop->volume() == -60);
    // The stage's usual music is held back while the relic is carried, and is free again once the
    // relic lies on the ground.
    CHECK(stage->blockMusic);
    Level->drops->networkDrop(relic, "player1");
    relic->gravityScale = 0; // keeps the relic where it is
    // Passes the whole length of the intro while nobody carries the relic, so the intro ends
    // without the loop becoming audible.
    night.seconds(intro->length() + 0.5);
    CHECK_FALSE(intro->isPlaying());
    CHECK_FALSE(stage->blockMusic);
    CHECK(loop->volume() == -60);
    REQUIRE(relic);
    // The Tarrow has to be at the relic to take it, and gets a few steps to arrive there.
    Tarrows->first()->teleport(relic->position());
    night.steps(5);
    Level->drops->networkPickup(relic, "player1");
    night.seconds(0.5);
    REQUIRE((relic && relic->isCarried()));
    // The intro was used up while the relic lay there, so the second pickup must go straight to
    // the loop at full volume.
    CHECK(loop->isPlaying());
    CHECK(loop->volume() == doctest::Approx(0));
}

// Layers that play over each other only stay in step from one round to the next if they have the
// same length.
TEST_CASE("each Tarrow's music for the relic and for the last wave has layers of the same length") {
    Game game;
    for (std::string kind : {"TARROW1", "TARROW2", "TARROW3", "TARROW4"}) {
        CAPTURE(kind);
        auto lasts = [&](const char* layer) { return mixer().length("content/music/" + kind + " " + layer); };
        double home = lasts("Relic Retrieval Layer 1 [loop]"), wave = lasts("Final Push Layer 1 [loop]");
        // Two lengths of 0 would be equal as well, so the comparisons below need real lengths
        // first.
        CHECK((home > 0 && wave > 0));
        CHECK(lasts("Relic Retrieval Layer 1 [intro]") == home);
        CHECK(lasts("Relic Retrieval Layer 2 [loop]") == home);
        CHECK(lasts("Final Push Layer 2 [loop]") == wave);
    }
}

TEST_CASE("a gadget that was kept from a lost run is given once") {
    // The first round has a kept gadget that is still to be given, the second one that an earlier
    // run has already had.
    for (bool used : {false, true}) {
        CAPTURE(used);
        Night night;
        auto press = std::make_shared<Upgrade>();
        press->id = press->trId = "press", press->type = "gadget";
        press->takeslots = {"cellar"};
        Data->gadgets.set("press", press);
        GameWorld->gadgetToKeep = "press";
        GameWorld->keptGadgetUsed = used;
        night.start();
        CHECK(holds(GameWorld->boughtUpgrades, "team1.press") == !used);
        // The given gadget is counted against the team's gadgets, which brings the number from 0
        // to -1. Without a gift it stays at 0.
        CHECK(Data->real("team1.inventory.gadget") == (used ? 0 : -1));
        CHECK(GameWorld->keptGadgetUsed);
        // A gadget that was used up before is forgotten at the start of the run, while one that is
        // given now keeps its name and is only marked as used.
        CHECK(GameWorld->gadgetToKeep == (used ? "" : "press"));
        if (used) continue;
        night.seconds(1.5);               // until the new run has been saved
        SaveGame->loadRollingMetaState(); // as the next start of the program does
        // Loading replaces the mark in memory, so it is true only if the save was written with it.
        // Otherwise another start of the program would give the gadget again.
        CHECK(GameWorld->keptGadgetUsed);
    }
}

TEST_CASE("a kept gadget waits for another run if this one has the same gadget from the start") {
    Night night;
    GameWorld->gadgetToKeep = "drillbot";
    // Changes the start data before the level is built, so that this run begins with a drillbot of
    // its own.
    night.spoil = [](LevelStartData& data) {
        data.loadout->modeConfig.set(Const::MODE_CONFIG_WORLDMODIFIERS, List{"worldmodifiervovideded"});
    };
    night.start();
    // One gadget and not two: the kept one isn't added to its double, and stays kept and unused
    // for a later run.
    CHECK(Level->getKolv("team1")->getCellarGadgets().size() == 1);
    CHECK(GameWorld->gadgetToKeep == "drillbot");
    CHECK_FALSE(GameWorld->keptGadgetUsed);
}

TEST_CASE("a kept gadget that only fights waits for a run with monsters") {
    Night night;
    GameWorld->gadgetToKeep = "chainsaw";
    // Night::start() isn't used here, because the loadout has to get its world modifier while
    // runInSmallMine() makes it.
    Lobby->simpleAdd(-1);
    auto peace = [](Loadout& run) { run.modeConfig.set("world-modifiers", List{"worldmodifiernomonsters"}); };
    StageManager->startStage("stages/level/level", StageData(runInSmallMine(1, 1, peace), {false}));
    night.seconds(5);
    CHECK_FALSE(holds(GameWorld->boughtUpgrades, "team1.chainsaw"));
    // The gadget wasn't given, so it mustn't be marked as used either, or the next run with
    // monsters would go without it.
    CHECK_FALSE(GameWorld->keptGadgetUsed);
}

TEST_CASE("the first wave is weak and announced, and no second wave joins one of the first three") {
    Night night;
    night.start();
    auto of = [](std::string_view key) { return Data->of("team1", key); };
    CHECK(of(".monstermodifiers.onetimewavestrengthmultiplier") == 0.5);
    CHECK(of(".wavemeter.warner") == true);
    // Checks both sides of the limit: antistall is off with a cycle of 0 or 2, and comes on with
    // 3.
    for (int64_t waves : {0, 2, 3}) {
        Data->apply("team1.monsters.cycle", waves);
        CHECK(of(".monsters.antistall") == (waves == 3));
    }
}

TEST_CASE("each wave has its drums") {
    Night night;
    night.start();
    night.seconds(3);
    auto drums = Audio->child<SoundPlayer>("BattleMusic");
    CHECK(!drums->isPlaying());
    Data->apply("team1.monsters.wavepresent", true);
    // There is no step in between, so the change of the value itself has to start the drums. Their
    // end is less strict and may take up to seven seconds.
    CHECK(drums->isPlaying());
    Data->apply("team1.monsters.wavepresent", false);
    night.seconds(7);
    CHECK(!drums->isPlaying());
}
