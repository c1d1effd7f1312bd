/*
 * Connects programs that run in one process as if by a network, through memory alone. Each end
 * keeps an inbox sorted by due time; sending puts an arrival straight into the other end's inbox,
 * with delay, loss and silence worked out beforehand by `post`. The receiver takes out what is due
 * by polling `next`, which also serves as its sign of life to the others. `open` must come first,
 * as it sets the program whose clock everything else uses.
 */
#include "engine/net/Road.h"
#include "engine/scene/Program.h"
#include <algorithm>
#include <cmath>
#include <map>

namespace {
constexpr double RESEND_SECONDS = 0.1; // a lost packet is sent again this long after a round trip
// A program without frames counts as dead after this time.
constexpr int64_t DEAD_AFTER_MICROSECONDS = 5'000'000;
} // namespace

// Two joined ends hold raw pointers to each other under the same link number. `cut` removes both
// entries together, and the destructor closes, so neither is left with a pointer to a destroyed
// end.
class Road::End : public Transport {
public:
    End(std::shared_ptr<Road> road, bool hosts) : road(std::move(road)), hosts(hosts) {}
    ~End() override { close(); }
    TransportKind kind() const override { return TransportKind::Memory; }
    bool isHost() const override { return hosts; }

    NetFault open() override {
        program = Program::current;
        if (hosts) {
            if (road->hosting) return NetFault::PortTaken;
            road->hosting = this;
            return NetFault::None;
        }
        int link = road->links++;
        if (End* host = road->hosting) {
            // Passes on the seconds left, not the time itself, as the two clocks differ.
            fallSilent(host->silence());
            ways[link] = {host};
            host->ways[link] = {this};
            post(link, {Arrival::Kind::Opened, link});
            // With no host, the attempt ends as a `Closed` that is due at once.
            host->post(link, {Arrival::Kind::Opened, link});
        } else
            inbox.emplace(0, Arrival{Arrival::Kind::Closed, link});
        return NetFault::None;
    }

    bool next(Arrival& arrival) override {
        ++signs;
        for (auto& [link, way] : ways) {
            if (isAlive(way)) continue;
            arrival = {Arrival::Kind::Closed, link};
            // Erases the entry that the loop stands on, so the loop must not go on after this.
            cut(arrival.link);
            return true;
        }
        if (inbox.empty() || inbox.begin()->first > program->microseconds()) return false;
        arrival = std::move(inbox.begin()->second);
        inbox.erase(inbox.begin());
        return true;
    }

    void send(int link, std::span<const uint8_t> packet, bool reliable) override {
        post(link, {Arrival::Kind::Packet, link, reliable, Bytes(packet.begin(), packet.end())});
    }

    void cut(int link) override {
        // Must be posted before the entry is erased, as `post` ignores unknown links. Packets
        // already in the other inbox still arrive.
        post(link, {Arrival::Kind::Closed, link});
        if (auto way = ways.find(link); way != ways.end()) {
            way->second.other->ways.erase(link);
            ways.erase(way);
        }
    }
    void close() override {
        while (!ways.empty()) cut(ways.begin()->first);
        inbox.clear();
        if (road->hosting == this) road->hosting = nullptr;
    }
    bool isClosed() const override { return ways.empty(); }

    void fallSilent(double seconds) { silentUntil = program->microseconds() + int64_t(seconds * 1e6); }
    void fallSilentWithClients(double seconds) {
        fallSilent(seconds);
        for (auto& [link, way] : ways) way.other->fallSilent(seconds);
    }

private:
    struct Way {
        End* other = nullptr;
        int64_t latest = 0;          // arrival of the last reliable packet: later ones may not overtake it
        uint64_t signs = UINT64_MAX; // the other end's `signs` at the last check: they grow with its frames
        int64_t lastSign = 0;        // microseconds; when `signs` last changed
    };

    bool isAlive(Way& way) const {
        // The initial UINT64_MAX differs from the real count, so the first check starts the five
        // seconds.
        if (std::exchange(way.signs, way.other->signs) != way.other->signs)
            way.lastSign = program->microseconds();
        return program->microseconds() - way.lastSign <= DEAD_AFTER_MICROSECONDS;
    }

    double silence() const { return double(silentUntil - program->microseconds()) / 1e6; } // seconds left

    void post(int link, Arrival arrival) {
        auto way = ways.find(link);
        if (way == ways.end()) return;
        auto& [other, latest, signs, lastSign] = way->second;
        auto& weather = road->weather;
        double time = weather.delay + weather.jitter * road->dice.real();
        // With a delay of 0.05 s, each loss costs a reliable packet 0.1 + 2 * 0.05 = 0.2 s.
        for (int losses = 0; road->dice.chance(weather.loss) && losses < weather.mostLosses; ++losses) {
            if (!arrival.reliable) return;
            time += RESEND_SECONDS + 2 * weather.delay;
        }
        if (silence() > 0) {
            if (!arrival.reliable) return;
            double again = RESEND_SECONDS + 2 * weather.delay;
            // Rounds up to the first resend after the silence: 0.5 s left with resends every 0.2 s
            // gives ceil(2.5) * 0.2 = 0.6 s.
            time += std::ceil(silence() / again) * again;
        }
        // The receiver compares this with its own clock.
        int64_t due = other->program->microseconds() + int64_t(time * 1e6);
        // Packets with equal times stay in sending order, as a multimap inserts equal keys last.
        if (arrival.reliable) due = latest = std::max(due, latest);
        other->inbox.emplace(due, std::move(arrival));
    }

    std::shared_ptr<Road> road;
    bool hosts;
    const Program* program = nullptr;
    int64_t silentUntil = 0; // on this program's own clock, as programs start and hang at different times
    uint64_t signs = 0;
    std::map<int, Way> ways;
    std::multimap<int64_t, Arrival> inbox; // sorted by time of arrival
};

void Road::fallSilent(double seconds) {
    if (hosting) hosting->fallSilentWithClients(seconds);
}
// The road must be owned by a shared_ptr; each end then keeps it alive.
TransportPtr Road::host() { return std::make_unique<End>(shared_from_this(), true); }
TransportPtr Road::client() { return std::make_unique<End>(shared_from_this(), false); }
