// Prestige: the score for waves, the ends of runs, and the data for the leaderboards.
#include "content/gamemode/prestige/CheatDetection.h"
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboard.h"
#include "content/gamemode/prestige/rocket/RocketHub.h"
#include "engine/io/Json.h"
#include "engine/net/Net.h"
#include "game/SaveGame.h"
#include "systems/audio/Sound.h"
#include "systems/network/Lobby.h"
#include "systems/options/Options.h"
#include "systems/platform/CloudServices.h"
#include "tests/Trip.h"
#include "tests/modes/Arena.h"

namespace {
// Plays prestige runs in simulated games and checks scores, endings, cheat flags, rockets and
// leaderboard records. The helper names the mode and one variant, an Arena starts it, and come()
// adds a second machine and returns its index. Indexing an arena or a party selects a machine, and
// globals such as Data, GameWorld and Options then belong to that machine, so a missing selection
// would read the wrong one. Several later tests play no run: they drive the leaderboard panel
// directly in a bare Game.
Arena::Kind prestige(const std::string& variant) { return {"prestige", {{"variant", variant}}}; }
std::string text(const Value& value) { return std::to_string(value.whole()); }
} // namespace

// The payment per wave differs by variant. Countdown waves pay 20, 19, 18 and so on, hence 20, 39,
// 57. Provocation waves pay 500, 400, 300, 200, 100 and 0, and the finish doubles the sum of 1500
// to 3000.
TEST_CASE("each prestige wave scores its base times the factor, and each variant has its own end") {
    struct Course {
        std::string variant;
        std::vector<int> scores; // the score after each wave
        int waves;               // waves until the run ends; 0: it never ends
    };
    for (auto& course :
         {Course{"prestige-endless", {1, 2, 3}, 0}, Course{"prestige-countdown", {20, 39, 57}, 20},
          Course{"prestige-provocation", {500, 900, 1200, 1400, 1500, 3000}, 6},
          Course{"prestige-miner", {1, 2, 3}, 20}}) {
        CAPTURE(course.variant);
        Arena arena(prestige(course.variant));
        size_t guest = arena.come();
        // An endless course has waves 0, so the maximum gives it three waves for its three scores;
        // the others run on to their end.
        for (int wave = 1; wave <= std::max(course.waves, 3); ++wave) {
            arena.wave();
            if (wave <= int(course.scores.size()))
                CHECK(arena.of("team1.prestige.score") == course.scores[size_t(wave - 1)]);
            bool isOver = wave == course.waves;
            CHECK((arena.of("game.ending") == Value("finished")) == isOver);
        }
        // 20 + 19 + ... + 1 is 210, and the finish doubles it to 420. The list above stops at the
        // third wave, so the total needs its own check.
        if (course.variant == "prestige-countdown") CHECK(arena.of("team1.prestige.score") == 420);
        if (course.waves == 0) continue;
        arena.wave(); // a wave after the end must not count
        arena.seconds(5);
        CHECK(arena.of("team1.prestige.score", guest) == arena.of("team1.prestige.score"));
        checkOnePanelEach(arena);
        for (size_t i : {size_t(0), guest}) {
            arena[i];
            CHECK(GameWorld->won);
        }
    }
}

// Three loads of iron cost 5, 6 and 7 and lift the base per wave from 1 to 4; one load of cobalt
// lifts the multiplier from 1 to 2. The next wave therefore pays 4 times 2, which is 8.
TEST_CASE("sending ore away raises the score per wave, costs more each time, and starts a rocket") {
    Arena arena(prestige("prestige-endless"));
    size_t guest = arena.come();
    arena[0];
    Data->apply("team1.inventory.iron", 100), Data->apply("team1.inventory.sand", 100);
    int iron = 5;
    for (int load = 0; load < 3; ++load, ++iron) {
        int64_t before = Data->getInventory("iron", "team1");
        GameWorld->buyUpgrade("team1.prestigesendiron", "team1", "player1");
        CHECK(before - Data->getInventory("iron", "team1") == iron);
    }
    GameWorld->buyUpgrade("team1.prestigesendcobalt", "team1", "player1");
    CHECK(arena.of("team1.prestige.baseperwave") == 4);
    CHECK(arena.of("team1.prestige.multiplier") == 2);
    CHECK(arena.of("team1.prestige.sentiron") == 5 + 6 + 7);
    arena.wave();
    CHECK(arena.of("team1.prestige.score") == 8);

    // Counts rockets by the scene path of the hub's children, so other nodes in the hub don't
    // matter. It leaves the given machine selected.
    auto flying = [&](size_t machine) {
        arena[machine];
        auto hub = tree().first<RocketHub>("rocket-hub");
        REQUIRE(hub);
        int count = 0;
        for (auto& node : hub->children()) count += node->scenePath().ends_with("rocket/Rocket");
        return count;
    };
    for (size_t machine : {size_t(0), guest}) {
        arena[machine];
        CHECK(tree().group("rocket-hub").size() == 1); // each machine has one view
    }
    std::vector<int> risen(2);
    std::vector<double> moments;
    // Looks after each step and records the moment when the count goes up. std::exchange stores
    // the new count and hands back the old one, so going from 0 to 1 is a launch, while 1 to 0 is
    // not.
    for (double now = 0; now < 26; now += STEP) {
        arena.steps(1);
        if (int count = flying(0); std::exchange(risen[0], count) < count) moments.push_back(now);
    }
    REQUIRE(moments.size() == 4);
    // doctest scales the tolerance by one plus the value: 0.02 times (1 + 6) allows about 0.14
    // seconds either way, which covers sampling once per step.
    for (size_t i = 1; i < moments.size(); ++i)
        CHECK(moments[i] - moments[i - 1] == doctest::Approx(6).epsilon(0.02));
}

TEST_CASE("four views show a rocket each, and it is heard once") {
    Night night;
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    for (int device = 0; device < 4; ++device) Lobby->simpleAdd(device);
    night.spoil = [](LevelStartData& data) {
        data.loadout->modeId = "prestige";
        data.loadout->modeConfig = {{"variant", "prestige-endless"}};
    };
    night.start();
    night.seconds(5);
    // Writes the amount sent straight into the data instead of buying, so price and stock play no
    // part here.
    Data->apply("team1.prestige.sentiron", 5);
    size_t most = 0, heard = 0;
    // Keeps the highest numbers seen in any step, since views and sounds can come and go within
    // the 9 seconds. The hubs whose sound should play are added up, so a second view joining in
    // would give 2.
    for (double time = 0; time < 9; time += STEP) {
        night.steps(1);
        size_t playing = 0;
        tree().each<RocketHub>("rocket-hub", [&](auto& hub) {
            playing += hub.template child<Sound>("RocketLaunch")->shouldPlay;
        });
        most = std::max(most, tree().group("rocket-hub").size());
        heard = std::max(heard, playing);
    }
    CHECK(most == 4);
    CHECK(heard == 1);
}

// The first countdown wave pays 20. Health 0 and a second wave, which would bring 39, then follow
// with no wait between them, in one case right after the take-off is bought. The score must remain
// 20 on both machines, and a take-off must win over the fall.
TEST_CASE("a prestige score is kept when the Kolv takes off or falls, whatever comes in the same step") {
    for (bool takesOff : {true, false}) {
        CAPTURE(takesOff);
        Arena arena(prestige("prestige-countdown"));
        size_t guest = arena.come();
        arena.wave();
        arena[0];
        if (takesOff) {
            Data->apply("team1.inventory.iron", 100);
            GameWorld->buyUpgrade("team1.prestigetakeoff", "team1", "player1");
        }
        Data->apply("team1.kolv.health", 0);
        arena.wave();
        arena.seconds(takesOff ? 6 : 9);
        CHECK(arena.of("team1.prestige.score", guest) == 20);
        // A positive value would hold flags for cheating, which an honest run must not get; 0 or a
        // negative result is fine.
        CHECK(arena.of("team1.prestige.cheathash").whole() <= 0);
        CHECK(arena.of("team1.prestige.cheathash", guest) == arena.of("team1.prestige.cheathash"));
        checkOnePanelEach(arena);
        for (size_t i : {size_t(0), guest}) {
            arena[i];
            CHECK(GameWorld->won == takesOff);
            CHECK(GameWorld->lost == !takesOff);
        }
        arena.seconds(8);
        CHECK(arena.read("ScoreLabel") == std::vector<std::string>{"20", "20"});
    }
}

TEST_CASE("a player who refuses online services reads nothing about uploading the score") {
    Arena arena(prestige("prestige-endless"));
    Options->allowOnlineMultiplayer = false;
    arena.apply("team1.prestige.score", 50);
    arena.apply("team1.kolv.health", 0);
    // The long wait gives a late message about the upload time to appear. The score itself must
    // still be shown.
    arena.seconds(25);
    CHECK(arena.read("ScoreLabel") == std::vector<std::string>{"50"});
    CHECK(arena.read("ScoreUploadResult") == std::vector<std::string>{""});
}

TEST_CASE("each sign of cheating sets a bit of its own") {
    Arena arena(prestige("prestige-endless"));
    arena[0];
    Data->clearListeners(); // keeps the rules of the mode from adding to the score
    auto set = [](std::string_view key, const Value& value) { Data->apply("team1", key, value); };
    // Plays an honest run of ten waves at 10 points each, then lets the case spoil something just
    // before stop() gives its verdict. The verdict is compared with exactly one flag, so a case
    // also fails if it trips a second check.
    auto judged = [&](auto spoil) {
        CheatDetection measurement;
        set(".prestige.score", 0), set(".monsters.cycle", 0);
        set(".monsters.wavepresenttime", 200), set(".monsters.gametimewithoutdelay", 900);
        set(".prestige.sentcobalt", 0), set(".prestige.baseperwave", 10), set(".prestige.multiplier", 1);
        // Cases write to these two as well, so they are reset here; otherwise the stalls or the
        // developer mode of one case would add their bits to the next.
        GameWorld->runStats.clear();
        GameWorld->devModeActivated = false;
        measurement.start();
        for (int wave = 1; wave <= 10; ++wave) {
            measurement.registerPrestige(wave * 10);
            set(".prestige.score", wave * 10), set(".monsters.cycle", wave);
        }
        spoil();
        return measurement.stop();
    };
    using Flag = CheatDetection::Flag;
    auto stat = [](const char* name, double value) {
        GameWorld->runStats["team1." + std::string(name)] = value;
    };
    CHECK(judged([] {}) == 0);
    // the score was doubled at the end, which is allowed
    CHECK(judged([&] { set(".prestige.score", 200); }) == 0);
    // 150 is neither the registered 100 nor its double, 200, so it counts as a jump.
    CHECK(judged([&] { set(".prestige.score", 150); }) == Flag::SCORE_JUMP);
    CHECK(judged([&] { set(".monsters.cycle", 11); }) == Flag::WAVE_COUNT);
    CHECK(judged([&] { set(".prestige.sentcobalt", 5); }) == Flag::COBALT);
    CHECK(judged([&] { set(".monsters.wavepresenttime", 20); }) == Flag::BATTLE_TIME);
    CHECK(judged([&] { GameWorld->devModeActivated = true; }) == Flag::DEVELOPER_MODE);
    // The honest run passes with 10, and 251 is flagged. This case and those after it prove that a
    // value is caught, not where the limit lies.
    CHECK(judged([&] { set(".prestige.baseperwave", 251); }) == Flag::VARIANT_LIMITS);
    CHECK(judged([&] { set(".monsters.gametimewithoutdelay", 4001); }) == Flag::WAVE_TIME);
    CHECK(judged([&] { stat("waves_stalled", 16); }) == Flag::STALLS);
    CHECK(judged([&] { stat("wave_stall_time", 901); }) == Flag::STALL_TIME);
    CHECK(judged([&] { stat("spawn_escalation", 41); }) == Flag::SPAWN_ESCALATION);
    CHECK(judged([&] { // with a score of 0 cheating has gained nothing, so the result is negative
              set(".prestige.score", 0);
              GameWorld->devModeActivated = true;
          }) < 0);
    // judged() clears the developer mode at its start, not at its end, and the last case has just
    // switched it on.
    GameWorld->devModeActivated = false;
}

TEST_CASE("a leaderboard record has 48 characters and reads back field by field") {
    Game game;
    makeServices(game);
    // The sixteen hex digits F000000000000001 are 17293822569102704641 in decimal. That exceeds
    // the largest signed 64-bit number, so the conversion has to be unsigned.
    PrestigeLeaderboardEntry entry{.score = 4321, .runId = -7, .with = "F000000000000001"};
    entry.kolvId = 2, entry.tarrowId = 3, entry.gadgetId = 4, entry.worldId = 6, entry.time = 3600;
    entry.basePerWave = 40'000, entry.multiplier = -1, entry.wave = 100, entry.won = 1, entry.cheatHash = 5;
    entry.versionHash = 1025, entry.modeVariant = 2, entry.blocksMined = 60'000,
    entry.travelledDistance = 900;
    entry.monstersKilled = 1'000'000, entry.resourcesMined = 16'000, entry.gameTimeWithoutDelay = 119;
    entry.platformId = PrestigeLeaderboardEntry::NX;
    std::string record = entry.getMetadata();
    CHECK(record.size() == 48);
    CHECK(entry.getScores() == std::vector<std::string>{"4321", "-7", "17293822569102704641"});

    auto row = [&](const std::string& metadata) {
        return PrestigeLeaderboardEntry::fromCloudLeaderboard(
            {{"Score", "4321"}, {"RunID", "-7"}, {"With", "17293822569102704641"}, {"metadata", metadata}});
    };
    // Two fields come back changed. The multiplier sits in 16 unsigned bits, so -1 returns as
    // 65535, and 119 seconds hold one whole minute, so 60 returns.
    auto expected = entry;
    // times are whole minutes, and never negative
    expected.multiplier = 65535, expected.gameTimeWithoutDelay = 60;
    CHECK(row(record) == expected);
    auto cut = row(record.substr(0, 20)); // records of older versions are shorter
    // The first 20 characters still hold this field; the damage lies past the cut and reads as 0
    // instead of spoiling the row.
    CHECK(cut.basePerWave == 40'000);
    CHECK(cut.totalDamageTaken == 0);
    // 4 is 100 in binary, so its two low bits are 0 and that is what comes back; it isn't capped
    // at 3.
    entry.tarrowId = 4; // two bits can't hold this number
    CHECK(row(entry.getMetadata()).tarrowId == 0);
    // Legacy rows pack two counts into one number: 1203 is 12 times 100 plus 3, so 12 returned and
    // 3 shredded.
    auto legacy = PrestigeLeaderboardEntry::fromLegacyLeaderboard(
        {{"score", 9}, {"details", List{1, 2, 3, 4, 5, 6, 7, 8, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1203, 77}}});
    CHECK(legacy.gadgetsReturned == 12);
    CHECK(legacy.gadgetsShredded == 3);
    CHECK(legacy.totalIron == 77);
}

TEST_CASE("a leaderboard keeps a player's best score, reports the new rank and shows it") {
    Game game;
    makeServices(game);
    Options->allowOnlineMultiplayer = true;
    CloudServices->loginWithCustomId("a", "b", "Digger");
    game.steps(3);
    std::vector<std::string> told;
    for (int64_t score : {500, 300, 900}) { // each run shows its own panel
        auto board = game.root()->add(
            makeScene<PrestigeLeaderboard>("content/gamemode/prestige/leaderboard/PrestigeLeaderboard"));
        board->leaderboardScoreUploadSuccess.connect(
            game.root(), [&](int best, int64_t rank, int64_t before, std::string) {
                // Joins new best, rank and former rank: "11-1" is a best score on rank 1 with no
                // rank before, "011" a score that improved nothing, "111" a better one that stays
                // on rank 1.
                told.push_back(text(best) + text(rank) + text(before));
            });
        board->start("prestige-countdown");
        CHECK(board->leaderboardName == "kolvtarrow_prestige_season_countdown");
        board->uploadScore(score);
        game.steps(12);
        auto grid = board->descendant("LeaderboardContainer");
        REQUIRE(grid->children().size() == 6);
        CHECK(as<Label>(grid->children()[5].get())->text() == (score == 900 ? "  900" : "  500"));
        board->freeNow();
    }
    CHECK(told == std::vector<std::string>{"11-1", "011", "111"});
}

TEST_CASE("a leaderboard shows a player far below the best friends among the nearest ranks") {
    Game game;
    makeServices(game);
    Options->allowOnlineMultiplayer = true;
    CloudServices->loginWithCustomId("a", "b", "Digger");
    game.steps(3);
    auto board = game.root()->add(
        makeScene<PrestigeLeaderboard>("content/gamemode/prestige/leaderboard/PrestigeLeaderboard"));
    board->entryCount = 6;
    board->start("prestige-countdown");
    game.steps(3);
    List rows;
    for (int rank = 1; rank <= 20; ++rank)
        rows.push(Dict{{"Score", 9000 - rank},
                       {"rank", rank},
                       {"entity_id", rank == 15 ? CloudServices->getEntityId() : "other"}});
    CloudServices->friendLeaderboardLoaded(Dict{{"name", board->leaderboardName}, {"entries", rows}});
    std::string ranks;
    auto cells = board->descendant("LeaderboardContainer")->children();
    // A row takes six cells and begins with its rank, so every sixth cell is read. Rank 1 stays on
    // top, followed by the player's 15 with the neighbours 13, 14 and 16.
    for (size_t i = 0; i < cells.size(); i += 6) ranks += as<Label>(cells[i].get())->text() + " ";
    CHECK(ranks == "#1  #13 #14 #15 #16 ");
}

TEST_CASE("damaged rows of a leaderboard are logged, and the next good row shows") {
    Game game;
    makeServices(game);
    int lines = 0;
    game.log.listen([&](Log::Level level, std::string_view) { lines += level == Log::Level::Warning; });
    Options->allowOnlineMultiplayer = true;
    auto board = game.root()->add(
        makeScene<PrestigeLeaderboard>("content/gamemode/prestige/leaderboard/PrestigeLeaderboard"));
    board->start("prestige-miner");
    game.steps(5);
    // Three rows are damaged in different ways: a score too large for a signed 64-bit number, a
    // name of 10,000 characters, and text where a record belongs. They must cost three warnings in
    // all.
    List rows{Dict{{"Score", "99999999999999999999"}, {"rank", 1}},
              Dict{{"Score", "5"}, {"display_name", std::string(10'000, 'x')}}, "no row",
              Dict{{"Score", "8"}, {"rank", 2}, {"display_name", "Ann"}}};
    // Drops the warnings from starting the panel, so the count covers what these rows cause.
    lines = 0;
    CloudServices->leaderboardLoaded(
        Dict{{"name", board->leaderboardName}, {"version", 8}, {"entries", rows}});
    board->descendant<Button>("ButtonShowGlobal")->press();
    CHECK(lines == 3);
    auto grid = board->descendant("LeaderboardContainer");
    REQUIRE(grid->children().size() == 6);
    CHECK(grid->children()[1]->child<Label>()->text() == "Ann");
}

TEST_CASE("a prestige run can't start with mods, as its score would not compare") {
    // The second mode is the control: it starts with the same mods, so the refusal comes from the
    // mode.
    for (std::string mode : {"prestige", "relichunt"}) {
        Arena arena({.mode = mode, .mods = "anna-goldrush 1.0, ben-fog 2"});
        CHECK(StageManager->isInLevel() == (mode != "prestige"));
        CHECK(SaveGame->hasAutosave(false) == (mode != "prestige"));
    }
}

TEST_CASE("the error screen about mods leads host and guest out of their session") {
    const std::string MODS = "anna-goldrush 1.0";
    Trip party(0);
    party[0], Network->activeMods = MODS;
    party.join([&] { Network->activeMods = MODS; });
    party.seconds(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    // The mode is written on both machines before each of the 120 steps, so it holds even if a
    // step replaces the loadout.
    for (int now = 0; now < 120; ++now, party.steps(1))
        for (size_t i : {0, 1}) {
            party[i];
            Level->loadout->modeId = "prestige",
            Level->loadout->modeConfig = {{"variant", "prestige-countdown"}};
        }
    // Gives null while another stage or none is up, so it can be polled. It also selects machine
    // i, so a press acts on the right one.
    auto button = [&](size_t i) {
        party[i];
        auto stage = StageManager->currentStage.get();
        return stage && stage->name() == "ErrorStage" ? stage->descendant<Button>("Button") : nullptr;
    };
    // The limit on steps makes a missing error screen fail at the REQUIRE below instead of looping
    // forever.
    for (int patience = 20'000; patience > 0 && !(button(0) && button(1)); --patience) party.steps(1);
    for (size_t i : {1, 0}) {
        REQUIRE(button(i));
        button(i)->press();
    }
    party.seconds(3);
    for (size_t i : {0, 1}) {
        party[i];
        CHECK(StageManager->isInTitle());
        CHECK(net().kind() == TransportKind::Offline);
    }
}

TEST_CASE("a score counts even if the player leaves or the program ends before the panel") {
    Arena arena(prestige("prestige-countdown"));
    size_t guest = arena.come();
    for (size_t machine : {size_t(0), guest}) {
        arena[machine];
        Options->allowOnlineMultiplayer = true;
        CloudServices->loginWithCustomId("a", "b", "Digger");
    }
    arena.steps(3);
    arena.wave();
    arena.apply("team1.kolv.health", 0);
    arena.seconds(0.5);
    auto scoreIn = [](const Folder& folder) {
        Dict boards = fromJson(folder.readText("leaderboards.txt").value_or("")).dict().get("boards").dict();
        List rows = boards.get("kolvtarrow_prestige_season_countdown_twoplayer").list();
        return rows.empty() ? 0 : rows[0].dict().get("Score").whole();
    };
    const Folder ended = arena[0].settings.files.player, left = arena[guest].settings.files.player;
    CHECK(scoreIn(ended) == 0);
    // The guest was indexed last, so it is the guest who leaves. Its one wave, worth 20, must
    // still reach its file.
    Network->closeSession();
    arena.seconds(1);
    CHECK(scoreIn(left) == 20);

    // A second Game on the host's files stands for starting the program again. Logging in must be
    // enough to bring in the score of the ended run, since this Game plays none.
    Files files = arena[0].settings.files;
    Game next(9, files);
    makeServices(next);
    CloudServices->loginWithCustomId("a", "b", "Digger");
    next.steps(3);
    CHECK(scoreIn(ended) == 20);
}

TEST_CASE("a prestige run of two players counts for two, also if one leaves before its end") {
    Night night;
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    for (int device = 0; device < 2; ++device) Lobby->simpleAdd(device);
    night.spoil = [](LevelStartData& data) {
        data.loadout->tarrows.push_back(Loadout::createDefaultTarrow());
        data.loadout->tarrows.back()->playerId = "player2";
        data.loadout->modeId = "prestige";
        data.loadout->modeConfig = {{"variant", "prestige-countdown"}};
    };
    night.start();
    night.seconds(5);
    CHECK(PrestigeLeaderboard::boardOfLastRun(0) == "kolvtarrow_prestige_season_countdown_twoplayer");
    // Stops at 19 because wave 20 ends a countdown run, and the player has to leave while it is
    // still going.
    for (int wave = 1; wave < 20; ++wave) Data->apply("team1.monsters.cycle", wave);
    Lobby->remove(1, int(Tarrows->local.getCount())); // as "Leave" in the pause menu does
    night.seconds(2);
    CHECK(StageManager->isInLevel());
    CHECK(Tarrows->getAll().size() == 1);
    Data->apply("team1.monsters.cycle", 20);
    night.seconds(1);
    CHECK(PrestigeLeaderboard::boardOfLastRun(0) == "kolvtarrow_prestige_season_countdown_twoplayer");
}
