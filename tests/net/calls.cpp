// Remote calls: which ones arrive, in which order, and from whom.
#include "engine/core/ByteForm.h"
#include "engine/net/Limits.h"
#include "engine/net/Packet.h"
#include "engine/net/Questions.h"
#include "tests/Heap.h"
#include "tests/net/Desk.h"
#include <chrono>

REGISTER(Desk, c) {
    c.remote("note", &Desk::note, FromMember)
        .remote("hurry", &Desk::hurry, FromMember | Unreliable)
        .remote("store", &Desk::store, FromMember)
        .remote("weigh", &Desk::weigh, FromMember)
        .remote("order", &Desk::order, FromHost)
        .remote("move", &Desk::move, FromOwner)
        .remote("knock", &Desk::knock, FromAnyone)
        .remote("vanish", &Desk::vanish, FromHost)
        .remote("outer", &Desk::outer, FromHost)
        .remote("put", &Desk::put, FromMember)
        .accepts(within(100), between(0, 2))
        .remote("lock", &Desk::lock, FromMember)
        .onlyIf(&Desk::hasKey)
        .operation("secret", &Desk::secret);
}
void Desk::outer(bool waits) {
    write("outer");
    if (!net().isHost()) return;
    auto inner = [this] { remote(this, &Desk::order).hereAndAll(); };
    waits ? later(inner) : inner();
}

namespace {
std::string from(int id, const std::string& what) { return std::to_string(id) + " " + what; }

// A raw connection that may send anything.
struct Stranger {
    explicit Stranger(TransportPtr transport) : line(std::move(transport)) { line->open(); }
    void say(const Bytes& packet, bool reliable = true) {
        while (line->next(arrival)) // every arrival has the connection's number
            link = arrival.link;
        line->send(link, packet, reliable);
    }
    static Bytes call(const char* name, const Bytes& arguments) {
        Bytes packet;
        putNumber(packet, HOST);
        putNumber(packet, 0);
        putText(packet, name);
        packet.insert(packet.end(), arguments.begin(), arguments.end());
        return packet;
    }
    TransportPtr line;
    Arrival arrival;
    int link = 0;
};

// Returns random bytes, or a good packet with a few bits changed.
Bytes garbled(Random& dice, const std::vector<Bytes>& good) {
    Bytes packet = dice.pick(good);
    if (dice.chance(0.5)) {
        packet.resize(size_t(dice.whole(0, 40)));
        for (auto& byte : packet) byte = uint8_t(dice.chance(0.3) ? dice.whole(0, 3) : dice.whole(0, 255));
    } else
        for (int turned = dice.whole(1, 4); turned > 0; --turned)
            packet[size_t(dice.whole(0, int(packet.size()) - 1))] ^= uint8_t(1 << dice.whole(0, 7));
    return packet;
}
} // namespace

TEST_CASE("reliable calls arrive once and in order over all nodes, in any weather") {
    Office office(2, {.delay = 0.05, .jitter = 0.1, .loss = 0.1});
    office.steps(60); // until the clients know of each other
    int id = office.id(1);
    Lines sent;
    for (int i = 0; i < 200; ++i) {
        Desk *first = office.desk(1), *second = office.desk(1, "Desk2");
        remote(first, &Desk::hurry, i).toAll();
        if (i % 10 == 0) {
            remote(first, &Desk::store, Bytes(100'000)).toAll();
            sent.push_back(from(id, "store 100000"));
        }
        remote(i % 2 ? first : second, &Desk::note, i).toAll();
        sent.push_back(from(id, (i % 2 ? "Desk " : "Desk2 ") + std::to_string(i)));
        office.steps(1);
    }
    office.steps(120);
    for (size_t i : {0, 2}) { // the host passes the calls on to the other client
        Lines reliable, hurried;
        for (auto& line : office.take(i))
            (line.find("hurry") == line.npos ? reliable : hurried).push_back(line);
        CHECK(reliable == sent);
        CHECK(hurried.size() > 100); // these calls pass two connections, and may be lost on each
        CHECK(hurried.size() < 200);
        CHECK(net().refused == 0);
    }
}

TEST_CASE("unreliable calls don't wait for a lost reliable one") {
    Office office;
    office.road->weather.loss = 1;
    remote(office.desk(0), &Desk::note, 1).toAll();
    office.road->weather.loss = 0;
    remote(office.desk(0), &Desk::hurry, 2).toAll();
    office.steps(1);
    CHECK(office.take(1) == Lines{"1 hurry 2"});
    office.steps(600);
    CHECK(office.take(1) == Lines{"1 Desk 1"});
}

TEST_CASE("a call that breaks its declaration is dropped, and logged with the reason") {
    Office office;
    Stranger stranger((office[0], office.road->client()));
    office.steps(1);
    auto bytes = [](std::initializer_list<Value> values) {
        Bytes all;
        for (auto& value : values) writeValue(all, value);
        return all;
    };
    struct {
        const char* name;
        Bytes arguments;
        const char* why; // the reason for refusing the call; null if it runs
    } cases[] = {
        {"/Desk:weigh", bytes({5}), nullptr},
        {"/Desk:order", {}, "not its to make"},
        {"/Desk:move", bytes({Vec2(1, 2), 3}), "not its to make"},
        {"/Desk:secret", {}, "no remote call"},
        {"/Desk:nothing", {}, "no remote call"},
        {"/Nowhere:note", bytes({5}), "no such node"},
        {"/Desk:weigh", {}, "wrong arguments"},
        {"/Desk:weigh", bytes({5, 6}), "wrong arguments"},
        {"/Desk:weigh", bytes({"5"}), "wrong arguments"},
        {"/Desk:weigh", bytes({std::nan("")}), "wrong arguments"},
        {"/Desk:store", {13, 200}, "wrong arguments"}, // announces 200 bytes that don't follow
        {"/Desk:put", bytes({Vec2(60, 80), 2, "pen"}), nullptr},
        {"/Desk:put", bytes({Vec2(60, 81), 2, "pen"}), "it wants a place near by"},
        {"/Desk:put", bytes({List{0, 0}, 2, "pen"}), "wrong arguments"}, // only files write places as lists
        {"/Desk:put", bytes({Vec2(), 3, "pen"}), "it wants a number in its range"},
        {"/Desk:put", bytes({Vec2(), 2, std::string(2000, 'x')}), "it wants something of a usual size"},
        {"/Desk:lock", {}, "not its to make"},
    };
    Lines lines;
    office[0].log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    for (auto& test : cases) {
        CAPTURE(test.name);
        stranger.say(Stranger::call(test.name, test.arguments));
        // only a few lines are logged in a second, and a call for a missing node waits for a while
        office.steps(150);
        CHECK(office.take(0).empty() == bool(test.why));
        CHECK(lines.size() == (test.why ? 1 : 0));
        if (test.why) CHECK(lines.at(0).ends_with(test.why));
        lines.clear();
    }
    CHECK(net().refused == 15);
}

TEST_CASE("a call to a missing node is logged only if the node has never existed") {
    Office office;
    Lines lines;
    office[0].log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    auto call = [&](const char* name) {
        if (!office.desk(1, name)) office[1].root()->add(make<Desk>())->setName(name);
        remote(office.desk(1, name), &Desk::note, 5).toHost();
        office.steps(30);
    };
    call("Desk2");
    office.desk(0, "Desk2")->freeNow();
    call("Desk2"); // the host has deleted the desk, so that the call is dropped silently
    call("Late");
    office[0].root()->add(make<Desk>())->setName("Late");
    office.steps(150);
    CHECK(lines.empty());
    call("Never");
    office.steps(150);
    REQUIRE(lines.size() == 1);
    CHECK(lines[0].ends_with("no such node"));
}

TEST_CASE("names of removed nodes make room for others, and each call still reaches its node") {
    Office office;
    for (int round = 0; round < 4; ++round) {
        Lines sent;
        for (int i = 0; i < 1200; ++i) {
            std::string name = "Visitor" + std::to_string(round * 1200 + i);
            for (size_t k : {0, 1}) office[k].root()->add(make<Desk>())->setName(name);
            remote(office.desk(0, name.c_str()), &Desk::note, i).toAll();
            sent.push_back("1 " + name + " " + std::to_string(i));
            office.steps(1);
            for (size_t k : {0, 1}) office.desk(k, name.c_str())->freeNow();
        }
        CHECK(office.take(1) == sent);
        office.steps(360);
    }
    CHECK(net().refused == 0);
}

TEST_CASE("authority is handed to a client and back, with a call under way") {
    Office office(1, {.delay = 0.05});
    int id = office.id(1);
    office[0].log.listen([](Log::Level, std::string_view) {}, true);
    auto give = [&](int peer) {
        for (size_t i : {0, 1}) office.desk(i)->setAuthority(peer);
    };
    auto move = [&](size_t by) { remote(office.desk(by), &Desk::move, Vec2(1, 2), 3).toAll(); };

    give(id);
    move(1);
    office.steps(10);
    CHECK(office.take(0) == Lines{from(id, "move 6")});
    move(1);
    office.steps(1);
    give(HOST); // while the call is on its way
    office.steps(10);
    CHECK(office.take(0).empty());
    move(0);
    office.steps(10);
    CHECK(office.take(1) == Lines{"1 move 6"});
}

TEST_CASE("a call that is made inside another call is sent first, unless it is deferred") {
    Office office;
    remote(office.desk(0), &Desk::outer, false).hereAndAll();
    office.steps(1);
    CHECK(office.take(0) == Lines{"1 outer", "1 order"});
    CHECK(office.take(1) == Lines{"1 order", "1 outer"});
    remote(office.desk(0), &Desk::outer, true).hereAndAll();
    office.steps(1);
    CHECK(office.take(0) == Lines{"1 outer", "1 order"});
    CHECK(office.take(1) == Lines{"1 outer", "1 order"});
    // The call deletes the node here first, but still reaches the same node on the other machine.
    remote(office.desk(0, "Desk2"), &Desk::vanish).hereAndAll();
    office.steps(1);
    CHECK(!office.desk(1, "Desk2"));
}

TEST_CASE("a question ends with its answer, or by itself after its own time") {
    Game game;
    auto asker = game.root()->add(make<Node>());
    Questions<int> asked{1};
    int missed = 0;
    auto ask = [&](int what) { return asked.ask(*asker, what, [&] { ++missed; }); };
    CHECK(ask(7));
    CHECK(!ask(7));
    CHECK(ask(8));
    game.steps(30);
    CHECK(asked.end(7));
    CHECK(ask(7));
    game.steps(45); // the time of the first question is over, but not that of its repetition
    CHECK(missed == 1);
    CHECK(asked.isOpen(7));
    game.steps(30);
    CHECK(missed == 2);
    CHECK(!asked.end(7));
}

TEST_CASE("remote calls run at once when offline, with the host as sender") {
    Office office(0);
    net().close();
    Desk* desk = office.desk(0);
    remote(desk, &Desk::note, 1).hereAndAll();
    remote(desk, &Desk::order).toHost();
    remote(desk, &Desk::move, Vec2(1, 2), 3).to(net().ownId());
    remote(desk, &Desk::note, 2).toAll();
    Call call = remote(desk, &Desk::note, 3);
    CHECK(call.name() == "note");
    CHECK(call.arguments() == std::vector<Value>{3});
    call.here();
    CHECK(office.take(0) == Lines{"1 Desk 1", "1 order", "1 move 6", "1 Desk 3"});
    remote(desk, &Desk::write, "x").here();
    CHECK(office[0].takeErrors() == Lines{"Desk declares no such call: ?"});
}

TEST_CASE("a peer that isn't a member yet can only make calls that are open to anyone") {
    Office office(2);
    int a = office.id(1), b = office.id(2);
    office[0].log.listen([](Log::Level, std::string_view) {}, true);
    bool accepted = false;
    net().isMember = [&](int id) { return id == b || accepted; };
    auto speak = [&] {
        remote(office.desk(1), &Desk::note, 1).toAll();
        remote(office.desk(1), &Desk::knock).toAll();
        office.steps(2);
    };
    speak();
    CHECK(office.take(0) == Lines{from(a, "knock")});
    CHECK(office.take(2).empty());
    accepted = true;
    speak();
    CHECK(office.take(0) == Lines{from(a, "Desk 1"), from(a, "knock")});
    CHECK(office.take(2) == Lines{from(a, "Desk 1"), from(a, "knock")});
}

TEST_CASE("random packets from a client do no harm, and only few are logged") {
    Office office;
    size_t lines = 0;
    office[0].log.listen([&](Log::Level, std::string_view) { ++lines; }, true);
    Stranger stranger(office.road->client());
    office.steps(1);
    Random dice(7);
    for (int step = 0; step < 600; ++step) {
        for (int i = 0; i < 20; ++i)
            stranger.say(garbled(dice, {Stranger::call("/Desk:store", toBytes(Bytes(20)))}),
                         dice.chance(0.5));
        office.steps(1);
    }
    office[0];
    CHECK(net().refused > 1000);
    CHECK(lines <= 33);
    remote(office.desk(1), &Desk::note, 1).toHost(); // the other machines can still make calls
    office.steps(1);
    CHECK(office.take(0).back() == from(office.id(1), "Desk 1"));
}

TEST_CASE("random packets from a host do no harm") {
    Game game;
    game.log.listen([](Log::Level, std::string_view) {}, true);
    game.root()->add(make<Desk>());
    auto road = std::make_shared<Road>();
    Random dice(8);
    const std::vector<Bytes> good{{0, 1, 5, 6, 7}, {0, 2, 9}, {0, 3, 6}, Stranger::call("/Desk:knock", {})};
    for (int session = 0; session < 50; ++session) {
        Stranger host(road->host());
        net().open(road->client());
        game.steps(1);
        for (int i = 0; i < 100; ++i) {
            host.say(garbled(dice, good));
            if (i % 10 == 0) game.steps(1);
        }
        for (int id : net().peers()) CHECK(id != net().ownId());
        net().close();
        game.steps(1);
    }
    CHECK(net().refused > 1000);
}

// The number with this hash: undoes `mixed` in engine/core/Value.cpp, but for its secret.
static uint64_t numberWithHash(uint64_t h) {
    h = (h ^ h >> 31 ^ h >> 62) * 0x319642b2d24d8ec3;
    h = (h ^ h >> 27 ^ h >> 54) * 0x96de1b173f119089;
    return h ^ h >> 30 ^ h >> 60;
}

TEST_CASE("a dictionary whose keys were chosen to have equal hashes doesn't halt its receiver") {
    constexpr int WHOLE_64_BITS = 6, DICT = 14, KEYS = 20'000;
    Bytes keys{DICT};
    putNumber(keys, KEYS);
    int count = 0;
    for (uint64_t high = 1; count < KEYS; ++high) {
        auto key = int64_t(numberWithHash(high << 32));
        if (std::abs(double(key)) >= 9e18 || int64_t(double(key)) != key) continue;
        keys.push_back(WHOLE_64_BITS);
        for (int i = 0; i < 8; ++i) keys.push_back(uint8_t(uint64_t(key) >> 8 * i));
        keys.push_back(0); // the value: nothing
        ++count;
    }
    Office office;
    office[0];
    Stranger guest(office.road->client());
    office[0].steps(3);
    guest.say(Stranger::call("/Desk:note", keys));
    auto start = std::chrono::steady_clock::now();
    office[0].steps(2);
    CHECK(std::chrono::steady_clock::now() - start < std::chrono::seconds(1)); // it took up to eight
}

TEST_CASE("a call with a roundabout way to its node takes little memory of its receiver") {
    std::string way = "/Desk";
    while (way.size() < 10'000) way += "/.";
    Heap heap;
    Office office;
    office[0].userData = &heap;
    Stranger guest(office.road->client());
    office[0].steps(3);
    int64_t before = heap.bytes;
    guest.say(Stranger::call((way + ":note").c_str(), {}));
    office[0].steps(2);
    CHECK(heap.bytes - before < 1'000'000); // it took 25 million
}
