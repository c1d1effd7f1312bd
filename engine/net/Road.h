// Joins programs of one process without a socket, with the weather of a real network if wanted:
//   auto road = std::make_shared<Road>(Weather{.delay = 0.1, .jitter = 0.1, .loss = 0.1});
//   net().open(road->host());      // in one program
//   net().open(road->client());    // in each of the others
// Time is that of the receiving program's clock, chance comes from the seed: every run is the same. A
// program that nobody steps any more counts as dead: five seconds later the others hear that it has gone.
#pragma once
#include "engine/math/Random.h"
#include "engine/net/Transport.h"

struct Weather {
    double delay = 0, jitter = 0; // seconds; each packet takes delay to delay + jitter
    double loss = 0;              // share of packets; a lost reliable one is sent again
    uint64_t seed = 1;
};

class Road : public std::enable_shared_from_this<Road> {
public:
    explicit Road(Weather weather = {}) : weather(weather), dice(weather.seed) {}
    TransportPtr host();
    TransportPtr client();
    Weather weather;                 // may change on the way
    void fallSilent(double seconds); // nothing gets through; reliable packets go out again until one does

private:
    class End;
    int64_t silentUntil = 0; // microseconds
    End* hosting = nullptr;
    Random dice;
    int links = 0;
};
