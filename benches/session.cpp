// The cost of a full session for its host, and of joining a running level.
#include "benches/Bench.h"
#include "benches/Party.h"
#include "systems/data/Data.h"
#include "systems/network/PositionBuffer.h"
#include "systems/network/Synchronizer.h"
#include "systems/options/Options.h"
#include "tool/departure/Departure.h"

namespace {

// Milliseconds of a tick in which the host sends changed properties.
double tickOf(int properties, Party& party) {
    double best = 1e9;
    for (int run = 0; run < 10; ++run) {
        party.steps(10); // until earlier changes, which are sent in slices, have arrived
        // The steps above run the clients as well, so the host is entered again before the global
        // Data and Network are used.
        party.programs[0]->enter();
        // `run + i` gives each key a new value in each run: key3 gets 3, then 4. An equal value
        // would be no change to send.
        for (int i = 0; i < properties; ++i) Data->apply("bench.key" + std::to_string(i), run + i);
        // Timed once, because a second tick would no longer start with all the changes unsent.
        best = std::min(best, milliseconds([] { Network->networkTick(++Network->tickCount); }, 1));
    }
    return best;
}
} // namespace

BENCH(session) {
    {
        Party alone(0);
        net().close();
        auto tick = [] { Network->networkTick(++Network->tickCount); };
        // One tick goes ahead, so that memory taken only the first time is not counted.
        tick();
        atMost("a tick without anybody else", double(allocationsOf(tick)), "allocations", 0);

        std::vector<PositionBuffer> buffers(600);
        auto show = [&] {
            int64_t now = ++Network->tickCount;
            for (auto& buffer : buffers) {
                buffer.pushPacket(now, {double(now), 0}, {60, 0});
                buffer.updateCorrection(STEP);
                buffer.sample({double(now) - 2, 0});
            }
        };
        // Fills the buffers first, so that their growth counts neither as time nor as allocations.
        for (int i = 0; i < 60; ++i) show();
        atMost("600 places fed and sampled", milliseconds(show, 50), "ms", 0.1);
        atMost("the same", double(allocationsOf(show)), "allocations", 0);
    }

    {
        Party party(1);
        party.programs[0]->enter();
        setOff(true);
        party.stepsUntil(LEVEL_STAGE_SYNC, 1);
        party.steps(300);
        party.join();
        Options->enableSplitScreen = false; // so that the client joins without choosing a device
        int frames = party.stepsUntil(LEVEL_STAGE_SYNC, 2);
        atMost("into a running level: bytes", double(party.sent.rbegin()->second) / 1000, "KB", 200);
        atMost("the same: frames", frames, "frames", 180);
    }

    Party party(7);
    // With a client missing or in another stage, the ticks would send less and the figures would
    // look too good.
    if (!Network->allClientsIn(LOADOUT_STAGE_SYNC) || Network->clients.size() != 7) std::abort();
    double fifty = tickOf(50, party);
    atMost("50 changed properties for 7 clients", fifty, "ms", 1);
    for (int i = 0; i < 5000; ++i) Data->apply("bench.more" + std::to_string(i), i);
    // Lets the 5,000 new values go out first, so that only the size of the store differs from the
    // first measurement.
    party.steps(120);
    party.programs[0]->enter();
    atMost("the same in a store with 5000 more", tickOf(50, party) / fifty, "times", 1.3);

    for (int i = 0; i < 500; ++i) {
        auto quiet = make<Synchronizer>();
        // The state that all seven clients were found in above, so each synchroniser has clients
        // to consider.
        quiet->targetConnectionStates = LOADOUT_STAGE_SYNC;
        tree().root()->add(quiet);
    }
    atMost("500 quiet synchronisers and 7 clients", tickOf(0, party), "ms", 0.3);
}
