// Peers that make calls which they may not make, or which make no sense.
#include "tests/session/Nonsense.h"
#include "engine/core/ByteForm.h"
#include "engine/io/Packing.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/data/DataSynchronizer.h"
#include "systems/network/Chunker.h"
#include "systems/network/Lobby.h"
#include "tests/Session.h"

namespace {
// All remote calls of the current program's services for the session and for the run's rules.
std::vector<Speaker> allCalls() {
    std::vector<Speaker> all;
    for (Node* node :
         std::initializer_list<Node*>{Network, Lobby, Network->chunker, Data, Data->synchronizer, GameWorld})
        for (auto& each : remoteCallsBelow(*node, false)) all.push_back(each);
    return all;
}
std::vector<Bytes> soundBytes() {
    return {pack(toBytes(Data->serialize())), toBytes(Data->serialize()), Level->loadout->toBytes(),
            GameWorld->runStatsToBytes(), Bytes{1, 0, 0, 0, 2, 1, 255, 0, 0, 1}};
}
} // namespace

TEST_CASE("a session survives a minute of nonsense in all remote calls") {
    Session session(2);
    session[0];
    Nonsense nonsense;
    nonsense.sound = soundBytes();
    for (size_t i = 0; i < 3; ++i) session[i].log.listen([](auto, auto) {}, true);
    for (size_t step = 0; step < 3600; ++step) {
        size_t from = step % 3;
        session[from];
        auto calls = allCalls();
        auto [node, called] = calls[step / 3 % calls.size()];
        auto& operation = *called;
        // Calls with which a host may end a session or lead others elsewhere are left out.
        bool ends = operation.name.find("reject") != operation.name.npos ||
                    operation.name == "team_empty_close" || operation.name == "remote_mods_mismatch";
        if (!ends && (from != 0 || operation.rule & FromHost))
            Call(node, called, nonsense.argumentsFor(operation, *node)).toAll();
        session.steps(1);
    }
    for (size_t i : {1, 2}) { // calls may have set a wrong stage for these machines
        session[i];
        Network->updateLocalConnectionState(LOADOUT_STAGE_SYNC);
    }
    session[0];
    CHECK(Network->clients.size() == 2);
    CHECK(Lobby->members.size() <= 8);
    Data->apply("test.after", 5);
    Lobby->sendLobbyUpdate();
    session.seconds(1);
    for (size_t i : {1, 2}) {
        session[i];
        CHECK(Network->clients.size() == 2);
        CHECK(Data->whole("test.after") == 5);
    }
}

TEST_CASE("a host can send its clients only to stages that are made for clients") {
    Session session(1);
    auto goesTo = [&](const char* stage) {
        session[0];
        Network->clients[0]->startStage(stage);
        session.seconds(1);
        session[1];
        return StageManager->currentStage->name();
    };
    for (auto stage :
         {"stages/title/title", "stages/landing/landing", "stages/level/level", "../stages/secret"})
        CHECK(goesTo(stage) == "MultiplayerloadoutStage");
    CHECK(goesTo("stages/client/loading") == "LoadingStage");
}
