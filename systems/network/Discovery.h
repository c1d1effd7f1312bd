// Finds games to join, and makes a host visible to others. While the join panel is open, it searches the
// local network once a second, and asks the store or the online services for open lobbies:
//   Discovery->server_found.connect(this, &Panel::show);
//   Discovery->start_discovering();
// It sends `clear_servers` or `clear_lobbies` before each round: games that aren't found again have ended.
#pragma once
#include "engine/net/Datagrams.h"
#include "engine/scene/Service.h"

struct LocalServer {
    std::string ip_address;
    int port = 0;
    // Texts from strangers, but already shortened and without control characters.
    std::string version, username;
};
struct PlatformLobby {
    std::string lobby_name, lobby_id, host_platform_user_id, host_platform_id, version;
};

class DiscoveryService : public Node {
    NODE(DiscoveryService, Node)
public:
    static constexpr int DISCOVERY_PORT = 8743;
    static constexpr double ENET_DISCOVERY_TIME = 1, LOBBY_DISCOVERY_TIME = 10; // seconds between searches
    enum DiscoveryState { NONE, SEARCHING, BROADCASTING };
    enum LobbySearchState { SEARCH_RUNS, WAITING, ERROR };

    void start_discovering();
    void stop_discovering();
    void start_discovery_server(); // answers searching players
    void stop_discovery_server();

    Signal<LocalServer> server_found;
    Signal<PlatformLobby> lobby_found;
    Signal<> clear_servers, clear_lobbies;

    DiscoveryState discovery_state = NONE;
    LobbySearchState lobby_search_state = WAITING;
    std::vector<LocalServer> discovered_servers;
    int discovery_port = DISCOVERY_PORT;
    std::string typedAddress; // typed by the player; shown again if no host answered

    void onBuilt() override;
    void frame(double dt) override;

private:
    void send_discovery_packet();
    void process_discovery_client(double dt);
    void process_discovery_server();
    void process_lobby_search(double dt);
    void searchEnded(LobbySearchState next);
    void tellLobby(const Dict& data);
    std::optional<Datagram> nextGood(Datagrams& from, const char* complaint, bool (*isGood)(const Datagram&));
    void warn(const std::string& about, const Datagram& datagram);

    bool _allow_local_search = true;
    std::unique_ptr<Datagrams> discovery_server, discovery_client;
    // Seconds until the next search, and until the next warning in the log.
    double enet_discovery_time = 0, lobby_discovery_time = 0, quiet = 0;
};

inline Service<DiscoveryService> Discovery;
