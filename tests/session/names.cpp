// Packets contain numbers in place of names. A guest must not be able to use them up.
#include "tests/Trip.h"
#include "tests/session/Tapped.h"

namespace {
// Bytes that the host sends in ten seconds of a level, after a guest has called `calls` made-up operations.
size_t trafficAfter(int calls) {
    Trip party(0);
    auto wire = [&](size_t machine, TransportPtr plain) {
        party[machine];
        auto tapped = std::make_unique<Tapped>(std::move(plain));
        Tapped* known = tapped.get();
        known->isHost() ? void(Network->host(std::move(tapped), ONLINE_ENET))
                        : Network->join(std::move(tapped), ONLINE_ENET);
        party.seconds(1);
        return known;
    };
    Tapped* host = wire(0, party.road->host());
    Tapped* guest = wire(party.join(), party.road->client());
    size_t other = party.join();
    party.seconds(1);
    int to = party.id(other);
    for (int i = 0; i < calls; ++i) {
        party[1];
        guest->say(Tapped::call(to, "/Network:a" + std::to_string(i)));
        if (i % 500 == 0) party.steps(1);
    }
    party.seconds(1);
    party.setOff();
    party.seconds(3);
    size_t before = host->bytes;
    party.seconds(10);
    return host->bytes - before;
}
} // namespace

TEST_CASE("a guest that calls made-up operations of another guest doesn't make the host's packets longer") {
    size_t usual = trafficAfter(0);
    CHECK(trafficAfter(40'000) < 1.2 * usual);
}
