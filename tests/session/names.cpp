// Packets contain numbers in place of names. A guest must not be able to use them up.
#include "engine/net/Packet.h"
#include "tests/Trip.h"

namespace {
class Counted : public Transport { // another transport; counts what is sent, and lets the test send packets
public:
    explicit Counted(TransportPtr inner) : inner(std::move(inner)) {}
    TransportKind kind() const override { return inner->kind(); }
    bool isHost() const override { return inner->isHost(); }
    NetFault open() override { return inner->open(); }
    bool next(Arrival& arrival) override {
        if (!inner->next(arrival)) return false;
        link = arrival.link;
        return true;
    }
    void send(int to, std::span<const uint8_t> packet, bool reliable) override {
        bytes += packet.size();
        inner->send(to, packet, reliable);
    }
    void cut(int to) override { inner->cut(to); }
    void close() override { inner->close(); }
    bool isClosed() const override { return inner->isClosed(); }
    size_t bytes = 0;
    int link = 0;

private:
    TransportPtr inner;
};

// Bytes that the host sends in ten seconds of a level, after a guest has called `calls` made-up operations.
size_t trafficAfter(int calls) {
    Trip party(0);
    auto wire = [&](size_t machine, TransportPtr plain) {
        party[machine];
        auto counted = std::make_unique<Counted>(std::move(plain));
        Counted* known = counted.get();
        known->isHost() ? void(Network->host(std::move(counted), ONLINE_ENET))
                        : Network->join(std::move(counted), ONLINE_ENET);
        party.seconds(1);
        return known;
    };
    Counted* host = wire(0, party.road->host());
    Counted* guest = wire(party.join(), party.road->client());
    size_t other = party.join();
    party.seconds(1);
    int to = party.id(other);
    for (int i = 0; i < calls; ++i) {
        Bytes packet;
        putNumber(packet, uint32_t(to)), putNumber(packet, 0),
            putText(packet, "/Network:a" + std::to_string(i));
        party[1];
        guest->send(guest->link, packet, true);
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
