// Peers that join and leave, and what each of the others hears of it.
#include "tests/net/Desk.h"
#include <set>

namespace {
// Notes all events of one program, in order.
struct Diary {
    explicit Diary(Game& game) {
        game.enter();
        auto& n = net();
        n.peerJoined.connect(game.root(),
                             [this](int id) { lines.push_back("joined " + std::to_string(id)); });
        n.peerLeft.connect(game.root(), [this](int id) { lines.push_back("left " + std::to_string(id)); });
        n.connected.connect(game.root(), [this] { lines.push_back("connected"); });
        n.hostGone.connect(game.root(), [this] { lines.push_back("host gone"); });
    }
    Lines take() { return std::exchange(lines, {}); }
    Lines lines;
};
} // namespace

TEST_CASE("every peer is told who joins and who leaves") {
    Party party(0);
    party.games.push_back(std::make_unique<Game>(2));
    party.games.push_back(std::make_unique<Game>(3));
    Diary host(party[0]), first(party[1]), second(party[2]);

    party.join(1);
    party.join(2);
    std::string a = std::to_string(party.id(1)), b = std::to_string(party.id(2));
    party.steps(1);
    CHECK(host.take() == Lines{"joined " + a, "joined " + b});
    CHECK(first.take() == Lines{"joined 1", "connected", "joined " + b});
    CHECK(second.take() == Lines{"joined 1", "joined " + a, "connected"});

    SUBCASE("a client leaves") {
        party[1];
        net().close();
        CHECK(net().isHost());
        CHECK(net().peers().empty());
        party.steps(2);
        CHECK(host.take() == Lines{"left " + a});
        CHECK(second.take() == Lines{"left " + a});
        CHECK(first.take().empty());
    }
    SUBCASE("a client is cut off after it has got the last calls") {
        for (size_t i : {1, 2}) party[i].root()->add(make<Desk>());
        Desk* desk = party[0].root()->add(make<Desk>());
        remote(desk, &Desk::note, 1).toAll();
        net().cutOff(std::stoi(a));
        party.steps(2);
        CHECK(party[1].root()->child<Desk>()->heard == Lines{"1 Desk 1"});
        CHECK(host.take() == Lines{"left " + a});
        CHECK(first.take() == Lines{"left " + b, "left 1", "host gone"});
    }
    SUBCASE("a client dies without a word") {
        for (int i = 0; i < 600; ++i)
            for (size_t living : {0, 2}) party[living].steps(1);
        CHECK(host.take() == Lines{"left " + a});
        CHECK(second.take() == Lines{"left " + a});
    }
    SUBCASE("the host leaves, and a handler closes the session") {
        party[1];
        net().hostGone.connect(party[1].root(), [] { net().close(); });
        party[0];
        net().close();
        party.steps(2);
        CHECK(first.take() == Lines{"left " + b, "left 1", "host gone"});
        party[1];
        CHECK(net().isHost());
        party[2];
        CHECK(net().status() == Net::Status::Lost);
        CHECK(!net().isHost());
    }
}

TEST_CASE("sessions follow one another in one program, and no id returns") {
    Party party(1);
    std::set<int> ids;
    for (int i = 0; i < 10; ++i) {
        CHECK(ids.insert(party.id(1)).second);
        party[0];
        net().close();
        party.steps(2);
        party[0];
        REQUIRE(net().open(party.road->host()) == NetFault::None);
        party.join(1);
    }
    party[1];
    CHECK(net().open(party.road->host()) == NetFault::PortTaken);
    CHECK(net().isHost()); // the host of a session of its own
    CHECK(net().open(notAvailable(TransportKind::Store)) == NetFault::NotAvailable);
    CHECK(net().kind() == TransportKind::Offline);
}

TEST_CASE("a failed connection fires no events") {
    Game game;
    Diary diary(game);
    auto road = std::make_shared<Road>();
    CHECK(net().open(road->client()) == NetFault::None);
    CHECK(net().status() == Net::Status::Connecting);
    game.steps(2);
    CHECK(net().status() == Net::Status::Lost);
    CHECK(diary.take().empty());
}
