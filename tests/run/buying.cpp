// Clients buy upgrades: the host takes the price and tells all others, in an order on which the interface
// relies.
#include "tests/Price.h"
#include "tests/Session.h"
#include "tests/run/Run.h"

namespace {
// Three players of one team on three machines, in a level that is complete.
struct Team : Session {
    Team() : Session(2) {
        // Every machine needs the peer ids of all three, so they are collected before the first
        // loadout is made.
        std::vector<int> ids;
        for (size_t i = 0; i < size(); ++i) ids.push_back(id(i));
        Value upgrades, values; // as a client gets them after the landing
        // Indexing the session selects a program: from then on GameWorld, Data and Level mean that
        // program's own. Program 0 is the host and must come first, since the clients are filled
        // with the upgrades and values it leaves behind.
        for (size_t i = 0; i < size(); ++i) {
            (*this)[i];
            auto loadout = loadoutFor(3);
            // Tarrow k gets the peer id of program k, so program 1 plays player2. buy() relies on
            // this when it forms the player's name.
            for (size_t k = 0; k < size(); ++k) loadout->tarrows[k]->peerId = ids[k];
            Level->loadout = loadout;
            if (i == 0) {
                LevelStartData data{.loadout = loadout};
                GameWorld->prepareLevelStart(data);
                buildLevel(*loadout);
                upgrades = GameWorld->getUpgradeData();
                Data->apply("team1.inventory.iron", 30);
                Data->apply("team1.shield.dorecharge", false); // the shield would change with every frame
                // Serialized after the two changes above, so that the clients also start with 30
                // iron and a shield that doesn't recharge.
                values = Data->serialize();
            } else {
                GameWorld->prepareCleanData();
                // The programs live in one process. A deep copy for each client keeps a change in
                // one store from showing up in another, which would make checkEqual() pass without
                // any message.
                Data->replaceAll(values.deepCopy().dict());
                GameWorld->setUpgradeData(upgrades.deepCopy().dict());
                buildLevel(*loadout);
            }
            // Makes a callback that appends to this program's list. It captures i by value, as the
            // signals come long after the loop has ended.
            auto note = [this, i](const char* what) {
                return [this, i, what](std::string id) { heard[i].push_back(what + id); };
            };
            GameWorld->upgradeAdded.connect(Level->stage.get(), [=](auto id, auto) { note("added ")(id); });
            GameWorld->upgradeBought.connect(Level->stage.get(),
                                             [=](auto id, auto, auto) { note("bought ")(id); });
            GameWorld->upgradeError.connect(Level->stage.get(),
                                            [=](auto id, auto, auto) { note("refused ")(id); });
        }
        // The callbacks are already connected here. The expected lists in the tests begin with the
        // first purchase, so these steps must not signal any upgrade.
        steps(10);
    }
    // Buys as the program's own player, so buy(1, ...) comes from player2. It only makes the
    // request: a test has to run steps before it can see the outcome.
    void buy(size_t program, const std::string& id) {
        (*this)[program];
        GameWorld->buyUpgrade(id, "team1", "player" + std::to_string(program + 1));
    }
    int64_t iron(size_t program = 0) {
        (*this)[program];
        return Data->whole("team1.inventory.iron");
    }
    // Takes the host as the standard for each client. Comparing the sizes finds keys that only a
    // client has, and the loop finds those that a client lacks or holds with another value.
    void checkEqual() {
        (*this)[0];
        Dict upgrades = GameWorld->getUpgradeData(), values = Data->serialize();
        for (size_t i = 1; i < size(); ++i) {
            (*this)[i];
            CHECK(toText(GameWorld->getUpgradeData()) == toText(upgrades));
            CHECK(Data->all().size() == values.size());
            for (auto& [key, value] : values) CHECK_MESSAGE(Data->ofOr(key.text(), {}) == value, key.text());
        }
    }
    // One list for each program, in the order in which its signals came.
    std::vector<std::string> heard[3];
};
using Lines = std::vector<std::string>;
} // namespace

TEST_CASE("after a client's purchase all machines agree, and each hears its signals in order") {
    Team team;
    team.buy(1, "player2.drill1");
    team.buy(1, "player2.jetpackspeed1"); // ignored, as the host hasn't answered the first purchase yet
    team.steps(10);
    team.buy(0, "team1.laserstrength4"); // too expensive
    team.buy(0, "player1.drill1");
    team.steps(10);
    // "added" reaches every machine, but "bought" and "refused" only the one that made the
    // purchase, and "added" comes before "bought". The purchase that was ignored leaves no line at
    // all, not even a refusal.
    CHECK(team.heard[0] == Lines{"added player2.drill1", "refused team1.laserstrength4",
                                 "added player1.drill1", "bought player1.drill1"});
    CHECK(team.heard[1] == Lines{"added player2.drill1", "bought player2.drill1", "added player1.drill1"});
    CHECK(team.heard[2] == Lines{"added player2.drill1", "added player1.drill1"});
    // Read on program 2, which bought nothing, so both prices must have travelled from the host.
    CHECK(team.iron(2) == 30 - price("player1.drill1") - price("player2.drill1"));
    team.checkEqual();
}

TEST_CASE("a client whose purchase is never answered hears of a refusal, and can buy again") {
    Team team;
    team.buy(1, "player2.drill1");
    team.seconds(2);
    // Only the host is renamed. The client still sends its call under the old name.
    team[0];
    std::string name = GameWorld->name();
    GameWorld->setName("Elsewhere"); // so the host never gets the next purchase
    team.buy(1, "player2.jetpackspeed1");
    // Counted from the first purchase, the second is sent after about 2 seconds and checked after
    // 4. If it were measured by the first one's time, it would already have been refused here.
    team.seconds(2); // the time for an answer to the first purchase is over, but not that for the second
    team[1];
    CHECK(GameWorld->clientUpgradePending);
    // Now 4 seconds have passed since the second purchase, which is enough for the refusal that
    // the list below expects.
    team.seconds(2);
    team[0];
    GameWorld->setName(name);
    // The same upgrade again: this is accepted only because the refusal has ended the wait for an
    // answer.
    team.buy(1, "player2.jetpackspeed1");
    team.steps(10);
    CHECK(team.heard[1] == Lines{"added player2.drill1", "bought player2.drill1",
                                 "refused player2.jetpackspeed1", "added player2.jetpackspeed1",
                                 "bought player2.jetpackspeed1"});
}

TEST_CASE("if two players buy the same upgrade at once, the team gets it and pays for it once") {
    Team team;
    // No step runs between the two purchases, so neither client can know of the other's when it
    // sends its own.
    team.buy(1, "team1.kolvhealthmeter");
    team.buy(2, "team1.kolvhealthmeter");
    team.steps(10);
    CHECK(team.iron() == 30 - price("team1.kolvhealthmeter"));
    Lines all;
    // Which of the two clients wins is left open, so their lists are joined before counting.
    for (int i : {1, 2}) all.insert(all.end(), team.heard[i].begin(), team.heard[i].end());
    CHECK(std::ranges::count(all, "bought team1.kolvhealthmeter") == 1);
    CHECK(std::ranges::count(all, "refused team1.kolvhealthmeter") == 1);
    team.checkEqual();
}

TEST_CASE("a purchase that its buyer may not make is refused and costs nothing") {
    // The arguments are the upgrade, the team and the buyer. All are sent from program 1, which is
    // player2, so the first case claims to be somebody else.
    struct {
        const char* what;
        std::vector<Value> arguments;
    } cases[] = {
        {"another player", {"player1.drill1", "team1", "player1"}},
        {"another player's upgrade", {"player1.drill1", "team1", "player2"}},
        {"another team", {"team2.kolvhealthmeter", "team2", "player2"}},
        {"another team's upgrade", {"team2.kolvhealthmeter", "team1", "player2"}},
        {"an unknown upgrade", {"team1.nonsense", "team1", "player2"}},
        {"an upgrade before its predecessor", {"player2.drill3", "team1", "player2"}},
        {"an upgrade that only a find brings", {"team1.kolvplating", "team1", "player2"}},
        {"a repair of an undamaged Kolv", {"team1.kolvsandrepair", "team1", "player2"}},
    };
    Team team;
    team[0];
    // With sand in store, the repair can't be refused merely for want of it.
    Data->apply("team1.inventory.sand", 9);
    for (auto& test : cases) {
        CAPTURE(test.what);
        team.heard[1].clear();
        team[1];
        // Calls the host directly instead of through buyUpgrade(), so that nothing the client
        // checks beforehand can stop the request. The host has to refuse it by itself.
        Call(GameWorld.get(), "remoteBuyUpgrade", test.arguments).toHost();
        team.steps(10);
        CHECK(team.heard[1].size() == 1);
        CHECK(team.iron() == 30);
        CHECK(Data->whole("team1.inventory.sand") == 9);
    }
    // The host's list is never emptied in the loop, so this covers all cases: nothing was added,
    // and the refusals went to the client alone.
    CHECK(team.heard[0].empty());
}
