// Strangers who knock at an open lobby and go again leave nothing behind at its host.
#include "engine/core/ByteForm.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Enet.h"
#include "engine/net/LobbyRoad.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "systems/network/Network.h"
#include "systems/network/OnlineLobbies.h"
#include "tests/Far.h"
#include <filesystem>
#include <unistd.h>

// Runs a lobby server and a game that hosts an open lobby in one process, lets forty guests
// connect and leave one after another, and compares the number of open file descriptors before and
// after. The play lambda drives both games and the server by hand, so nothing is answered unless
// it runs. It ends with the host entered, as the code after it reads the host's OnlineLobbies.
TEST_CASE("who knocks at a lobby and leaves again costs its host no socket") {
    int port = Datagrams().port();
    Game place(99), host(1);
    place.enter();
    LobbyServer server(enetCrowd(port, 64));
    REQUIRE(server.open() == NetFault::None);
    host.enter();
    makeServices(host);
    LobbyDoor door = [port] { return enetClient("127.0.0.1", port); };
    OnlineLobbies->door = door;
    auto play = [&](int frames) {
        while (frames-- > 0) {
            host.frame(STEP);
            place.frame(STEP);
            place.enter();
            server.pass();
            usleep(1000);
            host.enter();
        }
    };
    OnlineLobbies->open();
    StageManager->startStage("stages/loadout/multiplayerloadout");
    play(200);
    REQUIRE(OnlineLobbies->join_code.size() == 6);
    LobbyQuestion which(door, {{"code", OnlineLobbies->join_code}});
    std::string lobby;
    // The answer is polled between frames, at most 100 of them.
    for (int i = 0; i < 100 && lobby.empty(); ++i) {
        play(1);
        if (auto told = which.answer()) lobby = told->get("id").text();
    }
    REQUIRE(!lobby.empty());
    // Listing the folder takes a descriptor itself, which both counts contain alike.
    auto sockets = [] {
        auto all = std::filesystem::directory_iterator("/proc/self/fd");
        return std::distance(begin(all), end(all));
    };
    auto before = sockets();
    for (int visit = 0; visit < 40; ++visit) {
        {
            auto stranger = lobbyGuest(door, lobby, std::make_shared<LobbyNews>());
            stranger->open();
            Arrival arrival;
            for (int i = 0; i < 60; ++i) {
                play(1);
                if (stranger->next(arrival) && arrival.kind == Arrival::Kind::Opened) break;
            }
            stranger->close();
            for (int i = 0; i < 10; ++i) play(1), stranger->next(arrival);
        }
        play(5);
    }
    play(100);
    // One socket left per visit would add 40, far beyond the margin of 4.
    CHECK(sockets() <= before + 4);
}
