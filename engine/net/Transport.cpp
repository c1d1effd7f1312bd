/*
 * Stands in for a connection where there is none: it accepts each call, sends nothing and reports
 * no arrivals. Offline play and missing services share the same class and differ only in the kind
 * and in what `open` answers. The file also turns faults into text.
 */
#include "engine/net/Transport.h"

namespace {
class Silent : public Transport { // a session without any other peer
public:
    Silent(TransportKind kind, NetFault fault) : ownKind(kind), fault(fault) {}
    TransportKind kind() const override { return ownKind; }
    bool isHost() const override { return true; }
    NetFault open() override { return fault; }
    bool next(Arrival&) override { return false; }
    void send(int, std::span<const uint8_t>, bool) override {}
    void cut(int) override {}
    void close() override {}
    // True from the start, so a loop that calls `next` until the transport is closed ends at once.
    bool isClosed() const override { return true; }

private:
    TransportKind ownKind;
    NetFault fault;
};
} // namespace

TransportPtr offline() { return std::make_unique<Silent>(TransportKind::Offline, NetFault::None); }
TransportPtr notAvailable(TransportKind kind) {
    return std::make_unique<Silent>(kind, NetFault::NotAvailable);
}

const char* toText(NetFault fault) {
    switch (fault) {
    case NetFault::None: return "no fault";
    case NetFault::PortTaken: return "the port is taken";
    case NetFault::BadAddress: return "no such address";
    case NetFault::NotAvailable: return "not available";
    default: return "the network failed";
    }
}
