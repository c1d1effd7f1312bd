// Waves in a whole level: how heavy they are, how they begin and end, and what happens if nobody fights.
#include "content/gamemode/relichunt/Relichunt.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/ambience/BattleAmbience.h"
#include "content/monster/waves/WaveGenerator.h"
#include "game/Tarrows.h"
#include "tests/monsters/Battle.h"
#include <filesystem>

// Runs waves from the countdown to the last kill and compares the team's data before and after. A
// wave begins when the cooldown runs out or through startWave, and ends through beatWave or
// instantlyKillWave, which moves the cycle on and sets up the next countdown. Properties of
// monsters, such as weight, health or group size, are changed before the monsters they concern are
// chosen or spawned. Some cases ask the generator for a wave directly, without any fight.
TEST_CASE("a wave comes, hurts the Kolv and is beaten, and the countdown to the next one begins") {
    Battle battle;
    double full = Battle::get(".monsters.wavecooldown"), health = Battle::get(".kolv.health");
    battle.seconds(1);
    // the countdown waits until the player has dug or has brought iron home
    CHECK(Battle::get(".monsters.wavecooldown") == full);
    // The test case runs anew for each subcase, so each trigger has to start the countdown alone,
    // from a fresh battle.
    SUBCASE("eight tiles are dug") { Data->apply("map.tilesdestroyed", 8); }
    SUBCASE("iron is brought home") { Battle::set(".inventory.iron", 1); }
    battle.seconds(1);
    CHECK(Battle::get(".monsters.wavecooldown") == doctest::Approx(full - 1).epsilon(0.01));

    Battle::set(".monsters.wavecooldown", 0.01);
    // The wave is announced first: after 1.9 seconds it is present but has no monsters, and the
    // first appear within the next second.
    battle.seconds(1.9);
    CHECK(Data->flag("team1.monsters.wavepresent"));
    CHECK(battle.living().empty());
    battle.seconds(1);
    CHECK(!battle.living().empty());
    // Waits at most a minute and stops at the first change of health.
    for (int patience = 60; patience > 0 && Battle::get(".kolv.health") == health; --patience)
        battle.seconds(1);
    CHECK(Battle::get(".kolv.health") < health);
    REQUIRE(battle.beatWave());
    CHECK(Battle::get(".monsters.cycle") == 1);
    CHECK(GameWorld->runStats["team1.monsters_killed"].real() >= 1);
    double next = Battle::get(".monsters.wavecooldown");
    battle.seconds(5);
    CHECK(Battle::get(".monsters.wavecooldown") < next);
    // The group must be empty, so the bodies of beaten monsters have to be gone from the tree as
    // well.
    CHECK(tree().group("team1-monster").empty());
}

TEST_CASE("in every world, at every difficulty, waves are as heavy as they should be") {
    Battle battle;
    auto generator = battle.monsters->child<WaveGenerator>();
    std::vector<std::string> warnings;
    // Collects everything above plain information, and the list is checked once after all worlds.
    battle.log.listen([&](Log::Level level, std::string_view line) {
        if (level != Log::Level::Info) warnings.emplace_back(line);
    });
    for (int world = 1; world <= 7; ++world) {
        CAPTURE(world);
        auto kinds = Data->gameProperties.find("monstersbyworld.", "world" + std::to_string(world));
        REQUIRE(kinds);
        Data->apply("monsters.allowedtypes", *kinds);
        for (int difficulty : {-2, 0, 2})
            for (double weight : {15, 56, 150, 400, 1000})
                for (int round = 0; round < 5; ++round) {
                    Level->loadout->difficultyByTeamId["team1"] = difficulty;
                    Wave wave = generator->generateWave(weight, 1);
                    // A tenth of the weight plus 5 is allowed: 8.5 to 21.5 for a goal of 15, and
                    // 895 to 1105 for 1000. The fixed part helps small waves, where a single
                    // monster weighs a lot.
                    CHECK(std::abs(wave.getWeight() - weight) <= weight * 0.1 + 5);
                    CHECK(wave.getMonsterCount() > 0);
                }
    }
    CHECK(warnings.empty());
}

TEST_CASE("waves use only monsters that the land, the weight of the wave and the last wave allow") {
    Battle battle;
    auto generator = battle.monsters->child<WaveGenerator>();
    Battle::set(".monsters.allowedtypes", "mucker"); // a list with one entry may be a plain text
    CHECK(generator->generateWave(60, 1).monsters == std::vector<std::string>{"mucker"});
    Battle::set(".monsters.allowedtypes", List{"walker", "mucker", "rockman"});
    Data->apply("rockman.minrunweight", 80);
    // The choice is random, so a single wave without a rockman would prove little.
    for (int round = 0; round < 20; ++round)
        CHECK(std::ranges::count(generator->generateWave(60, 2).monsters, "rockman") == 0);
    Data->apply("mucker.repeatable", false);
    generator->lastMonsters = {{"mucker"}};
    // The rockman is still too heavy and the mucker was in the last wave, so only the walker is
    // left.
    CHECK(generator->generateWave(60, 1).monsters == std::vector<std::string>{"walker"});
    // The first entry is the one that counts as the last wave. The mucker now stands behind it and
    // may return.
    generator->lastMonsters = {{"walker"}, {"mucker"}};
    bool returns = false;
    for (int round = 0; round < 20; ++round)
        returns |= std::ranges::count(generator->generateWave(60, 1).monsters, "mucker") > 0;
    CHECK(returns);
}

// Holds all monsters still on the host, and watches which monsters the game sends to end the standstill.
TEST_CASE("a battle that stalls is pushed on, until a new wave comes over the old one") {
    Battle battle;
    Battle::set(".monsters.antistall", true);
    Battle::set(".monsters.waveinterval", 80);
    Battle::set(".kolv.maxhealth", 100000), Battle::set(".kolv.health", 100000);
    battle.startWave();
    Monsters& monsters = *battle.monsters;
    // Renews the stun every quarter second. The living are asked for each time, so monsters that
    // arrive during the standstill are held too.
    auto hold = [&](double time) {
        for (; time > 0; time -= 0.25) {
            for (Monster* monster : battle.living()) monster->sustainStun(100, 5);
            battle.seconds(0.25);
        }
    };
    double full = GameWorld->getTimeBetweenWaves("team1");
    for (int patience = 400; patience > 0 && !monsters.forceCountdown; --patience) hold(0.25);
    // The tolerance is about 0.4 seconds, which leaves room for the quarter seconds in which hold
    // advances.
    CHECK(monsters.timeBattleStalled == doctest::Approx(12).epsilon(0.03));
    // The stalled wave already counts as finished here, although its monsters are still alive.
    CHECK(Battle::get(".monsters.cycle") == 1);
    CHECK(Battle::get(".monsters.wavecooldown") == doctest::Approx(full).epsilon(0.01));
    CHECK(GameWorld->runStats["team1.waves_stalled"].real() == 1);

    SUBCASE("extra monsters come, and then the next wave") {
        for (auto breed : {"tick", "worm", "beast", "hornet", "bolter", "breeder"})
            // leaves out monsters that come in groups, and those that a stun kills
            Data->apply(std::string(breed) + ".weight", 0);
        for (int escalation = 0; escalation < 3; ++escalation) {
            size_t heads = battle.living().size();
            // Waits until the number of living monsters changes, which is when the next helpers
            // arrive.
            for (int patience = 400; patience > 0 && battle.living().size() == heads; --patience) hold(0.25);
            // Two monsters come after 30 seconds, three after 50 and four after 70.
            CHECK(battle.living().size() == heads + 2 + size_t(escalation));
            CHECK(monsters.timeBattleStalled == doctest::Approx(30 + 20 * escalation).epsilon(0.02));
        }
        size_t heads = battle.living().size();
        for (int patience = 400; patience > 0 && monsters.forceCountdown; --patience) hold(0.25);
        CHECK(monsters.waveTime < 0);
        CHECK(battle.living().size() >= heads);
        CHECK(Battle::get(".monsters.additionalwaveweight") > 40);
        // Still 1, because this cycle was counted when the countdown was forced. Beating the new
        // wave brings it to 2.
        CHECK(Battle::get(".monsters.cycle") == 1);
        REQUIRE(battle.beatWave());
        CHECK(Battle::get(".monsters.cycle") == 2);
    }
    SUBCASE("the last wave comes meanwhile, and runs to its end") {
        hold(5);
        monsters.startFinalAct();
        hold(5);
        CHECK(!monsters.forceCountdown);
        REQUIRE(monsters.currentWave);
        CHECK(monsters.currentWave->getWeight() >= 715); // the goal is 800, which waves only meet roughly
        size_t all = monsters.spawnPlan.size();
        double before = GameWorld->runStats["team1.monsters_killed"].real();
        REQUIRE(battle.beatWave());
        // Monsters left from the stalled wave are killed as well, so there may be more kills than
        // the last wave had planned.
        CHECK(GameWorld->runStats["team1.monsters_killed"].real() - before >= double(all));
    }
}

TEST_CASE("heavy damage makes the next wave weaker, and little damage makes it stronger") {
    struct {
        // The strength before and after a wave with this harm. The last row shows the upper limit:
        // no harm raises 1 by 0.15, but 1.25 stops at 1.3 instead of reaching 1.4.
        double harm, before, after;
    } cases[] = {{300, 1, 0.9}, {0, 1, 1.15}, {140, 1.1, 1.05}, {2000, 0.8, 0.7}, {0, 1.25, 1.3}};
    Battle battle;
    for (auto& test : cases) {
        CAPTURE(test.harm);
        battle.startWave();
        Battle::set(".monsters.waveStrengthModifier", test.before);
        // Set after the wave has started and before it is ended, since the end of the wave is what
        // turns the harm into a new strength.
        battle.monsters->waveDamageCounter = test.harm;
        battle.monsters->instantlyKillWave();
        CHECK(Battle::get(".monsters.waveStrengthModifier") == doctest::Approx(test.after));
    }
}

TEST_CASE("a player who stays at the weapons after a wave makes the next one come sooner") {
    Battle battle;
    battle.startWave();
    Level->getKolv("team1")->stations[0]->useHit(Tarrows->first());
    battle.seconds(0.5);
    battle.tap("kolv_battle"); // ends the pause that began when the player sat down
    REQUIRE(battle.beatWave());
    // The battle goes on for a while after the last kill: the flag is still set here and gone 5.1
    // seconds later.
    CHECK(Data->flag("team1.monsters.wavebattle"));
    battle.seconds(5.1);
    CHECK(!Data->flag("team1.monsters.wavebattle"));
    Battle::set(".monsters.wavecooldown", 9);
    battle.seconds(2);
    // The countdown runs at double speed: two seconds take 4 from 9 and leave 5, where the normal
    // pace would leave 7.
    CHECK(Battle::get(".monsters.wavecooldown") == doctest::Approx(5).epsilon(0.02));
}

TEST_CASE("each kind of monster is heard as long as it lives, and calls once a wave") {
    Battle battle;
    auto sound = [&](const char* name) { return battle.monsters->descendant<MonsterAmbience>(name); };
    battle.startWave();
    Monster* first = battle.spawn("rockman");
    battle.steps(2);
    CHECK(sound("rockman_call")->isPlaying());
    CHECK(sound("rockman_loop")->isPlaying());
    CHECK(!sound("flyer_call")->isPlaying());
    battle.seconds(4);
    // Measured with one rockman, so that the second can be heard as a rise of 7.5 in the same
    // loop.
    double alone = sound("rockman_loop")->volume();
    battle.spawn("rockman");
    battle.seconds(1);
    CHECK(sound("rockman_loop")->volume() == doctest::Approx(alone + 7.5).epsilon(0.05));
    // The second rockman must not start the call again, because its kind has already called in
    // this wave.
    CHECK(!sound("rockman_call")->isPlaying());
    CHECK(first->alive());
    for (Monster* monster : battle.living()) monster->hit("laser", 1000, 0);
    battle.seconds(5);
    CHECK(!sound("rockman_loop")->isPlaying());
}

TEST_CASE("monsters of a group come one behind the other, and the rest of the wave waits") {
    Battle battle;
    Data->apply("walker.groupsize", 4), Data->apply("walker.interspawntime", 1);
    battle.startWave();
    double before = battle.monsters->waveTime;
    battle.monsters->networkSpawnMonster("walker", "left");
    double held = before - battle.monsters->waveTime;
    // Four walkers one second apart need three seconds from the first to the last, so the clock of
    // the wave is set back by at least that much.
    CHECK(held >= 3);
    CHECK(held <= 6);
    battle.steps(2);
    CHECK(battle.living().size() == 1);
    as<LevelStage>(StageManager->currentStage)->pause(true);
    // Without the pause the other three would have come in this time.
    battle.seconds(8);
    CHECK(battle.living().size() == 1);
    as<LevelStage>(StageManager->currentStage)->unpause(true);
    battle.seconds(6.1);
    // At least four rather than exactly four, because the wave may add monsters of its own.
    CHECK(battle.living().size() >= 4);
    battle.monsters->networkSpawnMonster("walker", "left");
    battle.steps(2);
    size_t heads = battle.living().size();
    // The first walker of the second group is already there. Losing the run must drop those that
    // are still waiting.
    battle.monsters->onGameLost();
    battle.seconds(8);
    CHECK(battle.living().size() == heads);
}

TEST_CASE("a wave whose monsters have no health is logged and ends") {
    Battle battle;
    for (auto& kind : MonsterKind::all()) Data->apply(kind.breed, ".health", 0);
    battle.startWave();
    // Read at the start, as the plan gets shorter while the wave runs. Each planned monster must
    // give one error.
    size_t all = battle.monsters->spawnPlan.size();
    CHECK(battle.beatWave());
    CHECK(battle.takeErrors().size() == all);
    CHECK(Battle::get(".monsters.cycle") == 1);
}

TEST_CASE("a run without monsters counts its waves all the same") {
    Battle battle;
    // With no weight there is nothing to spawn, so the wave has to be counted and the next
    // countdown started without a single kill.
    as<Relichunt>(Level->mode)->runWeightOverride = 0;
    battle.startWave();
    CHECK(!Data->flag("team1.monsters.wavepresent"));
    CHECK(Battle::get(".monsters.cycle") == 1);
    CHECK(Battle::get(".monsters.wavecooldown") > 1);
}

TEST_CASE("a wave goes on from a save") {
    Battle battle;
    battle.startWave();
    battle.seconds(3);
    Dict saved = battle.monsters->serialize();
    size_t length = battle.monsters->spawnPlan.size();
    // Wipes the running wave, so that whatever is found afterwards must have come from the saved
    // data.
    Battle::set(".monsters.wavepresent", false);
    battle.monsters->spawnPlan.clear();
    battle.monsters->currentWave.reset();
    battle.monsters->deserialize(saved);
    GameWorld->savegameLoaded();
    CHECK(battle.living().empty());
    CHECK(battle.monsters->spawnPlan.size() == length);
    CHECK(battle.monsters->currentWave->maxMonsters == 13);
    CHECK(Data->flag("team1.monsters.wavepresent"));
}

TEST_CASE("a missing or damaged list of waves is logged, and walkers come instead") {
    struct {
        // A null text stands for a file that doesn't exist. In the second case one of four lines
        // is usable, and the three bad ones give two errors, not one each.
        const char *what, *text;
        size_t errors, lines;
    } cases[] = {{"none", nullptr, 1, 0},
                 {"lines that make no sense",
                  "[\"add.walker.left\"]\nwalker!\n[\"add.ghost.left\"]\n[\"add.ghost.right\"]\n", 2, 1}};
    for (auto& test : cases) {
        CAPTURE(test.what);
        auto files = projectWith("waves", {{"wavepart.txt", test.text ? test.text : ""}});
        if (!test.text) std::filesystem::remove(std::filesystem::path(files.game.root()) / "wavepart.txt");
        // The game is put together by hand, because the project with the changed file must exist
        // before the generator reads it.
        Game game(1, files);
        makeServices(game);
        Level->loadout = Loadout::default_();
        GameWorld->prepareCleanData();
        auto generator = tree().root()->add(make<WaveGenerator>());
        CHECK(game.takeErrors().size() == test.errors);
        CHECK(generator->allSnippets.size() == test.lines);
        generator->teamId = "team1";
        CHECK(generator->generateWave(5, 1).monsters == std::vector<std::string>{"walker"});
    }
}
