// The cost of the lobby server while 16 games, the most from one address, send as much as 50 usual ones.
#include "benches/Bench.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Enet.h"
#include "engine/net/LobbyRoad.h"
#include "engine/net/LobbyServer.h"
#include "engine/scene/Program.h"
#include <atomic>
#include <ctime>
#include <thread>

namespace {
constexpr int GAMES = 16, GUESTS = 3, LINKS = 4000;
constexpr int PACKETS_TO_GUEST = 25, PACKETS_TO_HOST = 9; // in each frame; a usual game needs a third of that
constexpr size_t BYTES = 50;

double ownSeconds() { // processor time of this thread
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// The playing side: play() sends and reads for all transports, and listen() counts what comes in.
// The bench adds the hosts first and then the guests in the same order, so guest i belongs to host
// i / GUESTS.
struct Load {
    Program program;
    std::vector<TransportPtr> hosts, guests;
    size_t opened = 0, arrived = 0;

    void listen(Transport& transport) {
        // An arrival of any kind but Packet raises opened.
        for (Arrival arrival; transport.next(arrival);)
            ++(arrival.kind == Arrival::Kind::Packet ? arrived : opened);
        transport.flush();
    }
    // Runs the server and its games in real time. The games only send packets if `talks` is true.
    void play(double seconds, bool talks) {
        // Each frame waits for a fixed point in time rather than for a fixed span, so a late frame
        // is made up for by shorter waits.
        auto next = std::chrono::steady_clock::now();
        for (int frame = 0; frame < int(seconds / STEP); ++frame) {
            program.frame(STEP);
            const Bytes packet(BYTES);
            for (int i = 0; talks && i < GAMES * GUESTS; ++i) {
                // Guest 7, for example, is number 1 at host 2.
                for (int n = 0; n < PACKETS_TO_GUEST; ++n) hosts[i / GUESTS]->send(i % GUESTS, packet, false);
                for (int n = 0; n < PACKETS_TO_HOST; ++n) guests[i]->send(0, packet, false);
            }
            for (auto side : {&hosts, &guests})
                for (auto& each : *side) listen(*each);
            std::this_thread::sleep_until(next += std::chrono::microseconds(int64_t(STEP * 1e6)));
        }
    }
};
} // namespace

BENCH(lobby) {
    std::atomic<bool> ended = false;
    std::atomic<double> worked = 0;
    int port = Datagrams().port();
    std::thread there([&] {
        Program program;
        LobbyServer server(enetCrowd(port, LINKS));
        if (server.open() != NetFault::None) return;
        while (!ended) {
            program.frame(0.001);
            server.pass();
            // The clock in ownSeconds() belongs to the calling thread, so the server's thread has
            // to read it and pass it on. Time asleep doesn't count.
            worked = ownSeconds();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    });

    Load load;
    LobbyDoor door = [port] { return enetClient("127.0.0.1", port); };
    std::vector<std::shared_ptr<LobbyNews>> news;
    for (int game = 0; game < GAMES; ++game) {
        news.push_back(std::make_shared<LobbyNews>());
        load.hosts.push_back(lobbyHost(door, {{"open", "Player 1"}, {"public", true}}, news.back()));
        load.hosts.back()->open();
    }
    // Gives the server time to answer, as the guests below read the id from the news of their
    // host.
    load.play(2, false);
    for (int i = 0; i < GAMES * GUESTS; ++i) {
        load.guests.push_back(lobbyGuest(door, news[i / GUESTS]->id, std::make_shared<LobbyNews>()));
        load.guests.back()->open();
    }
    load.play(4, false);
    // 48 guests with two ends for each way make 96.
    atLeast("ends of ways that are open", double(load.opened), "", 2 * GAMES * GUESTS);

    constexpr double SECONDS = 5;
    // Starts again from zero, so that the figure covers only the time under load.
    load.arrived = 0;
    double before = worked;
    auto start = std::chrono::steady_clock::now();
    load.play(SECONDS, true);
    // Real time, as the frames may take longer than SECONDS. 1.5 s of work in 5 s would be 0.3
    // cores.
    std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    atLeast("packets that arrive", double(load.arrived) / took.count(), "a second", 90'000);
    atMost("work of the lobby server", (worked - before) / took.count(), "cores", 0.5);
    // Without this the server's loop would never end and join() would wait for ever.
    ended = true;
    there.join();
}
