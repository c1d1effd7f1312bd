// The speed of the property store, from which the game reads many values in each frame.
#include "systems/data/Data.h"
#include "benches/Bench.h"
#include "game/Services.h"
#include <unordered_map>

namespace {
// Adds up what it hears, so that a write in the bench also pays for ten listeners that do a little
// work.
struct Ear : Node, PropertyListener {
    using Self = Ear;
    double heard = 0;
    void propertyChanged(const std::string&, const Value&, const Value& value) override {
        heard += value.real();
    }
};
} // namespace

BENCH(data) {
    Program program({.files = Files::besideProgram("kolv-bench")});
    makeServices(program);
    std::unordered_map<std::string, double> plain;
    for (int i = 0; i < 500; ++i) {
        std::string key = "team1.rule" + std::to_string(i);
        // The same 500 keys and values go into the store and into a plain map, which serves as the
        // yardstick for the reads.
        Data->apply(key, i);
        plain[key] = i;
    }
    constexpr int READS = 1'000'000;
    double sum = 0;
    std::string team = "team1", whole = "team1.rule250";
    // The store gets owner and key as two strings, while the plain map below gets the whole key
    // ready-made.
    double own = milliseconds([&] {
        for (int i = 0; i < READS; ++i) sum += Data->real(team, ".rule250");
    });
    double bare = milliseconds([&] {
        for (int i = 0; i < READS; ++i) sum += plain.find(whole)->second;
    });
    // Milliseconds times 1e6 are nanoseconds: 50 ms for the million reads make 50 ns a read.
    atMost("a read by owner and key", own * 1e6 / READS, "ns", 50);
    atMost("beside a bare look-up", own / bare, "times", 2);
    volatile double kept = sum; // keeps the compiler from removing the reads
    (void)kept;

    atMost("what it asks of memory", double(allocationsOf([&] { sum += Data->real(team, ".rule250"); })),
           "allocations", 0);
    for (int i = 0; i < 10; ++i) Data->listen(program.root()->add(make<Ear>()), whole);
    auto write = [&] { Data->apply(team, ".rule250", sum); };
    // One write ahead of the measurements, so that they don't include what only a first write
    // costs.
    write();
    atMost("a write that ten hear", milliseconds([&] {
                                        for (int i = 0; i < 1000; ++i) write();
                                    }) * 1000,
           "ns", 1000);
    atMost("what it asks of memory", double(allocationsOf(write)), "allocations", 0);

    // Builds the text outside the measured part. Each record names the one at half its number as
    // predecessor, so up5 follows up2, and up0 follows the laser.
    auto reading = [&](int count) {
        std::string text;
        for (int i = 0; i < count; ++i)
            text += "up" + std::to_string(i) + ":\n  predecessors: [" +
                    (i ? "up" + std::to_string(i / 2) : std::string("laser")) +
                    "]\n  cost: iron=4, water=1\n\n";
        return milliseconds([&] {
            // Both containers are emptied so that each run reads into an empty store.
            Data->upgrades.clear();
            Data->orderedUpgradeKeys.clear();
            Data->readUpgrades("laser:\n  type: weapon\n\n" + text);
        });
    };
    // Twice the records should take about twice as long; work that grows with the square would
    // take four times and break the limit of 3.
    double small = reading(1000);
    atMost("2,000 upgrade records beside 1,000", reading(2000) / small, "times", 3);
}
