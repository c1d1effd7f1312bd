// Another transport, which counts the bytes that it sends and lets a test send packets of its own:
//   auto line = std::make_unique<Tapped>(road->client());
//   Tapped& tap = *line;
//   Network->join(std::move(line), ONLINE_ENET);
//   tap.say(packet);
#pragma once
#include "engine/net/Packet.h"
#include "engine/net/Transport.h"

class Tapped : public Transport {
public:
    explicit Tapped(TransportPtr inner) : inner(std::move(inner)) {}
    TransportKind kind() const override { return inner->kind(); }
    bool isHost() const override { return inner->isHost(); }
    NetFault open() override { return inner->open(); }
    bool next(Arrival& arrival) override {
        if (!inner->next(arrival)) return false;
        link = arrival.link, isOpen = arrival.kind != Arrival::Kind::Closed;
        return true;
    }
    void send(int to, std::span<const uint8_t> packet, bool reliable) override {
        bytes += packet.size();
        inner->send(to, packet, reliable);
    }
    void flush() override { inner->flush(); }
    void cut(int to) override { inner->cut(to); }
    void close() override { isOpen = false, inner->close(); }
    bool isClosed() const override { return inner->isClosed(); }

    void say(const Bytes& packet) { // on a client, once it is connected
        if (isOpen) send(link, packet, true);
    }
    // A call as Net writes it, with the name in full.
    static Bytes call(int peer, std::string_view name, const Bytes& arguments = {}) {
        Bytes packet;
        putNumber(packet, uint32_t(peer)), putNumber(packet, 0), putText(packet, name);
        packet.insert(packet.end(), arguments.begin(), arguments.end());
        return packet;
    }
    size_t bytes = 0;
    bool isOpen = false;

private:
    TransportPtr inner;
    int link = 0;
};
