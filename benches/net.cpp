// The cost of remote calls on the host of a full game, without sockets.
#include "engine/net/Net.h"
#include "benches/Bench.h"
#include "engine/net/Call.h"
#include <deque>

namespace {
constexpr int CLIENTS = 7, CALLS = 500;

class Walker : public Node {
    NODE(Walker, Node)
public:
    int64_t newest = 0;
    void take(int64_t tick, Bytes state) { newest = tick + int64_t(state.size()); }
};
REGISTER(Walker, c) { c.remote("take", &Walker::take, FromMember | Unreliable); }

// A transport with seven links that only count bytes. With `echo`, the first link returns all that was sent.
class Dummy : public Transport {
public:
    TransportKind kind() const override { return TransportKind::Memory; }
    bool isHost() const override { return true; }
    NetFault open() override {
        for (int link = 0; link < CLIENTS; ++link) back.push_back({Arrival::Kind::Opened, link});
        return NetFault::None;
    }
    bool next(Arrival& arrival) override {
        if (back.empty()) return false;
        arrival = std::move(back.front());
        back.pop_front();
        return true;
    }
    void send(int link, std::span<const uint8_t> packet, bool reliable) override {
        bytes += packet.size();
        if (echo && link == 0)
            back.push_back({Arrival::Kind::Packet, link, reliable, Bytes(packet.begin(), packet.end())});
    }
    void cut(int) override {}
    void close() override {}
    bool isClosed() const override { return true; }

    std::deque<Arrival> back;
    size_t bytes = 0;
    bool echo = false;
};
} // namespace

BENCH(net) {
    Program program;
    auto made = std::make_unique<Dummy>();
    Dummy& links = *made;
    net().open(std::move(made));
    program.frame(STEP);

    std::vector<Walker*> walkers;
    auto level = program.root()->add(make<Node>());
    for (int i = 0; i < CALLS; ++i) walkers.push_back(level->add(make<Walker>()));
    auto speak = [&] {
        for (Walker* walker : walkers) remote(walker, &Walker::take, program.steps, Bytes(12)).toAll();
    };
    // The first calls contain the names of nodes, later ones only numbers. The host must get the first ones
    // back, or it couldn't read the others when they come back.
    links.echo = true;
    speak();
    for (int i = 0; i < 60; ++i) program.frame(STEP);

    links.bytes = 0;
    atMost("500 calls to each of 7 clients", milliseconds([&] { links.back.clear(), speak(); }), "ms", 1);
    atMost("a call with a tick and 12 bytes", double(links.bytes) / (5 * CALLS * CLIENTS), "bytes", 24);
    auto arrived = links.back;
    atMost("500 calls that arrive", milliseconds([&] { links.back = arrived, net().packets(); }), "ms", 0.5);
}
