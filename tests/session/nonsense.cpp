// Peers that send what they may not, or what makes no sense.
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
// Of every kind, from harmless to mean.
class Nonsense {
public:
    std::vector<Bytes> sound; // of real calls: they are cut and altered
    std::vector<Value> argumentsFor(const ClassInfo::Operation& operation) {
        std::vector<Value> arguments;
        while (arguments.size() < operation.arguments) {
            Value value = any();
            if (operation.accepts(value, arguments.size())) arguments.push_back(value);
        }
        return arguments;
    }
    template <class List> auto& oneOf(const List& list) {
        return list[size_t(dice.whole(0, int(std::size(list)) - 1))];
    }
    Random dice{7};

private:
    Value any(int depth = 0) {
        static const int64_t wholes[] = {-2, -1, 0, 1, 2, 3, 7, 255, 900, 1 << 20, INT64_MAX, INT64_MIN};
        static const char* texts[] = {"",     "player1", "player2", "team1", "../../x", "stages/title/title",
                                      "dummy"};
        switch (dice.whole(0, depth < 2 ? 8 : 5)) {
        case 0: return dice.chance(0.5);
        case 1: return dice.real() * 1e9;
        case 2: return Value(std::string_view(oneOf(texts)));
        case 3: return Vec2(dice.real(-1e9, 1e9), 5);
        case 4: {
            Bytes bytes(size_t(dice.whole(0, 60)));
            for (auto& byte : bytes) byte = uint8_t(dice.whole());
            if (sound.empty() || dice.chance(0.3)) return bytes;
            bytes = oneOf(sound);
            if (dice.chance(0.5)) bytes.resize(size_t(dice.whole(0, int(bytes.size()))));
            for (int changes = dice.whole(0, 3); changes > 0 && !bytes.empty(); --changes)
                bytes[size_t(dice.whole(0, int(bytes.size()) - 1))] = uint8_t(dice.whole());
            return bytes;
        }
        case 6: {
            List list;
            Value first = any(2);
            for (int count = dice.whole(0, 4); count-- > 0;) list.push(first);
            return list;
        }
        case 7: {
            Dict dict;
            for (int count = dice.whole(0, 4); count-- > 0;) dict.set(any(2), any(depth + 1));
            return dict;
        }
        default: return oneOf(wholes);
        }
    }
};

struct Speaker {
    Node* node;
    const ClassInfo::Operation* operation;
};
// Every remote call of the session and the run's rules, as the current program has them.
std::vector<Speaker> allCalls() {
    std::vector<Speaker> all;
    for (Node* node :
         std::initializer_list<Node*>{Network, Lobby, Network->chunker, Data, Data->synchronizer, GameWorld})
        for (auto info = &node->classInfo(); info; info = info->base)
            for (auto& operation : info->operations)
                if (operation.rule) all.push_back({node, &operation});
    return all;
}
std::vector<Bytes> soundBytes() {
    return {pack(toBytes(Data->serialize())), toBytes(Data->serialize()), Level->loadout->to_bytes(),
            GameWorld->run_stats_to_bytes(), Bytes{1, 0, 0, 0, 2, 1, 255, 0, 0, 1}};
}
} // namespace

TEST_CASE("a minute of nonsense, and the session runs on") {
    Session session(2);
    session[0];
    Nonsense nonsense{soundBytes()};
    for (size_t i = 0; i < 3; ++i) session[i].log.listen([](auto, auto) {}, true);
    for (size_t step = 0; step < 3600; ++step) {
        size_t from = step % 3;
        session[from];
        auto calls = allCalls();
        auto [node, called] = calls[step / 3 % calls.size()];
        auto& operation = *called;
        // The host may end sessions and lead everybody elsewhere: that is no nonsense.
        bool ends = operation.name.find("reject") != operation.name.npos ||
                    operation.name == "team_empty_close" || operation.name == "remote_mods_mismatch";
        if (!ends && (from != 0 || operation.rule & FromHost))
            Call(node, called, nonsense.argumentsFor(operation)).toAll();
        session.steps(1);
    }
    for (size_t i : {1, 2}) { // they may have lied about where they are
        session[i];
        Network->update_local_connection_state(LOADOUT_STAGE_SYNC);
    }
    session[0];
    CHECK(Network->clients.size() == 2);
    CHECK(Lobby->members.size() <= 8);
    Data->apply("test.after", 5);
    Lobby->send_lobby_update();
    session.seconds(1);
    for (size_t i : {1, 2}) {
        session[i];
        CHECK(Network->clients.size() == 2);
        CHECK(Data->whole("test.after") == 5);
    }
}

TEST_CASE("a host leads its clients only where clients go") {
    Session session(1);
    auto goesTo = [&](const char* stage) {
        session[0];
        Network->clients[0]->start_stage(stage);
        session.seconds(1);
        session[1];
        return StageManager->currentStage->name();
    };
    for (auto stage :
         {"stages/title/title", "stages/landing/landing", "stages/level/level", "../stages/secret"})
        CHECK(goesTo(stage) == "MultiplayerloadoutStage");
    CHECK(goesTo("stages/client/loading") == "LoadingStage");
}
