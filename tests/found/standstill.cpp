// A machine that stands still for a moment (a slow disk, a closed lid) is no corpse: 12 seconds are its own, however
// quick its way is.
#include "engine/net/Transport.h"
#include "engine/scene/Program.h"
#include <chrono>
#include <doctest/doctest.h>
#include <unistd.h>

TEST_CASE("who answers nothing for eight seconds is still there") {
    constexpr int PORT = 18746;
    Program program;
    program.enter();
    TransportPtr host = enetHost(PORT), guest = enetClient("127.0.0.1", PORT);
    REQUIRE(host->open() == NetFault::None);
    REQUIRE(guest->open() == NetFault::None);
    int link = NO_LINK, lost = 0;
    auto pass = [&](double seconds, bool guestLives) {
        auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        Arrival arrival;
        for (int i = 0; std::chrono::steady_clock::now() < end; ++i, usleep(10'000)) {
            while (host->next(arrival)) {
                if (arrival.kind == Arrival::Kind::Opened) link = arrival.link;
                lost += arrival.kind == Arrival::Kind::Closed;
            }
            if (link != NO_LINK && !lost && i % 5 == 0) host->send(link, Bytes{1, 2, 3}, true);
            host->flush();
            while (guestLives && guest->next(arrival)) lost += arrival.kind == Arrival::Kind::Closed;
        }
    };
    pass(2, true);
    REQUIRE(link != NO_LINK);
    pass(8, false);
    pass(2, true);
    CHECK(lost == 0);
}
