// A host in a run and its honest guest play on while another guest and strangers attack with whatever packets
// they can make up. For longer: RAID=600 ./check session lasts ten minutes of the game's time.
#include "engine/core/ByteForm.h"
#include "engine/net/Datagrams.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/network/Lobby.h"
#include "tests/hunt/Hunt.h"
#include "tests/session/Load.h"
#include "tests/session/Nonsense.h"
#include "tests/session/Tapped.h"

namespace {
using Door = std::function<TransportPtr()>;

// A dictionary with so many keys.
Bytes dictionaryOf(int keys) {
    Dict all;
    for (int i = 0; i < keys; ++i) all.set(int64_t(i) << 32, {});
    return toBytes(all);
}

// Connects, sends what only members may send, is cut off, and comes again.
class Stranger {
public:
    explicit Stranger(Door door) : door(std::move(door)) {}
    void step() {
        Arrival ignored;
        if (!line) line = std::make_unique<Tapped>(door()), line->open();
        bool isOver = false;
        while (line->next(ignored)) isOver |= ignored.kind == Arrival::Kind::Closed;
        static const std::string ROUNDABOUT = [] {
            std::string path = "/Network";
            while (path.size() < 4000) path += "/.";
            return path + ":add";
        }();
        for (int i = 0; i < 5; ++i) {
            line->say(Tapped::call(HOST, ROUNDABOUT));
            Bytes name{0, 0}; // tells the name of a number
            putNumber(name, uint32_t(++told % 30'000)), putText(name, "/Network:" + std::string(380, 'x'));
            line->say(name);
        }
        line->flush();
        if (isOver) line.reset();
    }

private:
    Door door;
    std::unique_ptr<Tapped> line;
    int told = 0;
};

// A guest whose program does what it likes.
struct Liar {
    explicit Liar(Tapped& line) : line(line) {}
    void step() {
        ++frames;
        auto peers = net().peers();
        Tarrow* tarrow = Tarrows->local.first();
        if (!line.isOpen || peers.empty() || !tarrow) return;
        auto toHost = [](Node* node, const char* operation, std::vector<Value> arguments) {
            if (node->classInfo().operation(operation)) Call(node, operation, std::move(arguments)).toHost();
        };
        Vec2 place = tarrow->globalPosition();
        for (int i = 0; i < 30; ++i) {
            toHost(tarrow, "networkThrowKunai", {i % 2 == 0, Vec2(1, 0), place});
            toHost(tarrow, "networkShootPinball", {place, 1.0, 0.0, Vec2(100, 40), 1, ++number});
            toHost(tarrow, "putImplosion", {++number, place, 0.0});
            line.say(Tapped::call(peers[size_t(i) % peers.size()], "/Network:a" + std::to_string(++number)));
        }
        auto all = remoteCallsBelow(*tree().root());
        for (int i = 0; i < 100; ++i) { // all names that there are, without arguments
            auto& [node, operation] = all[size_t(++number) % all.size()];
            line.say(Tapped::call(peers.back(), node->treePath() + ":" + std::string(operation->name)));
        }
        if (frames % 60 != 1) return;
        line.say(Tapped::call(HOST, "/Network:set_viewport_sizes", LARGE));
        line.say(Tapped::call(HOST, "/Network" + std::string(1'000'000, '/') + ":set_viewport_sizes"));
        for (int device = 1; device <= 7; ++device)
            toHost(Lobby.get(), "add", {net().ownId(), device, "", "dummy", "x", "\n\n\n", -1, true});
        toHost(Lobby.get(), "update_team_id", {Utils::encodePlayerId(tarrow->playerId), 2});
    }

private:
    Tapped& line;
    int frames = 0;
    int64_t number = 0;
    const Bytes LARGE = dictionaryOf(100'000);
};

// Asks the host for something small, again and again, and notes how long the answer takes.
struct Honest {
    double longest = 0, waited = 0;
    int answers = 0;
    void step(double dt) {
        auto own =
            std::ranges::find(Lobby->members, net().ownId(), [](auto& member) { return member->peerId; });
        if (own == Lobby->members.end()) return;
        if (asked && own->get() != asked.get()) ++answers, asked = {}; // the host has sent the list again
        if (asked) {
            longest = std::max(longest, waited += dt);
            return;
        }
        asked = *own, waited = 0;
        remote(Lobby.get(), &LobbyService::remove, asked->deviceId, 1).toHost();
    }

private:
    MemberPtr asked;
};
} // namespace

TEST_CASE("a host and an honest guest play on while a hostile guest and strangers attack") {
    const char* wanted = getenv("RAID");
    const double length = wanted ? std::stod(wanted) : 6;
    const int port = Datagrams().port();
    Door door = [port] { return enetClient("127.0.0.1", port); };
    Load load; // of the host
    std::vector<std::unique_ptr<Game>> games;
    auto add = [&](Load* load = nullptr) {
        games.push_back(std::make_unique<Game>(games.size() + 1, withMeeting()));
        games.back()->userData = load;
        games.back()->enter();
        makeServices(*games.back());
        games.back()->log.listen([](auto, auto) {}, true);
        return games.back().get();
    };
    double now = 0;
    auto step = [&] {
        now += STEP;
        for (auto& game : games) {
            auto frame = [&] { game->frame(STEP); };
            game->userData ? load.measure(frame) : frame();
            game->takeErrors();
            if (auto choosing = as<DeviceSelectionStage>(StageManager->currentStage.get()))
                choosing->takeFirstFree();
        }
    };
    auto rest = [&](int seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) step();
    };
    auto isIn = [](Game* game) {
        game->enter();
        return Network->localConnectionState == LEVEL_STAGE_SYNC;
    };

    add(&load);
    Network->host(enetHost(port), ONLINE_ENET);
    StageManager->startStage("stages/loadout/multiplayerloadout");
    rest(1);
    auto run = runInSmallMine(1, 3);
    playAs(*run, "tarrow3", 8);
    run->loadout->tarrows[1]->tarrowId = "tarrow2";
    StageManager->startStage("stages/level/level", run);
    rest(5);
    Game* guest = add();
    Network->join(door(), ONLINE_ENET);
    rest(5);
    Game* liar = add();
    auto line = std::make_unique<Tapped>(door());
    Liar lies(*line);
    Network->join(std::move(line), ONLINE_ENET);
    rest(5);
    REQUIRE(isIn(guest));
    REQUIRE(isIn(liar));

    std::vector<Stranger> strangers;
    for (int i = 0; i < 10; ++i) strangers.emplace_back(door);
    Honest honest;
    load.slowestStep = 0;
    int64_t bytes = 0;
    double start = now;
    while (now < start + length) {
        step();
        guest->enter(), honest.step(STEP);
        liar->enter(), lies.step();
        for (auto& stranger : strangers) stranger.step();
        if (!bytes && now > start + length / 3) bytes = load.bytes;
    }
    MESSAGE(honest.answers << " answers, the longest took " << honest.longest
                           << " s; the host's slowest step " << load.slowestStep << " s, memory "
                           << double(bytes) / 1e6 << " -> " << double(load.bytes) / 1e6 << " MB");
    CHECK(isIn(guest));
    CHECK(honest.answers > 5 * length);
    CHECK(honest.longest < 0.5);
    CHECK(double(load.bytes - bytes) < 2e6);
    CHECK(load.slowestStep < 0.25);
}
