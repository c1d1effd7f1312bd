// Guests over the lobby server, with real sockets.
#include "engine/core/ByteForm.h"
#include "engine/net/Enet.h"
#include "engine/net/LobbyRoad.h"
#include "engine/net/LobbyServer.h"
#include "engine/scene/Program.h"
#include <chrono>
#include <doctest/doctest.h>
#include <filesystem>
#include <unistd.h>

namespace {
constexpr int PORT = 18744;
// A lobby server, one host and its guests, driven by one loop. The constructor returns only once
// the host has its lobby id, which guest() needs.
struct Place {
    Program program;
    LobbyServer server{enetCrowd(PORT, 4000)};
    LobbyDoor door = [] { return enetClient("127.0.0.1", PORT); };
    std::shared_ptr<LobbyNews> news = std::make_shared<LobbyNews>();
    TransportPtr host;
    int came = 0, left = 0;
    Place() {
        program.enter();
        REQUIRE(server.open() == NetFault::None);
        host = lobbyHost(door, {{"open", "Anna"}, {"version", "1"}, {"public", true}}, news);
        host->open();
        REQUIRE(until([this] { return !news->id.empty(); }));
    }
    // Runs frames, the server and the host until done() holds or patience, in seconds of real
    // time, is over. The host's arrivals are taken and counted here alone, so came and left stand
    // still outside it.
    template <class Done> bool until(Done done, double patience = 8) {
        auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(patience);
        while (!done()) {
            if (std::chrono::steady_clock::now() > end) return false;
            program.frame(STEP);
            server.pass();
            Arrival arrival;
            while (host->next(arrival))
                came += arrival.kind == Arrival::Kind::Opened, left += arrival.kind == Arrival::Kind::Closed;
            host->flush();
            usleep(500);
        }
        return true;
    }
    TransportPtr guest() {
        auto way = lobbyGuest(door, news->id, std::make_shared<LobbyNews>());
        way->open();
        return way;
    }
    // Empties the guest's queue and flushes it, so it also keeps the guest going. True only in the
    // call that meets the Opened arrival, not in later ones.
    static bool isIn(Transport& way) {
        Arrival arrival;
        bool in = false;
        while (way.next(arrival)) in |= arrival.kind == Arrival::Kind::Opened;
        way.flush();
        return in;
    }
};
// The listing's own descriptor is among the entries each time, so the difference between two
// counts holds.
long openFiles() {
    return std::distance(std::filesystem::directory_iterator("/proc/self/fd"),
                         std::filesystem::directory_iterator());
}
} // namespace

TEST_CASE("guests who have left leave no open socket with the host") {
    Place place;
    long before = openFiles();
    for (int i = 1; i <= 20; ++i) {
        auto guest = place.guest();
        REQUIRE(place.until([&] { return place.isIn(*guest); }));
        guest->close();
        // Here isIn is called just to keep the closing guest moving; the comma drops its result.
        // left counts all departures so far, so after the third guest it must be 3.
        REQUIRE(place.until([&] { return place.isIn(*guest), place.left == i; }));
    }
    CHECK(openFiles() <= before + 2);
}
