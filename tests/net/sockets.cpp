// Sessions over real sockets of this machine, in real time.
#include "engine/net/Datagrams.h"
#include "tests/net/Desk.h"
#include <chrono>
#include <deque>
#include <sys/wait.h>
#include <unistd.h>

namespace {
// Lets two games talk over UDP sockets of this machine, in one process or in two, and tries bare
// datagrams at the end. A test enters a game before it uses that game's net(), opens a host on a
// port found beforehand, then a client, and calls play until a condition holds. In two tests the
// client dials a Detour instead, which moves packets only while pass is called in each round.
double clockSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Runs these programs in real time until something has happened.
template <class Condition>
bool play(std::initializer_list<Game*> games, Condition happened, double patience = 10) {
    // The condition is asked after the frames, so no answer counts before one round has run.
    // Patience is in seconds of the clock, however much game time the frames add up to.
    for (double end = clockSeconds() + patience; clockSeconds() < end;) {
        for (Game* game : games) game->frame(STEP);
        usleep(2000);
        if (happened()) return true;
    }
    return false;
}

Desk* addDesk(Game& game) {
    game.enter();
    return game.root()->add(make<Desk>());
}

// A port that passes packets on to another one, and loses or delays some of them.
class Detour {
public:
    Detour(int to, double loss, double jitter) : loss(loss), to(to), jitter(jitter) {}
    int port() const { return front.port(); }
    // Has to run in every round, as packets rest in the sockets until then. What the client sends
    // to front leaves through back, so the host takes back's port for its guest and answers there.
    void pass() {
        while (auto packet = front.next()) {
            // The way back is learned from the client's own packets. The host can't write first,
            // as it doesn't know back's port before.
            client = packet->port;
            take(std::move(packet->bytes), back, to);
        }
        while (auto packet = back.next()) take(std::move(packet->bytes), front, client);
        // Sends what is due and erases it in one go. Packets can overtake each other: two taken
        // together with draws of 0.8 and 0.2 and a jitter of 0.1 leave after 80 and 20 ms.
        std::erase_if(waiting, [](auto& entry) {
            if (entry.due > clockSeconds()) return false;
            entry.over->send("127.0.0.1", entry.port, entry.bytes);
            return true;
        });
    }
    double loss;

private:
    struct Waiting {
        double due;
        // Points to front or back of the same Detour, which must stay in place while packets wait.
        Datagrams* over;
        int port;
        Bytes bytes;
    };
    void take(Bytes bytes, Datagrams& over, int port) {
        if (!dice.chance(loss))
            waiting.push_back({clockSeconds() + dice.real() * jitter, &over, port, std::move(bytes)});
    }
    Datagrams front, back;
    int to, client = 0;
    double jitter;
    Random dice{3};
    std::vector<Waiting> waiting;
};
int freePort() { return Datagrams().port(); } // a free port, as other tests may run at the same time
} // namespace

TEST_CASE("two processes exchange calls") {
    int port = freePort();
    // The port is chosen before the fork so that both sides know it, and each side makes its own
    // Game after it.
    pid_t child = fork();
    if (child == 0) { // this process is the client
        Game game(2);
        Desk* desk = addDesk(game);
        net().open(enetClient("localhost", port));
        net().connected.connect(desk, [desk] { remote(desk, &Desk::knock).toHost(); });
        bool told = play({&game}, [&] { return !desk->heard.empty(); });
        net().close(); // the last call is still sent
        // Leaves without running the other tests in this process; the exit code carries the
        // outcome to waitpid in the parent.
        _exit(told && desk->heard[0] == "1 Desk 7" ? 0 : 1);
    }
    Game game;
    Desk* desk = addDesk(game);
    REQUIRE(net().open(enetHost(port)) == NetFault::None);
    int guest = 0;
    net().peerJoined.connect(desk, [&](int id) { guest = id; });
    net().peerLeft.connect(desk, [&] { guest = -1; });
    CHECK(play({&game}, [&] { return !desk->heard.empty(); }));
    CHECK(desk->heard == Lines{std::to_string(guest) + " knock"});
    remote(desk, &Desk::note, 7).toAll();
    // The client closes once it has heard the 7, and peerLeft then sets guest to -1.
    CHECK(play({&game}, [&] { return guest == -1; }));
    int result = 0;
    waitpid(child, &result, 0);
    CHECK(result == 0);
}

TEST_CASE("calls over sockets stay whole and in order when packets are lost or delayed") {
    int port = freePort();
    Game host(1), client(2);
    Desk *hostDesk = addDesk(host), *clientDesk = addDesk(client);
    host.enter();
    REQUIRE(net().open(enetHost(port)) == NetFault::None);
    Detour detour(port, 0.1, 0.1);
    client.enter();
    net().open(enetClient("127.0.0.1", detour.port()));
    auto after = [&](auto condition) {
        return play({&host, &client}, [&] { return detour.pass(), condition(); }, 30);
    };
    REQUIRE(after([&] { return client.room<Net>().status() == Net::Status::Connected; }));

    Lines sent;
    int hurried = 0;
    for (int i = 0; i < 60; ++i) {
        host.enter();
        remote(hostDesk, &Desk::note, i).toAll();
        remote(hostDesk, &Desk::hurry, i).toAll();
        sent.push_back("1 Desk " + std::to_string(i));
        // This holds for 0, 20 and 40, so sent ends with 63 lines. ENet has to split 20,000 bytes
        // into several packets.
        if (i % 20 == 0) {
            remote(hostDesk, &Desk::store, Bytes(20'000)).toAll();
            sent.push_back("1 store 20000");
        }
        after([] { return true; });
    }
    Lines reliable;
    CHECK(after([&] {
        // Emptying heard in each round keeps a line from being counted twice.
        for (auto& line : std::exchange(clientDesk->heard, {}))
            line.find("hurry") == line.npos ? reliable.push_back(line) : void(++hurried);
        return reliable.size() >= sent.size();
    }));
    CHECK(reliable == sent);
    CHECK(hurried > 20); // some of the 60 calls may be lost
}

TEST_CASE("a client stays in the session when its line is cut for ten seconds") {
    int port = freePort();
    Game host(1), client(2);
    Desk *hostDesk = addDesk(host), *clientDesk = addDesk(client);
    host.enter();
    REQUIRE(net().open(enetHost(port)) == NetFault::None);
    Detour detour(port, 0, 0);
    client.enter();
    net().open(enetClient("127.0.0.1", detour.port()));
    auto wait = [&](double seconds) {
        // Time is counted in STEPs of the games here, one for each round, and not by the clock.
        double left = seconds;
        play({&host, &client}, [&] { return detour.pass(), (left -= STEP) < 0; }, 30);
    };
    wait(2);
    host.enter();
    REQUIRE(net().peers().size() == 1);
    // With a loss of 1 nothing passes either way, with 0 everything does. The call made during the
    // cut must arrive after it, ahead of the later one.
    for (double loss : {1, 0}) {
        detour.loss = loss;
        host.enter();
        remote(hostDesk, &Desk::note, int(loss)).toAll();
        wait(loss ? 10 : 5);
    }
    host.enter();
    CHECK(net().peers().size() == 1);
    CHECK(clientDesk->heard == Lines{"1 Desk 1", "1 Desk 0"});
}

TEST_CASE("ten sessions leave no taken port behind") {
    int port = freePort();
    Game host(1), client(2);
    host.enter();
    for (int i = 0; i < 10; ++i) {
        host.enter();
        REQUIRE(net().open(enetHost(port)) == NetFault::None);
        client.enter();
        CHECK(net().open(enetHost(port)) == NetFault::PortTaken);
        CHECK(net().open(enetClient("127.0.0.1", port)) == NetFault::None);
        REQUIRE(play({&host, &client}, [&] { return net().status() == Net::Status::Connected; }));
        host.enter();
        net().close();
        REQUIRE(play({&host, &client}, [&] { return net().status() == Net::Status::Lost; }));
    }
}

TEST_CASE("connecting to an unknown host fails") {
    Game game;
    CHECK(net().open(enetClient("")) == NetFault::BadAddress);
    // An unknown name is no fault of open; the failure shows as Lost after some frames.
    CHECK(net().open(enetClient("no.such.host.invalid")) == NetFault::None);
    CHECK(play({&game}, [] { return net().status() == Net::Status::Lost; }));
}

TEST_CASE("datagrams go to and fro") {
    Datagrams listener, search;
    CHECK(!Datagrams(listener.port()).isOpen());
    CHECK(!listener.next());
    REQUIRE(search.send("127.0.0.1", listener.port(), {0, 0}));
    auto question = listener.next();
    REQUIRE(question);
    CHECK(question->bytes == Bytes{0, 0});
    CHECK(question->address == "127.0.0.1");
    CHECK(listener.send(question->address, question->port, {0, 1}));
    CHECK(search.next()->bytes == Bytes{0, 1});
}
