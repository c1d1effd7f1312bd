// The game as players start it: several processes that meet over real sockets.
#include "engine/net/Datagrams.h"
#include "game/Tarrows.h"
#include "systems/network/Lobby.h"
#include "tests/Session.h"
#include <chrono>
#include <csignal>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
// Waits for real time to pass, as `main` does.
void playFrame(Game& game) {
    static auto before = std::chrono::steady_clock::now();
    usleep(5000);
    auto now = std::chrono::steady_clock::now();
    game.frame(std::chrono::duration<double>(now - std::exchange(before, now)).count());
}
pid_t startClient(int port, uint64_t seed) {
    pid_t process = fork();
    if (process != 0) return process;
    prctl(PR_SET_PDEATHSIG, SIGKILL); // ends with this test at the latest
    Game game(seed);
    game.log.listen([](auto, auto) {}, true);
    makeServices(game);
    Network->join(enetClient("127.0.0.1", port), ONLINE_ENET);
    for (;;) playFrame(game);
}
void killClient(pid_t process) {
    ::kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
}
// The progress of all machines, to see whether anything still happens.
std::vector<int> progress() {
    std::vector<int> all{Network->localConnectionState, int(Lobby->members.size())};
    for (auto& client : Network->clients) all.push_back(client->connectionState);
    return all;
}
// Plays until `happened` returns true. Gives up only after a minute without any progress, as the machine may
// be busy.
template <class Condition> bool play(Game& game, Condition happened) {
    constexpr std::chrono::seconds PATIENCE(60);
    auto since = std::chrono::steady_clock::now();
    for (auto before = progress(); std::chrono::steady_clock::now() - since < PATIENCE;) {
        playFrame(game);
        if (happened()) return true;
        if (auto now = progress(); now != before) before = now, since = std::chrono::steady_clock::now();
    }
    return false;
}
} // namespace

TEST_CASE("three processes land; one is killed on the way, and the two others play") {
    int port = Datagrams().port(); // a free port, as other tests may run at the same time
    pid_t first = startClient(port, 2), second = startClient(port, 3);
    Game game;
    makeServices(game);
    REQUIRE(Network->host(enetHost(port), ONLINE_ENET));
    StageManager->startStage("stages/loadout/multiplayerloadout");
    REQUIRE(
        play(game, [] { return Network->clients.size() == 2 && Network->allClientsIn(LOADOUT_STAGE_SYNC); }));
    CHECK(Lobby->members.size() == 3);

    setOff();
    REQUIRE(play(game, [] { return Network->allClientsIn({LEVEL_STAGE_MAP_DATA, LEVEL_STAGE_SPAWN}); }));
    killClient(first);
    CHECK(play(game, [] {
        return Network->localConnectionState == LEVEL_STAGE_SYNC && Network->allClientsIn(LEVEL_STAGE_SYNC);
    }));
    CHECK(Network->clients.size() == 1);
    CHECK(Lobby->members.size() == 2);
    Network->closeSession();
    CHECK(play(game, [] { return StageManager->isInTitle(); }));
    killClient(second);
}
