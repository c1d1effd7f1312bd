// What a full session costs its host, and what joining a running level takes.
#include "benches/Bench.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/PositionBuffer.h"
#include "systems/network/Synchronizer.h"
#include "stages/deviceselection/DeviceSelectionStage.h"
#include "tool/departure/Departure.h"
#include <cstdlib>
#include <map>
#include <new>
#include <thread>

namespace {

// A host's transport that counts what goes to each client.
class Counted : public Transport {
public:
    Counted(TransportPtr inner, std::map<int, size_t>& bytes) : inner(std::move(inner)), bytes(bytes) {}
    TransportKind kind() const override { return inner->kind(); }
    bool isHost() const override { return inner->isHost(); }
    NetFault open() override { return inner->open(); }
    bool next(Arrival& arrival) override { return inner->next(arrival); }
    void send(int link, std::span<const uint8_t> packet, bool reliable) override {
        bytes[link] += packet.size();
        inner->send(link, packet, reliable);
    }
    void cut(int link) override { inner->cut(link); }
    void close() override { inner->close(); }
    bool isClosed() const override { return inner->isClosed(); }

private:
    TransportPtr inner;
    std::map<int, size_t>& bytes;
};

struct Party {
    std::shared_ptr<Road> road = std::make_shared<Road>();
    std::map<int, size_t> sent; // by link
    std::vector<std::unique_ptr<Program>> programs;

    explicit Party(int clients) {
        add();
        Network->host(std::make_unique<Counted>(road->host(), sent), ONLINE_ENET);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        steps(30);
        while (clients-- > 0) join();
        steps(180);
        programs[0]->enter();
    }
    void add() {
        programs.push_back(std::make_unique<Program>(
            Program::Settings{.files = Files::besideProgram("kolv-bench"), .seed = programs.size() + 1}));
        programs.back()->log.listen([](auto, auto) {}, true);
        makeServices(*programs.back());
    }
    void join() {
        add();
        Network->join(road->client(), ONLINE_ENET);
    }
    // Mines are made in real time. Gives the frames that it took.
    int stepsUntil(ConnectionState state, size_t client) {
        int frames = 0;
        for (;; ++frames) {
            programs[client]->enter();
            if (Network->local_connection_state == state) return frames;
            if (frames > 10'000) std::abort();
            steps(1);
            if (frames % 10 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void steps(int count) {
        while (count-- > 0)
            for (auto& program : programs) {
                program->frame(STEP);
                if (auto choosing = as<DeviceSelectionStage>(StageManager->currentStage)) choosing->takeFirstFree();
            }
    }
};

// A tick of the host in which so many properties have changed.
double tickOf(int properties, Party& party) {
    double best = 1e9;
    for (int run = 0; run < 10; ++run) {
        party.steps(10); // what left in slices has arrived
        party.programs[0]->enter();
        for (int i = 0; i < properties; ++i) Data->apply("bench.key" + std::to_string(i), run + i);
        best = std::min(best, milliseconds([] { Network->network_tick(++Network->tick_count); }, 1));
    }
    return best;
}
} // namespace

BENCH(session) {
    {
        Party alone(0);
        net().close();
        auto tick = [] { Network->network_tick(++Network->tick_count); };
        tick();
        atMost("a tick without anybody else", double(allocationsOf(tick)), "allocations", 0);

        std::vector<PositionBuffer> buffers(600);
        auto show = [&] {
            int64_t now = ++Network->tick_count;
            for (auto& buffer : buffers) {
                buffer.push_packet(now, {double(now), 0}, {60, 0});
                buffer.update_correction(STEP);
                buffer.sample({double(now) - 2, 0});
            }
        };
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
        int frames = party.stepsUntil(LEVEL_STAGE_SYNC, 2);
        atMost("into a running level: bytes", double(party.sent.rbegin()->second) / 1000, "KB", 200);
        atMost("the same: frames", frames, "frames", 180);
    }

    Party party(7);
    if (!Network->allClientsIn(LOADOUT_STAGE_SYNC) || Network->clients.size() != 7) std::abort();
    double fifty = tickOf(50, party);
    atMost("50 changed properties for 7 clients", fifty, "ms", 1);
    for (int i = 0; i < 5000; ++i) Data->apply("bench.more" + std::to_string(i), i);
    party.steps(120);
    party.programs[0]->enter();
    atMost("the same in a store with 5000 more", tickOf(50, party) / fifty, "times", 1.3);

    for (int i = 0; i < 500; ++i) {
        auto quiet = make<Synchronizer>();
        quiet->target_connection_states = LOADOUT_STAGE_SYNC;
        tree().root()->add(quiet);
    }
    atMost("500 quiet synchronisers and 7 clients", tickOf(0, party), "ms", 0.3);
}
