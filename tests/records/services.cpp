// The program remembers its player, but sends nothing to the outside without consent.
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboardEntry.h"
#include "game/stage/StageManager.h"
#include "systems/achievements/Achievements.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/PlatformFacadeDummy.h"
#include "tests/records/Start.h"

namespace {
// Starts the game on a temporary folder, often more than once, to see what it keeps between starts
// and what it asks of the platform and the cloud. Answers from the cloud come through signals, so
// the tests connect a handler, make the request and then step the game before they look at the
// result. `BrokenStore` takes the place of the platform where an achievement has to fail. The last
// test needs no game at all, as it hands a list of events straight to the parser.
class BrokenStore : public PlatformFacadeDummy { // can't read achievements, or can't save them
    NODE(BrokenStore, PlatformFacadeDummy)
public:
    bool reads = false;
    // `ret` tells whether the reading worked. It starts as false, and a test can switch it on,
    // while unlocking keeps failing.
    Dict getAchievement(Id) override { return {{"ret", reads}}; }
    bool unlockAchievement(Id) override { return false; }
};
REGISTER(BrokenStore, c) {}

// Joins the platform's id and the backend's, so that one comparison covers both.
std::string whoIsThis() { return Platform->getUserId() + " " + Backend->playerId; }
} // namespace

TEST_CASE("an achievement, the tenth win and the player's ids survive a restart") {
    TemporaryFolder folder;
    std::string before;
    {
        // This game ends with the block, so what the next one knows has to come from the folder.
        Start game(Folder(folder.path), 1);
        before = whoIsThis();
        Achievements->triggerIfOpen("MINE_ALL");
        for (int run = 0; run < 9; ++run) Achievements->incrementStat("run_wins");
        CHECK(Achievements->isOpen("RUN_WINMANY"));
    }
    // Another seed than before: ids drawn anew would differ, so equal ones must have been read
    // from the folder.
    Start again(Folder(folder.path), 2);
    CHECK(whoIsThis() == before);
    CHECK_FALSE(Achievements->isOpen("MINE_ALL"));
    // An achievement that nobody earned must still be open, or the restart would simply have
    // closed them all.
    CHECK(Achievements->isOpen("TARROW_BOTTOM"));
    // The tenth win counts as such only if the nine from before the restart were kept.
    Achievements->incrementStat("run_wins");
    CHECK_FALSE(Achievements->isOpen("RUN_WINMANY"));
    // The file has the player's login, so nobody else may read it.
    auto rights = std::filesystem::status(folder.path + "/id.txt").permissions();
    // None of the bits for group and others may be set: 0600 passes, 0640 fails because the group
    // could read.
    CHECK((rights & (std::filesystem::perms::group_all | std::filesystem::perms::others_all)) ==
          std::filesystem::perms::none);
}

TEST_CASE("if no file can be written, the game starts all the same, with new player ids each time") {
    TemporaryFolder folder;
    std::string first;
    for (uint64_t seed : {1, 2}) {
        Start game(Folder(folder.path, true), seed);
        CHECK_FALSE(Backend->playerId.empty());
        // `exchange` stores this round's ids and returns those of the round before, so the second
        // start is compared with the first. The first round has nothing earlier to compare with.
        CHECK(whoIsThis() != std::exchange(first, whoIsThis()));
        StageManager->startStage("stages/title/title");
        game.seconds(3);
        CHECK(StageManager->isInTitle());
    }
}

TEST_CASE("an achievement counts as earned only if the platform confirms it") {
    Game game;
    makeServices(game);
    auto store = make<BrokenStore>();
    Platform->setFacade(store);
    Achievements->checkAchievementsAndUnlocks();
    CHECK_FALSE(Achievements->isOpen("PRESTIGE_WIN")); // the achievement couldn't be read
    CHECK_FALSE(GameWorld->isUnlocked("prestige-pro"));
    store->reads = true;
    // Drops what was remembered from the failed reads, so that the store is asked again now that
    // it can answer.
    Achievements->clearCache();
    Achievements->triggerIfOpen("MINE_ALL");
    // Reading works now, but `unlockAchievement` still returns false, so the achievement must stay
    // open.
    CHECK(Achievements->isOpen("MINE_ALL"));
}

TEST_CASE("online services start only once the player allows them") {
    TemporaryFolder folder;
    Start game(Folder(folder.path));
    // Long enough for a service that starts by itself after a delay to show up.
    game.seconds(20);
    CHECK_FALSE(CloudServices->isInitialized());
    int searched = 0;
    Platform->lobbySearchComplete.connect(game.root(), [&] { ++searched; });
    Platform->findLobbies();
    CHECK(searched == 1); // the answer comes without a login, too
    Options->allowOnlineMultiplayer = true;
    // Makes the backend act on the option that was just changed.
    Backend->updateEnableTracking();
    CHECK_FALSE(CloudServices->isInitialized()); // the answer never comes within the call itself
    game.steps(2);
    CHECK(CloudServices->isInitialized());
    CHECK(CloudServices->getEntityId() != Backend->playerId);
    Platform->findLobbies();
    // This answer is awaited for two steps, while the search without a login was answered within
    // the call.
    game.steps(2);
    CHECK(searched == 2);
    // Tracking is allowed now, but single events aren't collected, as `enablePlaystreamTelemetry` is off.
    Dict data;
    Backend->event("run_started", data);
    CHECK(Backend->enableTracking);
    // The event is counted even so, but nothing is added to the caller's Dict.
    CHECK(Backend->eventCounter == 1);
    CHECK(data.empty());
}

TEST_CASE("a leaderboard keeps the best score of each player") {
    TemporaryFolder folder;
    Start game(Folder(folder.path));
    // The player hasn't allowed anything in this game, so the test logs in itself, and the steps
    // let the answer arrive.
    Platform->loginToCloud();
    game.steps(2);
    Dict board;
    CloudServices->leaderboardLoaded.connect(game.root(), [&](Dict result) { board = result; });
    // The best score is in the middle, so a board that kept the first or the last one would fail.
    // The text must be that of the best run too.
    for (auto score : {"200", "900", "300"})
        CloudServices->submitScore("countdown", {score, "7"}, "run of " + std::string(score));
    CloudServices->getLeaderboard("countdown", 1, 10, 3);
    game.steps(2);
    REQUIRE(board.get("entries").list().size() == 1);
    Dict entry = board.get("entries").list()[0].dict();
    CHECK(entry.get("Score") == 900);
    CHECK(entry.get("metadata") == "run of 900");
    CHECK(entry.get("rank") == 1);
}

TEST_CASE("players of one machine are on each other's list of friends, and a score names its teammates") {
    TemporaryFolder folder;
    std::string other;
    List rows;
    // Both players use the same folder, one after the other, each in a game of their own.
    for (std::string name : {"Anna", "Ben"}) {
        Start game(Folder(folder.path));
        CloudServices->loginWithCustomId(name, "", name);
        game.steps(2);
        // The length of the name sets the score: Anna gets 400 and Ben 300, so Anna has the first
        // row and Ben the second. `other` is still empty for Anna and holds her id for Ben.
        PrestigeLeaderboardEntry run{.score = int64_t(100 * name.size()), .with = other};
        CloudServices->submitScore("countdown", run.getScores(), "");
        // `rows` outlives both games and is overwritten by each answer, so the checks below look
        // at the list that Ben received.
        CloudServices->friendLeaderboardLoaded.connect(
            game.root(), [&](const Dict& board) { rows = board.get("entries").list(); });
        CloudServices->getFriendLeaderboard("countdown", 8);
        game.steps(2);
        if (name == "Anna") other = CloudServices->getEntityId();
    }
    REQUIRE(rows.size() == 2);
    CHECK(PrestigeLeaderboardEntry::fromCloudLeaderboard(rows[0].dict()).entityId == other);
    CHECK(PrestigeLeaderboardEntry::fromCloudLeaderboard(rows[1].dict()).with == other);
}

TEST_CASE("runs of at least three cycles are read from a session's events") {
    auto event = [](double time, const char* type, Value data = {}) {
        return Value(Dict{{"time", time}, {"type", type}, {"data", data}});
    };
    auto session = [&](int cycles, const char* end) {
        // One cycle comes before the level is launched. It belongs to no run.
        List events{event(0, "game_launched", "first"), event(1, "cycle_change"),
                    event(10, "LEVEL_launched", "small")};
        for (int i = 0; i < cycles; ++i) events.push(event(20 + i, "cycle_change"));
        if (end) events.push(event(50, end));
        events.push(event(60, "game_launched", "second"));
        return BackendService::parseRunsFromSession(events);
    };
    // With the early cycle there are three in the session, but only two in the run, so nothing is
    // returned.
    CHECK(session(2, "game_won").empty());
    // The type is written in capitals here and partly so in `LEVEL_launched`; both are recognised.
    List runs = session(3, "GAME_WON");
    REQUIRE(runs.size() == 1);
    Dict run = runs[0].dict();
    CHECK(run.get("state") == "won");
    // From the launch of the level at 10 to the win at 50, not from the start of the session.
    CHECK(run.get("duration") == 40);
    CHECK(run.get("level") == "small");
    // Comes from the launch after the run, not from the one before it.
    CHECK(run.get("meta") == "second");
    // Without an event for the end, the run is still returned, but its state is empty.
    CHECK(session(3, nullptr)[0].dict().get("state") == "");
}
