// Sessions that end, by a farewell or a crash. Nothing may be left of them.
#include "engine/net/Datagrams.h"
#include "game/Tarrows.h"
#include "stages/title/TitleStage.h"
#include "systems/network/Lobby.h"
#include "tests/Session.h"
#include "tests/hunt/Hunt.h"
#include "tests/session/Told.h"
#include <sanitizer/allocator_interface.h>

namespace {
// Ends sessions by farewell, crash, silence or a failed start and checks that the machines left
// over are back in the title with the right message and without peers or clients. messageOf
// selects a machine and reads the message from its title stage; its "no title" keeps a machine
// that is still elsewhere apart from one whose title has nothing to say. Where a time limit
// matters, a test looks once before it and once after it.
std::string messageOf(Session& session, size_t i) {
    session[i];
    auto title = as<TitleStage>(StageManager->currentStage);
    return title ? title->messageToShow : "no title";
}
} // namespace

TEST_CASE("clients are told why a session has ended") {
    Session session(2);
    session[0];
    // The test starts afresh for each subcase, with a new session, and the checks at the end run
    // after every one of them.
    SUBCASE("the host closes the session") {
        Network->closeSession();
        session.seconds(2);
        CHECK(messageOf(session, 0) == "");
        CHECK(messageOf(session, 1) == "Player 1 has ended the game.");
    }
    SUBCASE("the other team has left") {
        Network->networkTeamEmptyClose();
        session.seconds(2);
        for (size_t i = 0; i < 3; ++i) CHECK(messageOf(session, i) == "multiplayer.error.otherteamquit");
    }
    SUBCASE("the host's program dies") {
        // The host vanishes without a farewell, so the clients can only notice its silence. Slot 0
        // is empty from here on and must not be selected again.
        session.games[0].reset();
        session.seconds(8);
        CHECK(messageOf(session, 1) == "multiplayer.error.disconnected");
    }
    session[1];
    // A client without a session is its own server again, in offline mode.
    CHECK(Network->isServer());
    CHECK(Network->isOfflineMode());
    CHECK(Network->clients.empty());
}

TEST_CASE("a client that dies is removed from the session together with its Tarrow") {
    Session session(2);
    int dead = session.id(2);
    auto corpse = std::move(session.games[2]); // this program is no longer stepped, as if it had died
    session[0];
    Tarrow* tarrow = make<Tarrow>();
    // The peer's id ties the Tarrow to the dead client, so that it can be found when the client is
    // removed.
    tarrow->peerId = dead;
    tarrow->playerId = "player3";
    Tarrows->registerTarrow(tarrow);
    session.seconds(6);
    for (size_t i : {0, 1}) {
        session[i];
        CHECK(Network->clients.size() == 1);
        CHECK(Lobby->members.size() == 2);
    }
    session[0];
    CHECK(!Tarrows->hasTarrow("player3"));
    // corpse was declared after the session and would be destroyed before it. Put back, the game
    // lives as long as the session.
    session.games[2] = std::move(corpse);
}

TEST_CASE("a peer that never asks to be let in is cut off in time") {
    Session session(0);
    // this program has no services, so it never asks to join
    session.games.push_back(std::make_unique<Game>(2));
    session[1];
    net().open(session.road->client());
    Told told(session[0]);
    session.seconds(9);
    session[0];
    // The connection stands, but without a request to join it counts as a peer and not as a
    // client.
    CHECK(net().peers().size() == 1);
    CHECK(Network->clients.empty());
    session.seconds(2);
    session[0];
    CHECK(net().peers().empty());
    CHECK(told.count("it was silent") == 1);
}

TEST_CASE("an attempt to join that meets nobody ends in time") {
    Session session(0);
    Datagrams silent; // takes packets, but never answers
    session[0];
    Network->createEnetClient("127.0.0.1", silent.port());
    // The limit lies between the two looks, after 7 and after 10 seconds.
    session.seconds(7);
    CHECK(messageOf(session, 0) == "no title");
    session.seconds(3);
    CHECK(messageOf(session, 0) == "multiplayer.error.timeout");
    CHECK(session[0].takeErrors().size() == 1);
}

TEST_CASE("a port that is in use is reported at once, and a session that ends frees its port") {
    // The temporary object is gone at the end of this line and its port with it, so the number can
    // be used below.
    int port = Datagrams().port(); // a free port, as other tests may run at the same time
    Game first, second(2);
    makeServices(second);
    first.enter();
    makeServices(first);
    size_t memory = 0; // bytes in use after three rounds; what a session leaves behind would add to them
    for (int round = 0; round < 10; ++round) {
        first.enter();
        REQUIRE(Network->host(enetHost(port), ONLINE_ENET));
        second.enter();
        if (round == 0) {
            // The first game holds the port already. The failed attempt must leave the second game
            // able to join a few lines later.
            CHECK(!Network->host(enetHost(port), ONLINE_ENET));
            CHECK(second.takeErrors().size() == 1);
            second.seconds(1);
            auto title = as<TitleStage>(StageManager->currentStage);
            REQUIRE(title);
            CHECK(title->messageToShow == "multiplayer.error.lobby.host");
        }
        Network->join(enetClient("127.0.0.1", port), ONLINE_ENET);
        for (int step = 0; step < 2000 && Network->clients.empty(); ++step) {
            first.steps(1);
            second.steps(1);
        }
        REQUIRE(Network->clients.size() == 1);
        // The guest leaves first, so that its way out is tested on its own and isn't just the
        // result of the host closing.
        for (Game* game : {&second, &first}) {
            game->enter();
            Network->closeSession();
            game->seconds(1);
            CHECK(StageManager->isInTitle());
            CHECK(Network->clients.empty());
            CHECK(net().peers().empty());
        }
        if (round == 2) memory = __sanitizer_get_current_allocated_bytes();
    }
    // Seven more rounds have passed since the measurement, so a loss of about 2900 bytes a round
    // is enough to fail.
    CHECK(__sanitizer_get_current_allocated_bytes() < memory + 20'000);
}

TEST_CASE("a guest gets back to the title, also if the host had just led it to another stage") {
    Hunt hunt(1);
    hunt[0];
    Network->returnPartyToLoadout();
    hunt[0].steps(120); // meanwhile the guest's machine stands still
    Network->closeSession();
    hunt[0].steps(10);
    hunt.seconds(5);
    hunt[1];
    CHECK(StageManager->isInTitle());
}
