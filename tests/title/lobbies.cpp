// Games that are found in the local network, and the panel that lists them.
#include "engine/ui/Label.h"
#include "stages/title/LobbyEntry.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"
#include "tests/title/Player.h"

namespace {
// Tests the search for games in the local network from both ends, with real datagrams. Two
// programs find each other and join, then a bare socket plays a false host, and at last it plays a
// searcher. answer() builds the datagram that a host is expected to send, and names() reads what
// the join panel shows. Discovery belongs to the current program, so enter() must come before its
// port is set or its server is started.
Bytes answer(const std::string& name, const std::string& version = "v1", int port = 8742) {
    PackedByteStream out;
    // A request is {0, 0} and an answer starts with {0, 1}. The order of the fields matters, as
    // the last test compares a host's whole answer with this one.
    for (int byte : {0, 1}) out.encodeU8(byte);
    out.encodeU16(port);
    out.encodeVar(version);
    out.encodeVar(name);
    return out.data;
}
// Reads the entries of the current stage, so the join panel must be open.
std::vector<std::string> names() {
    std::vector<std::string> all;
    for (auto& entry : StageManager->currentStage->descendant("Lobbies")->children())
        all.push_back(entry->descendant<Label>("NameLabel")->text());
    return all;
}
void openJoinPanel(Player& player) {
    player.toTitle();
    player.tapAll({"ui_accept", "ui_down", "ui_down", "ui_down", "ui_accept"});
    REQUIRE(player.find<Node>("Lobbies"));
}
} // namespace

TEST_CASE("a host is listed at once, joined by one press, and off the list soon after it has gone") {
    // The temporary socket closes at the end of this line, which frees the port for the host.
    int port = Datagrams().port(); // a free port, as other tests may run at the same time
    TemporaryFolder folders[2];
    Player host(folders[0]), guest(folders[1]);
    host.enter();
    Discovery->discoveryPort = port;
    Discovery->startDiscoveryServer();
    // Steps the two programs in turn, so 1.5 seconds are 90 steps for each, and ends with the
    // guest's globals in use.
    auto both = [&](double seconds) {
        for (int step = 0; step < seconds * 60; ++step) host.steps(1), guest.steps(1);
        guest.enter();
    };
    guest.enter();
    Discovery->discoveryPort = port;
    openJoinPanel(guest);
    both(1.5);
    REQUIRE(names().size() >= 1); // one entry for each network of this machine
    CHECK(guest.focus() == "lobby_entry");

    host.enter();
    Discovery->stopDiscoveryServer();
    // Long enough for the silent host to drop off the list. The focus was on its entry and must
    // move to a button that still exists.
    both(4);
    CHECK(names().empty());
    CHECK(guest.focus() == "CancelButton");

    host.enter();
    Discovery->startDiscoveryServer();
    both(1.5);
    REQUIRE(names().size() >= 1);
    // Closes the panel and opens it again, so the list and the focus are built anew before the
    // entry is pressed.
    guest.tapAll({"ui_cancel", "ui_accept"});
    both(1.5);
    guest.tapAll({"ui_accept"});
    CHECK(Network->multiplayerMode == ONLINE_ENET);
    CHECK(Discovery->discoveryState == DiscoveryService::NONE);
    guest.tapAll({"ui_cancel"});
}

TEST_CASE("false answers from the network can't flood the list of games, and long names are cut") {
    TemporaryFolder folder;
    Player player(folder);
    Datagrams stranger;
    // The player's search now goes to the stranger's socket, which shows the port that it listens
    // on for answers.
    Discovery->discoveryPort = stranger.port();
    openJoinPanel(player);
    int port = 0;
    for (int frame = 0; frame < 90 && port == 0; ++frame) {
        player.steps(1);
        if (auto request = stranger.next()) {
            CHECK(request->bytes == Bytes{0, 0});
            port = request->port;
        }
    }
    REQUIRE(port);
    auto send = [&](const Bytes& bytes) {
        stranger.send("127.0.0.1", port, bytes);
        player.steps(2);
    };
    int warnings = 0;
    player.log.listen([&](Log::Level level, auto) { warnings += level == Log::Level::Warning; }, true);
    Random dice(5);
    for (int i = 0; i < 60; ++i) { // for two seconds
        Bytes noise(size_t(dice.whole(0, 1500)));
        // No byte is 0 or 1, so noise can't start like an answer by chance. The fixed seed makes
        // each run the same.
        for (auto& byte : noise) byte = uint8_t(dice.whole(2, 255));
        send(noise);
    }
    // 60 bad datagrams may cause 4 warnings at most, so a stranger can't fill the log either.
    CHECK(warnings <= 4);
    Bytes cut = answer("cut");
    // Keeps the two bytes of the kind, two of the port and five of what follows, so the answer
    // breaks off midway.
    cut.resize(9);
    send(cut);
    send({0, 1});
    CHECK(names().empty());
    send(answer("a\nb\tc" + std::string(1000, 'x')));
    // The line break and the tab are dropped, and the rest is cut to 24 characters: "abc" and 21
    // times x.
    CHECK(names() == std::vector<std::string>{"abc" + std::string(21, 'x')});
    // 199 answers from one address that differ only in their port. They must neither add rows nor
    // let the stored servers grow past 50.
    for (int i = 1; i < 200; ++i) send(answer("false", "v1", i));
    CHECK(names().size() <= 1);
    CHECK(Discovery->discoveredServers.size() <= 50);
}

TEST_CASE("a host answers requests and nothing else") {
    TemporaryFolder folder;
    Player player(folder);
    Discovery->discoveryPort = Datagrams().port();
    Discovery->startDiscoveryServer();
    Datagrams search;
    // One request is too long, one is of the wrong kind and one is empty. The right one comes
    // last, which shows that the bad ones haven't stopped the host from answering.
    for (auto& [request, isRight] : std::initializer_list<std::pair<Bytes, bool>>{
             {{0, 0, 0}, false}, {{0, 1}, false}, {{}, false}, {{0, 0}, true}}) {
        search.send("127.0.0.1", Discovery->discoveryPort, request);
        player.steps(3);
        auto datagram = search.next();
        REQUIRE(bool(datagram) == isRight);
        if (datagram) CHECK(datagram->bytes == answer(Platform->getUsername(), GameWorld->version));
    }
}
