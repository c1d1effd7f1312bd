// The first datagram of a connection that is never continued. An attacker might send many of them to take all
// places.
#pragma once
#include "engine/math/Random.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Transport.h"

class Knock {
public:
    Knock() { // records the first datagram of a real player
        Datagrams listener;
        auto player = enetClient("127.0.0.1", listener.port());
        player->open();
        Arrival ignored;
        for (std::optional<Datagram> first; bytes.empty(); player->next(ignored), player->flush())
            if ((first = listener.next())) bytes = first->bytes;
        player->close();
    }
    const Bytes& next() {            // the datagram with another number, as if another player had sent it
        constexpr size_t NUMBER = 8; // the datagram's last 8 bytes begin with the connection's number
        for (size_t i = 0; i < 4; ++i) bytes[bytes.size() - NUMBER + i] = uint8_t(dice.whole(0, 255));
        return bytes;
    }
    void at(int port) { Datagrams().send("127.0.0.1", port, next()); }

private:
    Bytes bytes;
    Random dice{1};
};
