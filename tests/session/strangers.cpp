// One player's machine sends nonsense, says nothing or is too slow. The others must be able to play on.
#include "content/map/chamber/Chamber.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Net.h"
#include "game/Tarrows.h"
#include "systems/network/Discovery.h"
#include "systems/network/Lobby.h"
#include "tests/Trip.h"
#include "tests/session/Told.h"

TEST_CASE("seven strangers who connect and say nothing don't keep a player out") {
    Trip party(0);
    std::vector<TransportPtr> strangers;
    // They open a connection and send nothing after it.
    for (int i = 0; i < 7; ++i) strangers.push_back(party.road->client()), strangers.back()->open();
    // Steps the session at 60 frames a second and empties the strangers' queues in each frame.
    // They thus keep reading what reaches them, but never answer it.
    auto run = [&](double seconds) {
        Arrival arrival;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            party.steps(1);
            for (auto& stranger : strangers)
                while (stranger->next(arrival)) {
                }
        }
    };
    run(1);
    party.join();
    run(3);
    party[1];
    CHECK(StageManager->isInLoadout());
}

namespace {
// Sends the request from the machine that is entered, under that machine's own id. What becomes of
// it is decided on the host.
void addPlayer(int device, const std::string& name, int player) {
    Network->rpcServer(
        remote(Lobby.get(), &LobbyService::add, net().ownId(), device, "", "dummy", "x", name, player, true));
}
} // namespace

TEST_CASE("a very long player name is cut short on all machines") {
    Trip party(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    Told told(party[0]);
    party[1];
    // The name has a million bytes, of which 64 may remain. The guest sends it, but the check
    // below covers the host as well, since both must hold the same short name.
    addPlayer(7, std::string(1'000'000, 'W'), -1);
    party.seconds(2);
    for (size_t machine : {0, 1}) {
        party[machine];
        REQUIRE(Lobby->members.size() == 3);
        CHECK(Lobby->members[2]->platformUserName == std::string(64, 'W'));
    }
    CHECK(told.count("the end of a name") == 1);
}

TEST_CASE("a guest that floods the host with reports doesn't slow down others who join") {
    Trip party(1);
    party.setOff();
    party.seconds(3);
    Told told(party[0]);
    party[1];
    // Eleven more players, asked for once the run is under way. Odd devices pass -1 as the player,
    // even ones a number from 4 to 12. None may become a member or get a Tarrow.
    for (int device = 1; device < 12; ++device) addPlayer(device, "more", device % 2 ? -1 : device + 2);
    // The two states alternate, so each of the 100 reports differs from the one before it. Sixty
    // steps make 6000 reports in a second of play.
    auto step = [&] {
        party[1];
        for (int i = 0; i < 100; ++i)
            Network->updateLocalConnectionState(i % 2 ? LEVEL_STAGE_SPAWN : LEVEL_STAGE_SYNC);
        party.steps(1);
    };
    for (int i = 0; i < 60; ++i) step();
    party[0];
    CHECK(Lobby->members.size() == 2);
    CHECK(Tarrows->getAll().size() == 2);
    size_t late = party.join();
    int frames = 0;
    // The flood goes on while the third machine joins. The loop allows 30 seconds, so a slow join
    // still ends and shows its length in the check that follows.
    for (; frames < 30 * 60 && party.stateOf(late) != LEVEL_STAGE_SYNC; ++frames) step();
    CHECK(frames < 4 * 60); // without the flood of reports, joining takes 1 second
    party[0];
    CHECK(net().refused > 1000);
    // Thousands of reports are refused, but the host's notes about them must stay few: at least
    // one of each kind, and fewer than 20.
    for (std::string nonsense : {"a new member", "a connection state"}) {
        CAPTURE(nonsense);
        CHECK(told.count(nonsense) > 0);
        CHECK(told.count(nonsense) < 20);
    }
    for (size_t machine : {size_t(0), size_t(1), late}) party[machine].takeErrors();
}

TEST_CASE("one guest that stays behind at the landing doesn't end the session of the others") {
    Trip party(2);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    Told told(party[0]);
    party[0].tap("ui_accept");
    for (int frame = 0; frame < 45 * 60; ++frame) {
        party.steps(1);
        party[1];
        // Repeated in every frame, so that the host keeps hearing that this guest is still in the
        // hall. Once it has been turned away it is no client any more and has nobody to report to.
        if (Network->isClient()) Network->updateLocalConnectionState(LOADOUT_STAGE_SYNC);
    }
    // The host and the other guest, who must have got through the landing without machine 1.
    for (size_t machine : {0, 2}) {
        CAPTURE(machine);
        party[machine];
        CHECK(StageManager->isInLevel());
    }
    party[1];
    CHECK(StageManager->isInTitle());
    CHECK(told.count("turned away") == 1);
}

TEST_CASE("a client takes no chamber that lies outside its mine: its cable would have no end") {
    Trip party(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    int peer = party.id(1), sent = 0;
    for (int patience = 6000; patience > 0; --patience) {
        party.steps(1);
        party[1];
        if (Network->localConnectionState == LEVEL_STAGE_SYNC) break;
        // The data are sent only while the client is in its landing, in every such frame until it
        // reaches the level.
        if (!StageManager->isInClientLanding()) continue;
        party[0];
        // One ordinary place and two far outside: 30,000 columns away, and at the ends of the
        // integer range, where careless arithmetic would overflow.
        Dict chambers{{"4", List{Vec2i(0, 5)}}, {"6", List{Vec2i(30'000, 5), Vec2i(INT32_MAX, INT32_MIN)}}};
        Call(Network.get(), "remote_set_landmark_data", {List{"grey"}, chambers, Dict()}).to(peer), ++sent;
    }
    // Without this the test could pass although the client was never sent a false chamber.
    REQUIRE(sent > 0);
    party.seconds(2);
    party[1];
    tree().each<Chamber>("chamber", [](Chamber& each) { CHECK(each.coord.x < 1000); });
}

TEST_CASE("a player's name takes one line, whatever its machine sends") {
    Trip party(1);
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[1];
    // Line breaks, the character U+202E, which reverses the direction of writing, and the space at
    // the end must go. The letters and the full stop stay, which leaves "AnnaB.".
    addPlayer(7, "\nAnna\n\u202e\nB. ", -1);
    party.seconds(2);
    for (size_t machine : {0, 1}) {
        party[machine];
        REQUIRE(Lobby->members.size() == 3);
        CHECK(Lobby->members[2]->platformUserName == "AnnaB.");
    }
}

TEST_CASE("a player finds a host in the network while another machine searches a thousand times a second") {
    Trip party(0);
    // A free port, so that the test doesn't depend on a fixed one.
    int port = Discovery->discoveryPort = Datagrams().port();
    Discovery->startDiscoveryServer();
    Datagrams loud, player;
    int answers = 0;
    for (int second = 0; second < 10; ++second) {
        player.send("127.0.0.1", port, {0, 0});
        for (int frame = 0; frame < 60; ++frame) {
            for (int i = 0; i < 17; ++i) loud.send("127.0.0.1", port, {0, 0});
            party.steps(1);
            while (player.next()) ++answers;
        }
    }
    // One answer for each of the player's ten searches: none is lost in the noise and none is
    // answered twice.
    CHECK(answers == 10);
}

TEST_CASE("a guest can't change its team once a run has begun") {
    Trip party(1);
    party.setOff();
    party[1];
    int player = Lobby->members.back()->playerId;
    // Two ways to ask for team 2: the call for the team alone, and the one that updates the whole
    // member. Both must fail on the host.
    remote(Lobby.get(), &LobbyService::updateTeamId, player, 2).toHost();
    remote(Lobby.get(), &LobbyService::updateMember, net().ownId(), Lobby->members.back()->deviceId, player,
           2, 1, 0, 0)
        .toHost();
    party.steps(5);
    party[0];
    CHECK(Lobby->members.back()->playerId == player);
    CHECK(Lobby->members.back()->teamId == 1);
}

TEST_CASE("one guest can't take all places of a hall, and leaves nothing behind") {
    Session session(1, {}, Files::besideProgram("kolv-tests")); // with the real hall
    session.seconds(4);
    session[1];
    // Seven further players from one machine. The third machine must still find a place.
    for (int device = 1; device <= 7; ++device)
        Call(Lobby.get(), "add", {net().ownId(), device, "", "dummy", "x", "more", -1, true}).toHost();
    session.seconds(1);
    size_t late = session.join();
    session.seconds(6);
    session[late];
    CHECK(StageManager->isInLoadout());
    // Destroys the guest's whole game, so session[1] must not be used from here on. Its extra
    // players have to go with it, which leaves the host and the late guest.
    session.games[1].reset();
    session.seconds(2);
    session[0];
    CHECK(Lobby->members.size() == 2);
    CHECK(Level->loadout->tarrows.size() == 2); // the run can't start if a player without a Tarrow is left
}
