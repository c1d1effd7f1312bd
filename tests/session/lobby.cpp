// The list of all players in a session.
#include "systems/network/Lobby.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/options/Options.h"
#include "tests/Session.h"

namespace {
using Lines = std::vector<std::string>;

// "peer device player" for each member. `peer` is the place of the machine in the session.
Lines membersOf(Session& session, size_t place) {
    Lines lines;
    std::map<int, size_t> places;
    for (size_t i = 0; i < session.size(); ++i) places[session.id(i)] = i;
    session[place];
    for (auto& member : Lobby->members)
        lines.push_back(std::to_string(places[member->peerId]) + " " + std::to_string(member->deviceId) +
                        " " + std::to_string(member->playerId));
    return lines;
}
void checkAll(Session& session, const Lines& wanted) {
    session.steps(3);
    for (size_t i = 0; i < session.size(); ++i) {
        CAPTURE(i);
        CHECK(membersOf(session, i) == wanted);
    }
}
template <class... Wanted, class... Given>
Call call(void (LobbyService::*operation)(Wanted...), Given... given) {
    return remote(Lobby.get(), operation, given...);
}
} // namespace

TEST_CASE("a new member gets the lowest free number") {
    Game game;
    makeServices(game);
    struct Case {
        std::vector<int> taken;
        int next;
    };
    for (auto& [taken, next] : {Case{{}, 1}, {{1, 3}, 2}, {{1, 2, 3}, 4}, {{100}, 1}}) {
        Lobby->resetState();
        for (int number : taken) Lobby->add(1, number, "", "dummy", "", "", number);
        CHECK(Lobby->getNextPlayerId() == next);
    }
}

TEST_CASE("all machines have the host's list of players") {
    Session session(2);
    checkAll(session, {"0 -1 1", "1 -1 2", "2 -1 3"});

    session[1]; // machine 1 adds a second player
    Lobby->simpleAdd(4);
    checkAll(session, {"0 -1 1", "1 -1 2", "2 -1 3", "1 4 4"});

    session[1]; // machine 1 removes a player whose device was unplugged; its other player remains
    Network->rpcServer(call(&LobbyService::remove, 4, 2));
    checkAll(session, {"0 -1 1", "1 -1 2", "2 -1 3"});
    session[1];
    Network->rpcServer(call(&LobbyService::remove, 9, 2)); // there is no such player
    checkAll(session, {"0 -1 1", "1 -1 2", "2 -1 3"});

    SUBCASE("the last player of a machine stays, at keyboard and mouse") {
        session[0];
        Lines moved;
        Lobby->memberDeviceUpdated.connect(Lobby, [&](int, int from, int to) {
            moved.push_back(std::to_string(from) + " " + std::to_string(to));
        });
        session[2];
        Network->rpcServer(call(&LobbyService::remove, -1, 1));
        checkAll(session, {"0 -1 1", "1 -1 2", "2 0 3"});
        CHECK(moved == Lines{"-1 0"});
    }
    SUBCASE("the last player of a machine can be removed if players have views of their own") {
        for (size_t i = 0; i < 3; ++i) session[i], Options->enableSplitScreen = true;
        session[2];
        Network->rpcServer(call(&LobbyService::remove, -1, 1));
        checkAll(session, {"0 -1 1", "1 -1 2"});
    }
    SUBCASE("a client changes its own players alone, the host all") {
        auto colourOf = [&](size_t place, int player) {
            session[place];
            return Lobby->members[size_t(player - 1)]->colorId;
        };
        int other = session.id(2);
        session[1];
        call(&LobbyService::updateColor, 2, 3).hereAndAll();
        call(&LobbyService::updateColor, 3, 3).toAll();
        // a call about another machine's player
        call(&LobbyService::updateMember, session.id(1), -1, 3, 1, 1, 0, 0).toAll();
        call(&LobbyService::add, other, 5, "", "dummy", "", "", -1, true).toHost();
        session[0];
        call(&LobbyService::updateColor, 3, 1).hereAndAll();
        session.steps(3);
        for (size_t i = 0; i < 3; ++i) {
            CHECK(colourOf(i, 2) == 3);
            CHECK(colourOf(i, 3) == 1);
        }
        checkAll(session, {"0 -1 1", "1 -1 2", "2 -1 3"});
    }
    SUBCASE("the players of a machine that leaves are removed, the newest first") {
        session[1];
        Lobby->simpleAdd(4);
        session.steps(3);
        Lines gone;
        session[0];
        Lobby->memberRemoved.connect(
            Lobby, [&](MemberPtr member) { gone.push_back(std::to_string(member->playerId)); });
        session[1];
        net().close(); // the client leaves without telling the lobby
        session.steps(3);
        CHECK(gone == Lines{"4", "2"});
        session[2];
        CHECK(Lobby->members.size() == 2);
    }
}

TEST_CASE("other players on the same platform are reported to it every ten seconds") {
    Game game;
    makeServices(game);
    Lines met;
    Lobby->recentPlayer.connect(Lobby, [&](std::string id) { met.push_back(id); });
    Lobby->add(1, 0, "", "dummy", "own", "");
    Lobby->add(7, 0, "", "dummy", "friend", "");
    Lobby->add(8, 0, "", "steam", "elsewhere", "");
    game.seconds(11);
    CHECK(met.empty()); // only builds for consoles report them
    Lobby->setFraming(true);
    game.seconds(21);
    CHECK(met == Lines{"friend", "friend"});
}
