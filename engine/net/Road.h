// Connects programs within one process, for tests. Weather adds the delays and losses of a real network:
//   auto road = std::make_shared<Road>(Weather{.delay = 0.1, .jitter = 0.1, .loss = 0.1});
//   net().open(road->host());      // in one program
//   net().open(road->client());    // in each of the others
// It uses the receiving program's clock and a fixed seed, so every run is the same. A program that gets no
// frames any more counts as dead: after five seconds the others are told that it has left.
#pragma once
#include "engine/math/Random.h"
#include "engine/net/Transport.h"

struct Weather {
    double delay = 0, jitter = 0; // seconds; each packet takes delay to delay + jitter
    double loss = 0;              // share of packets; a lost reliable one is sent again
    int mostLosses = 20;          // of the same packet
    uint64_t seed = 1;
};

class Road : public std::enable_shared_from_this<Road> {
public:
    explicit Road(Weather weather = {}) : weather(weather), dice(weather.seed) {}
    TransportPtr host();
    TransportPtr client();
    Weather weather;                 // may be changed while programs are connected
    void fallSilent(double seconds); // no packet arrives for this time; reliable ones are repeated

private:
    class End;
    End* hosting = nullptr;
    Random dice;
    int links = 0;
};
