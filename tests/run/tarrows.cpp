// The list of all Tarrows and their players on this machine.
#include "engine/net/Net.h"
#include "game/Listeners.h"
#include "tests/run/Run.h"

namespace {
// Counts how often the list of Tarrows is announced as changed. It also serves as the receiver
// when tests connect to signals.
struct Onlooker : Node, TarrowsChangedListener {
    NODE(Onlooker, Node)
public:
    int changes = 0;
    void tarrowsChanged() override { ++changes; }
};
REGISTER(Onlooker, c) {}

// A game with its services but without a run or a level, so a test decides alone which Tarrows
// exist. Each test makes its own, and thus begins with an empty list.
struct Crowd : Game {
    Onlooker* onlooker;
    Crowd() {
        // The services have to exist before any test uses Tarrows.
        makeServices(*this);
        onlooker = root()->add(make<Onlooker>());
        onlooker->join("tarrows-changed-listener");
    }
    // Puts a Tarrow into the tree without telling the list of it, which is what replaceTarrow()
    // needs for the newcomer. With the default peer it counts as a player at this machine; any
    // other peer makes it a remote one.
    Tarrow* unknown(int player, int device, const char* team = "team1", int peer = HOST) {
        auto tarrow = root()->add(make<Tarrow>());
        tarrow->playerId = "player" + std::to_string(player);
        tarrow->deviceId = device;
        tarrow->teamId = team;
        tarrow->peerId = peer;
        return tarrow;
    }
    Tarrow* come(int player, int device, const char* team = "team1", int peer = HOST) {
        // Device, team and peer are set before the Tarrow is registered, because its place in the
        // lists depends on them.
        auto tarrow = unknown(player, device, team, peer);
        Tarrows->registerTarrow(tarrow);
        return tarrow;
    }
};
Ids namesOf(const std::vector<Tarrow*>& tarrows) {
    Ids names;
    for (Tarrow* tarrow : tarrows) names.push_back(tarrow->playerId);
    return names;
}
} // namespace

TEST_CASE("the player with keyboard and mouse comes first in every list of Tarrows") {
    // Device 0 is keyboard and mouse. A newcomer with it goes to the front, even before an earlier
    // one that has it too: with devices 0, 0, 2, player2 passes player1, and player3 is put at the
    // end.
    struct {
        std::vector<int> devices; // devices of player1, player2 and so on
        Ids order;
    } cases[] = {
        {{1, 0}, {"player2", "player1"}},
        {{0, 1}, {"player1", "player2"}},
        {{0, 0, 2}, {"player2", "player1", "player3"}},
    };
    for (auto& [devices, order] : cases) {
        Crowd crowd;
        for (size_t i = 0; i < devices.size(); ++i) crowd.come(int(i) + 1, devices[i]);
        CHECK(namesOf(Tarrows->getAll()) == order);
        CHECK(namesOf(Tarrows->local.getAll()) == order);
        CHECK(namesOf(Tarrows->getAllOfTeam("team1")) == order);
        // Each registration is announced once, also if it puts the newcomer in front of others.
        CHECK(crowd.onlooker->changes == int(devices.size()));
    }
}

TEST_CASE("the list of Tarrows tells whether one or all of a team are in the Kolv, mine or station") {
    Crowd crowd;
    CHECK(!Tarrows->allInsideStation()); // there are no Tarrows yet
    Tarrow *first = crowd.come(1, 0), *second = crowd.come(2, 1, "team2"), *third = crowd.come(3, 2, "team2");
    // The first is in the Kolv and the station, the third only in the Kolv. The second is in
    // neither, and whoever isn't in the Kolv counts as being in the mine.
    first->isInsideKolv = third->isInsideKolv = first->isInsideStation = true;
    // An empty team name asks about all Tarrows. For team2 the third makes oneInKolv true and the
    // second makes oneInMine true, so neither place has all of them.
    struct {
        const char* team;
        bool oneInKolv, allInKolv, oneInMine, allInMine, oneInStation, allInStation;
    } cases[] = {
        {"", true, false, true, false, true, false},
        {"team1", true, true, false, false, true, true},
        {"team2", true, false, true, false, false, false},
    };
    for (auto& test : cases) {
        CAPTURE(test.team);
        CHECK(Tarrows->oneInsideKolv(test.team) == test.oneInKolv);
        CHECK(Tarrows->allInsideKolv(test.team) == test.allInKolv);
        CHECK(Tarrows->oneInsideMine(test.team) == test.oneInMine);
        CHECK(Tarrows->allInsideMine(test.team) == test.allInMine);
        CHECK(Tarrows->oneInsideStation(test.team) == test.oneInStation);
        CHECK(Tarrows->allInsideStation(test.team) == test.allInStation);
    }
    CHECK(Tarrows->all.getRelatedTeams() == Ids{"team1", "team2"});
    second->teamId = "team1"; // as when the hall puts a player into another team
    // Sorts the players into teams again by their teamId. The second now follows the first in
    // team1, and the third is left alone in team2.
    Tarrows->updateTeams();
    CHECK(namesOf(Tarrows->getAllOfTeam("team1")) == Ids{"player1", "player2"});

    Tarrows->unregisterTarrow(third);
    CHECK(Tarrows->hasTeam("team2")); // the team is kept without players
    // "All" holds for a known team that has no players left, while it was false above for a list
    // that never had a Tarrow. "One" is false for the empty team.
    CHECK(Tarrows->allInsideStation("team2"));
    CHECK(!Tarrows->oneInsideKolv("team2"));
    CHECK(Tarrows->getAllOfTeam("team9").empty());
    // Asking for the players of an unknown team must not create that team.
    CHECK(!Tarrows->hasTeam("team9"));
}

TEST_CASE("a Tarrow can be found by its distance, its device or the mouse") {
    Crowd crowd;
    CHECK(!Tarrows->getClosestTarrow({}));
    CHECK(!Tarrows->first());
    // The third has device 0 but belongs to peer 7. It is therefore found by distance, but not by
    // the lookups for local devices.
    Tarrow *left = crowd.come(1, 1), *right = crowd.come(2, -1), *far = crowd.come(3, 0, "team2", 7);
    left->setPosition({-10, 0});
    right->setPosition({10, 0});
    far->setPosition({0, 5});
    // It is 5 away from the origin and the other two are 10 away. Limited to team1, the search has
    // to leave it out.
    CHECK(Tarrows->getClosestTarrow({}) == far);
    CHECK(Tarrows->getClosestTarrow({}, "team1") == left); // both are equally near, so the first one counts
    CHECK(Tarrows->getLocalMouseUser() == right);          // this player may use every device
    CHECK(Tarrows->getLocalTarrowByDeviceId(1) == left);
    CHECK(!Tarrows->getLocalTarrowByDeviceId(0)); // the player with this device sits at another machine
    CHECK(Tarrows->first() == left);
    // The two players at this machine are enough for this; the remote one doesn't count.
    CHECK(Tarrows->isLocalMultiplayer());
    CHECK(!Tarrows->getTarrow("player9"));
}

TEST_CASE("the Tarrows of a machine that leaves are removed, the last one first") {
    Crowd crowd;
    crowd.come(1, 0);
    for (int player : {2, 3}) crowd.come(player, player, "team1", 7);
    // The three registrations have been counted already, and only the removals are of interest
    // from here on.
    crowd.onlooker->changes = 0;
    Ids gone;
    // The handler reads the player's id, so the Tarrow must still exist when the signal is sent.
    Tarrows->tarrowUnregistered.connect(crowd.onlooker,
                                        [&](Tarrow* tarrow) { gone.push_back(tarrow->playerId); });
    Tarrows->unregisterRemoteTarrows(7);
    CHECK(gone == Ids{"player3", "player2"});
    // Each removal is announced by itself, not the departure of the machine as a whole.
    CHECK(crowd.onlooker->changes == 2);
    CHECK(namesOf(Tarrows->getAll()) == Ids{"player1"});
    CHECK(!Tarrows->isMultiplayer());
}

TEST_CASE("another kind of Tarrow takes its player's place in every list") {
    Crowd crowd;
    // Nobody has device 0 here, so the lists keep the order of arrival and player2 stands at index
    // 1.
    for (int player : {1, 2, 3}) crowd.come(player, player);
    int replaced = 0;
    Tarrows->localTarrowReplaced.connect(crowd.onlooker, [&] { ++replaced; });
    // It has the id and device of player2 but isn't registered yet, so getTarrow("player2") in the
    // next line still finds the old one. The new Tarrow is the first argument, the one to be
    // replaced the second.
    Tarrow* next = crowd.unknown(2, 2);
    Tarrows->replaceTarrow(next, Tarrows->getTarrow("player2"));
    for (auto list : {Tarrows->getAll(), Tarrows->local.getAll(), Tarrows->getAllOfTeam("team1")}) {
        // The size must stay 3: the new Tarrow takes the old one's index and isn't added at the
        // end.
        CHECK(list.size() == 3);
        CHECK(list[1] == next);
    }
    CHECK(Tarrows->getTarrow("player2") == next);
    CHECK(replaced == 1);
}

TEST_CASE("a save gives each Tarrow its own record back") {
    Crowd crowd;
    Tarrow *first = crowd.come(1, 0), *second = crowd.come(2, 1);
    // The two values differ, so that records given to the wrong player would show.
    first->goalCameraZoom = 2;
    second->goalCameraZoom = 3;
    Dict saved = Tarrows->serialize();
    // A record without a Tarrow has to be skipped and must not disturb the others.
    saved.set("player9", Dict{{"goalCameraZoom", 5}}); // a player who isn't here
    // Both are changed after saving. Without this the checks would pass even if deserialize() did
    // nothing.
    first->goalCameraZoom = second->goalCameraZoom = 4;
    Tarrows->deserialize(saved);
    CHECK(first->goalCameraZoom == 2);
    CHECK(second->goalCameraZoom == 3);
}
