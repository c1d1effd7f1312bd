/*
 * Makes connections through the lobby server look like ordinary links to Net. Each connection
 * sends one question as soon as it opens, and the server's "go" then becomes the Opened that Net
 * sees. A client needs one such connection. The host keeps `control` open for its lobby and opens
 * a further one for each guest that the server announces there. All of this advances only inside
 * `next`, so it must be called regularly, even while no client is connected.
 */
#include "engine/net/LobbyRoad.h"
#include "engine/core/ByteForm.h"
#include "engine/scene/Program.h"
#include <algorithm>

namespace {
// Must stay longer than the 3 seconds for which the server may hold back the answer to a guessed
// code.
constexpr int64_t ANSWER_WITHIN_MICROSECONDS = 5'000'000;
constexpr size_t MOST_CLIENTS = 200; // more than can play: silent strangers may not keep others out
void say(Transport& way, int link, const Dict& what) { way.send(link, toBytes(what), true); }

// A connection through the server. After the server's "go" it carries packets of the game.
struct Way {
    TransportPtr transport;
    Dict first;
    int link = 0;
    bool passes = false, over = false;

    // Returns true just for what the caller should see. The transport's own Opened is answered
    // with `first` and kept back, and the first reply decides whether the way opens or closes.
    bool next(Arrival& arrival) {
        while (!over && transport->next(arrival)) {
            link = arrival.link;
            if (arrival.kind == Arrival::Kind::Opened)
                say(*transport, link, first);
            else if (arrival.kind == Arrival::Kind::Closed || passes) {
                // Once `over` is set, the loop above no longer runs, so a way reports its end at
                // most once.
                over = arrival.kind == Arrival::Kind::Closed;
                return true;
            } else if (fromBytes(arrival.packet).dict().has("go")) {
                // Packets after this one are handed on without being decoded, even if they happen
                // to contain a "go".
                passes = true;
                arrival.kind = Arrival::Kind::Opened;
                return true;
            } else {
                // Any other reply, such as {"error": true}, ends the way. The caller gets the
                // Closed made here, not a second one from the transport.
                close();
                arrival.kind = Arrival::Kind::Closed;
                return true;
            }
        }
        return false;
    }
    // Keeps the transport, which may still have packets to send. The host destroys it later in
    // `freeSocket`.
    void close() {
        over = true;
        if (transport) transport->close();
    }
    void freeSocket() { // closes the socket once everything is sent
        Arrival ignored;
        while (over && transport && transport->next(ignored)) {
        }
        // The empty pointer marks this place as free for `hear`.
        if (over && transport && transport->isClosed()) transport.reset();
    }
};

class LobbyGuest : public Transport {
public:
    LobbyGuest(TransportPtr transport, std::string lobby, std::shared_ptr<LobbyNews> news)
        : way{std::move(transport), {{"join", lobby}}}, news(std::move(news)) {}
    TransportKind kind() const override { return TransportKind::Crossplay; }
    bool isHost() const override { return false; }
    NetFault open() override { return way.transport->open(); }
    bool next(Arrival& arrival) override {
        if (!way.next(arrival)) return false;
        // Closed before "go" means that joining failed. After "go" it is the end of a session,
        // which Net handles itself.
        if (arrival.kind == Arrival::Kind::Closed && !way.passes) news->lost = true;
        arrival.link = 0;
        return true;
    }
    void send(int, std::span<const uint8_t> packet, bool reliable) override {
        if (!way.over) way.transport->send(way.link, packet, reliable);
    }
    void flush() override { way.transport->flush(); }
    void cut(int) override { way.close(); }
    void close() override { way.close(); }
    bool isClosed() const override { return way.transport->isClosed(); }

private:
    Way way;
    std::shared_ptr<LobbyNews> news;
};

class LobbyHost : public Transport {
public:
    // Calls the member `door`, as the parameter of that name has been moved from. `door` must
    // therefore stay declared before `control`.
    LobbyHost(LobbyDoor door, Dict announced, std::shared_ptr<LobbyNews> news)
        : door(std::move(door)), announced(std::move(announced)), news(std::move(news)),
          control(this->door()) {}
    TransportKind kind() const override { return TransportKind::Crossplay; }
    bool isHost() const override { return true; }
    NetFault open() override { return control->open(); }

    bool next(Arrival& arrival) override {
        // Nothing from `control` reaches Net. If it closes, only `lost` is set: clients that have
        // passed keep their own connections.
        while (control->next(arrival)) {
            if (arrival.kind == Arrival::Kind::Opened)
                say(*control, arrival.link, announced);
            else if (arrival.kind == Arrival::Kind::Closed)
                news->lost = true;
            else
                hear(fromBytes(arrival.packet).dict());
        }
        for (auto& way : ways) way.freeSocket();
        for (size_t i = 0; i < ways.size(); ++i) {
            bool passed = ways[i].passes;
            if (!ways[i].next(arrival)) continue;
            if (arrival.kind == Arrival::Kind::Closed && !passed) continue; // the client left before joining
            // Net sees the index, while `way.link` keeps the number that the way's own transport
            // uses.
            arrival.link = int(i);
            return true;
        }
        return false;
    }
    void send(int link, std::span<const uint8_t> packet, bool reliable) override {
        // `over` also guards against an empty transport, since only a way that is over loses its
        // transport.
        if (Way& way = ways[size_t(link)]; !way.over) way.transport->send(way.link, packet, reliable);
    }
    void flush() override {
        control->flush();
        for (auto& way : ways)
            if (way.transport) way.transport->flush();
    }
    void cut(int link) override { ways[size_t(link)].close(); }
    void close() override {
        for (auto& way : ways) way.close();
        control->close();
    }
    bool isClosed() const override {
        return control->isClosed() && std::ranges::all_of(ways, [](auto& way) {
                   return !way.transport || way.transport->isClosed();
               });
    }

private:
    void hear(const Dict& told) {
        if (told.has("code")) news->code = told.get("code").text(), news->id = told.get("id").text();
        if (told.has("error")) news->lost = true;
        // Ways still waiting for "go" count too. At 200 the guest is ignored, and the server cuts
        // it after its ten seconds.
        if (!told.has("guest") || std::ranges::count(ways, false, &Way::over) >= long(MOST_CLIENTS)) return;
        Way way{door(), {{"take", told.get("guest")}}};
        if (way.transport->open() != NetFault::None) return;
        // Reuses a place instead of erasing it, because erasing would shift the link numbers of
        // later clients. If way 1 of 0, 1 and 2 is free, the new one becomes 1 and 2 stays 2.
        auto freed = std::ranges::find_if(ways, [](auto& each) { return each.over && !each.transport; });
        if (freed == ways.end())
            ways.push_back(std::move(way));
        else
            *freed = std::move(way);
    }

    LobbyDoor door;
    Dict announced;
    std::shared_ptr<LobbyNews> news;
    TransportPtr control;
    // Connections to clients. The index is the link number that Net uses for the client. A closed connection
    // keeps its index until its socket is free.
    std::vector<Way> ways;
};
} // namespace

LobbyQuestion::LobbyQuestion(const LobbyDoor& door, Dict question)
    : way(door()), question(std::move(question)),
      until(Program::current->microseconds() + ANSWER_WITHIN_MICROSECONDS) {
    // With 0, `answer` skips its loop and returns the empty dictionary at once.
    if (way->open() != NetFault::None) until = 0;
}
std::optional<Dict> LobbyQuestion::answer() {
    Arrival arrival;
    while (until > 0 && way->next(arrival)) {
        if (arrival.kind == Arrival::Kind::Opened) say(*way, arrival.link, question);
        if (arrival.kind == Arrival::Kind::Closed) return Dict();
        if (arrival.kind == Arrival::Kind::Packet) return fromBytes(arrival.packet).dict();
    }
    way->flush();
    // A question asked at second 10 gives none until second 15, then an empty dictionary.
    return Program::current->microseconds() < until ? std::nullopt : std::optional(Dict());
}

// Closes on the first call only. Each call then discards what arrives, until the transport reports
// that it is closed.
bool LobbyQuestion::leaves() {
    if (!std::exchange(closes, true)) way->close();
    Arrival ignored;
    while (way->next(ignored)) {
    }
    return !way->isClosed();
}

TransportPtr lobbyHost(LobbyDoor door, Dict announced, std::shared_ptr<LobbyNews> news) {
    return std::make_unique<LobbyHost>(std::move(door), std::move(announced), std::move(news));
}
// Calls `door` once and doesn't keep it, unlike the host, which needs it again for each guest.
TransportPtr lobbyGuest(const LobbyDoor& door, std::string lobby, std::shared_ptr<LobbyNews> news) {
    return std::make_unique<LobbyGuest>(door(), std::move(lobby), std::move(news));
}
