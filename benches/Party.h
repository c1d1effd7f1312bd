// Whole games in one process: a host and its clients, stepped in turn.
#pragma once
#include "benches/Newcomer.h"
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "stages/deviceselection/DeviceSelectionStage.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include <cstdlib>
#include <deque>
#include <map>
#include <thread>

// A host's transport that counts the bytes sent to each client.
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
    std::map<int, size_t> sent;   // bytes sent to each client, by the number of its connection
    std::deque<Newcomer> players; // their folders, so that no program finds what an earlier bench has left
    std::vector<std::unique_ptr<Program>> programs;

    explicit Party(int clients, bool hostHasWindow = false) {
        add(hostHasWindow);
        Network->host(std::make_unique<Counted>(road->host(), sent), ONLINE_ENET);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        steps(30);
        while (clients-- > 0) join();
        steps(180);
        programs[0]->enter();
    }
    void add(bool window = false) {
        programs.push_back(std::make_unique<Program>(Program::Settings{
            .files = players.emplace_back().files(), .window = window, .seed = programs.size() + 1}));
        programs.back()->log.listen([](auto, auto) {}, true);
        makeServices(*programs.back());
        GameWorld->init();
        Options->enableSplitScreen = true; // lets each machine have several players
    }
    void join() {
        add();
        Network->join(road->client(), ONLINE_ENET);
    }
    // Steps until the client is in the given state, and returns the number of frames. Sleeps now and then, to
    // give time to the threads that make the mine.
    int stepsUntil(ConnectionState state, size_t client) {
        int frames = 0;
        for (;; ++frames) {
            programs[client]->enter();
            if (Network->localConnectionState == state) return frames;
            if (frames > 10'000) std::abort();
            steps(1);
            if (frames % 10 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void steps(int count) {
        while (count-- > 0)
            for (auto& program : programs) {
                program->frame(STEP);
                if (auto choosing = as<DeviceSelectionStage>(StageManager->currentStage))
                    choosing->takeFirstFree();
            }
    }
};
