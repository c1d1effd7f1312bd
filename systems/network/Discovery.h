// Finds games to join, and makes a host visible to others. While the join panel is open, it searches the
// local network once a second, and asks the store or the online services for open lobbies:
//   Discovery->serverFound.connect(this, &Panel::show);
//   Discovery->startDiscovering();
// Before the results of each search it sends `clearServers` or `clearLobbies`: games that aren't found again
// have ended.
#pragma once
#include "engine/net/Datagrams.h"
#include "engine/scene/Service.h"
#include <set>

struct LocalServer {
    std::string ipAddress;
    int port = 0;
    // Texts from strangers, but already shortened and without control characters.
    std::string version, username;
};
struct PlatformLobby {
    std::string lobbyName, lobbyId, hostPlatformUserId, hostPlatformId, version;
};

class DiscoveryService : public Node {
    NODE(DiscoveryService, Node)
public:
    static constexpr int DISCOVERY_PORT = 8743;
    static constexpr double ENET_DISCOVERY_TIME = 1, LOBBY_DISCOVERY_TIME = 10; // seconds between searches
    enum DiscoveryState { NONE, SEARCHING, BROADCASTING };
    enum LobbySearchState { SEARCH_RUNS, WAITING, ERROR };

    void startDiscovering();
    void stopDiscovering();
    void startDiscoveryServer(); // answers searching players
    void stopDiscoveryServer();

    Signal<LocalServer> serverFound;
    Signal<PlatformLobby> lobbyFound;
    Signal<> clearServers, clearLobbies;

    DiscoveryState discoveryState = NONE;
    LobbySearchState lobbySearchState = WAITING;
    std::vector<LocalServer> discoveredServers;
    int discoveryPort = DISCOVERY_PORT;
    std::string typedAddress; // the last address typed; the join panel shows it again

    void onBuilt() override;
    void frame(double dt) override;

private:
    void sendDiscoveryPacket();
    void processDiscoveryClient(double dt);
    void processDiscoveryServer(double dt);
    void processLobbySearch(double dt);
    void searchEnded(LobbySearchState next);
    void tellLobby(const Dict& data);
    static std::optional<Datagram> next(Datagrams& from,
                                        const std::function<bool(const Datagram&)>& isWanted);
    void warn(const std::string& about, const Datagram& datagram);

    bool allowLocalSearch = true;
    std::unique_ptr<Datagrams> discoveryServer, discoveryClient;
    // Seconds until the next search in the local network, the next one for lobbies, and the next warning.
    double enetDiscoveryTime = 0, lobbyDiscoveryTime = 0, quiet = 0;
    std::set<std::pair<std::string, int>>
        answered;              // addresses and ports of players, until `untilForgotten` is 0
    double untilForgotten = 0; // seconds
};

inline Service<DiscoveryService> Discovery;
