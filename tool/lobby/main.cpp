// The lobby server. Start it with `./lobby` on one machine that all players can reach by UDP 8744.
#include "engine/net/Enet.h"
#include "engine/net/LobbyServer.h"
#include "engine/scene/Program.h"
#include <chrono>
#include <csignal>
#include <unistd.h>

// A signal handler may write only to a few kinds of variables, and this is one. `volatile` makes
// the loop read it anew each time.
static volatile std::sig_atomic_t ended = 0;

int main() {
    constexpr size_t MOST_LINKS = 4000;
    constexpr useconds_t PAUSE_MICROSECONDS = 1000;
    Program program;
    LobbyServer server(enetCrowd(LOBBY_PORT, MOST_LINKS));
    if (auto fault = server.open(); fault != NetFault::None) {
        program.log.error(std::string("the lobby server can't open its port: ") + toText(fault));
        return 1;
    }
    program.log.info("lobbies are open at port " + std::to_string(LOBBY_PORT));
    // The handler only sets the flag, so the loop ends by itself and the server and program are
    // destroyed in order.
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { ended = 1; });
    auto before = std::chrono::steady_clock::now();
    while (!ended) {
        auto now = std::chrono::steady_clock::now();
        // `exchange` stores the new time and returns the old one, which gives the seconds since
        // the last turn.
        program.frame(std::chrono::duration<double>(now - std::exchange(before, now)).count());
        server.pass();
        // Without this pause the loop would keep a processor core busy.
        usleep(PAUSE_MICROSECONDS);
    }
}
