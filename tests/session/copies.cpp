// Data about a run that clients get: the upgrade tree, ids of chambers, statistics. Also what clients send.
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "tests/Session.h"

// Checks what clients learn of a run, and what they may change in it. The first two tests need
// just one Game: they encode its state, clear or replace it and decode the bytes or Dict into the
// same GameWorld, so what is found afterwards has come through the encoding. The others use a
// Session, where session[i] makes machine i the current one and steps or seconds give the packets
// time to arrive.
TEST_CASE("clients get the upgrade tree with its present prices and repeats, not those of the file") {
    Game game;
    makeServices(game);
    auto upgrade = std::make_shared<Upgrade>();
    upgrade->id = "team1.repair";
    upgrade->cost = {{"iron", 7}};
    upgrade->propertychanges = {PropertyChange("kolv.heat-=3").instanced("team1")};
    upgrade->repeatable = {PropertyChange("times=5"), PropertyChange("cost.iron+=2")};
    upgrade->repeatable[0].value = 3; // as after two purchases
    GameWorld->upgrades.set("team1.repair", upgrade);
    GameWorld->boughtUpgrades = {"team1.repair", "team1.repair"};
    GameWorld->upgradeLimits = {"team1.hostile"};
    Dict sent = GameWorld->getUpgradeData();

    // All three are emptied first, so that what the checks find can only come from the sent data.
    GameWorld->upgrades.clear();
    GameWorld->boughtUpgrades.clear();
    GameWorld->upgradeLimits.clear();
    GameWorld->setUpgradeData(sent);
    CHECK(GameWorld->boughtUpgrades.size() == 2);
    CHECK(GameWorld->upgradeLimits == Ids{"team1.hostile"});
    auto taken = GameWorld->upgrades.find("team1.repair");
    REQUIRE(taken);
    // The price is sent as it stands. If decoding applied "cost.iron+=2" again, it would be 9 and
    // no longer 7.
    CHECK(*(*taken)->costOf("iron") == 7);
    // Five repeats less two purchases leave 3. An upgrade read anew from its text would have 5
    // again.
    CHECK((*taken)->repeatable[0].value == Value(3));
    // Without this flag the next repeat would set the price to 2 instead of adding 2 to it.
    CHECK((*taken)->repeatable[1].cumulative);
    // reading "-=3" has changed the sign already, so a copy must keep it
    CHECK((*taken)->propertychanges[0].value == Value(-3));
    CHECK((*taken)->propertychanges[0].key == "kolv.heat"); // the key is sent without its owner
    // The second text has no value after it, and only one change may come out of the list.
    CHECK(GameWorld->decodePropertyChanges({"times=5", 3, "times=5"}).size() == 1);
}

TEST_CASE("the statistics of a run go to the clients, whole or not at all") {
    Game game;
    makeServices(game);
    Level->teams = {"team1", "team2"};
    Level->loadout->modeId = "relichunt";
    for (std::string team : Level->teams) {
        GameWorld->runStats[team + ".time"] = "12:30";
        GameWorld->runStats[team + ".travelled_distance"] = "3 km";
        GameWorld->runStats[team + ".mapsize"] = "loadout.mapsize.small";
        GameWorld->runStats[team + ".difficulty"] = "loadout.difficulty.hard";
        // The teams differ in this value, 4 and 9, so that statistics given to the wrong team are
        // noticed.
        GameWorld->runStats[team + ".waves_survived"] = team == "team2" ? 9 : 4;
    }
    auto host = GameWorld->runStats;
    Bytes bytes = GameWorld->runStatsToBytes();

    GameWorld->runStats = {{"team1.other", 1}};
    // One byte is missing at the end. Nothing may be taken over then, not even the entries that
    // are complete, so the single old entry stays and the flag remains unset.
    GameWorld->runStatsFromBytes(Bytes(bytes.begin(), bytes.end() - 1));
    CHECK(GameWorld->runStats.size() == 1);
    CHECK(!GameWorld->clientRunStatsSet);
    GameWorld->runStatsFromBytes(bytes);
    CHECK(GameWorld->clientRunStatsSet);
    // Decoding adds to what is there: a key that the bytes don't hold keeps its value.
    CHECK(GameWorld->runStats["team1.other"] == Value(1));
    // The host has never set this statistic, and it arrives as 0. So the loop below compares only
    // the keys that the host had.
    CHECK(GameWorld->runStats["team1.monsters_killed"] == Value(0));
    for (auto& [key, value] : host) CHECK(GameWorld->runStats[key] == value);
}

TEST_CASE("a client can't change properties, but hears when the host does") {
    struct Hearer : Node, PropertyListener {
        using Self = Hearer;
        std::vector<std::string> heard;
        // Only the keys are kept, in the order of their arrival, so one comparison at the end
        // shows what was heard and when.
        void propertyChanged(const std::string& key, const Value&, const Value&) override {
            heard.push_back(key);
        }
    };
    Session session(1);
    session[0];
    Data->apply("test.rule", 3);
    session.steps(2);
    std::vector<std::string> warnings;
    session[1].log.listen([&](Log::Level level, std::string_view line) {
        if (level == Log::Level::Warning) warnings.emplace_back(line);
    });
    auto hearer = tree().root()->add(make<Hearer>());
    for (auto key : {"test.rule", "test.event"}) Data->listen(hearer, key);
    // The key is refused in this spelling too, and the warning repeats it as it was given.
    Data->apply("Test.Rule", 9);
    CHECK(Data->changeByInt("test.rule", 5) == Value(8)); // 3 + 5, though a client can't change the property
    Data->event("test.event");
    CHECK(Data->whole("test.rule") == 3);
    CHECK(hearer->heard.empty());
    CHECK(warnings ==
          std::vector<std::string>{
              R"(Data.apply: Client is trying to apply to data. Data: {"property":"Test.Rule"})",
              R"(Data.apply: Client is trying to apply to data. Data: {"property":"test.rule"})",
              R"(Data.event: Client is trying to trigger an event. Data: {"eventId":"test.event"})"});
    // Unlike apply, this call works on a client as well, and the listener hears of it. The event
    // after it comes from the host over the network, hence the order in the last check.
    Data->serverApply("test.rule", 4);
    session[0];
    Data->event("test.event");
    session.steps(2);
    CHECK(hearer->heard == std::vector<std::string>{"test.rule", "test.event"});
}

TEST_CASE("on a client the host's unlocked content counts, not the client's own") {
    Session session(0);
    session[0];
    GameWorld->unlockedElements = {"world7"};
    // "forgotten" has a status but no entry in Data->rewards, so counting the badges must cope
    // with a reward that isn't there.
    GameWorld->assignmentRewardStatus = {{"lamp", Unlocks::UNLOCKED}, {"forgotten", Unlocks::ENABLED}};
    GameWorld->assignmentProgress = {{"maze", 2}, {"crowd", 2}, {"flood", 1}};
    auto lamp = std::make_shared<Upgrade>();
    lamp->badges = 3;
    Data->rewards.set("lamp", lamp);
    CHECK(GameWorld->unlocks->getAvailableBadges() == 2);
    // The client brings an unlocked world of its own, so the checks can tell whether the host's
    // list replaces it or is merely added.
    size_t client = session.join([] { GameWorld->unlockedElements = {"world2"}; });
    session.seconds(1);
    session[client];
    REQUIRE(Network->isClient());
    auto& unlocks = *GameWorld->unlocks;
    CHECK(unlocks.isUnlocked("world7"));
    CHECK(!unlocks.isUnlocked("world2"));
    CHECK(unlocks.getRewardStatus("lamp") == Unlocks::UNLOCKED);
    CHECK(unlocks.getRewardStatus("other") == Unlocks::LOCKED);
}

TEST_CASE("a client sets the view sizes of its own players alone") {
    Session session(2);
    // Sends the size from machine 1, whose own player is player2, and returns the distance that
    // the host then uses for the player.
    auto told = [&](Vec2 size, const char* player = "player2") {
        session[1];
        Network->networkMainWindowSizeChanged({{player, size}});
        session.steps(2);
        session[0];
        return Network->getDropSyncDistance(player);
    };
    CHECK(told({5, 900}) == 2000); // the size of a window that is being minimised doesn't count
    // Half the width and 200 more: 1920 / 2 + 200 = 1160. The 640 below gives 520 in the same way.
    CHECK(told({1920, 1080}) == 1160);
    // A height of 30'000 is refused, and the last good value stays.
    CHECK(told({1920, 30'000}) == 1160);
    CHECK(told({1000, 1000}, "player3") == 2000);

    session[2]; // a refused size doesn't take those of the other players with it
    Network->networkMainWindowSizeChanged({{"player2", {800, 800}}, {"player3", {640, 360}}});
    session.steps(2);
    session[0];
    CHECK(Network->getDropSyncDistance("player2") == 1160);
    CHECK(Network->getDropSyncDistance("player3") == 520);
}
