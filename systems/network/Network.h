// The game's network session. Playing alone is a session too: this machine is then a host without clients, so
// the same code serves all ways to play:
//
//   if (Network->is_server()) ...                              // the host decides
//   Network->rpc_server(remote(this, &Drops::throw_drop, id, force));   // all others ask it
//   Network->rpc_if_state(remote(kolv, &Kolv::autoheal), LEVEL_STAGE_SYNC, HERE_TOO);
//
// A joining peer first tells who it is (Handshake.cpp). Then it reports its ConnectionState, and the host
// answers with the data needed there (Answers.cpp).
#pragma once
#include "engine/net/Call.h"
#include "engine/scene/Service.h"
#include "engine/scene/Task.h"
#include "systems/network/Client.h"
#include <map>

class Chunker;
class Transport;

enum MultiplayerMode { // saved runs contain these numbers
    OFFLINE_SINGLEPLAYER,
    ONLINE_ENET,
    ONLINE_PLATFORM,
    ONLINE_CROSSPLAY,
    OFFLINE_SPLITSCREEN,
};
constexpr bool HERE_TOO = true; // argument of rpc_if_state: the call first runs on this peer too

class NetworkService : public Node {
    NODE(NetworkService, Node)
public:
    using enum MultiplayerMode;
    using enum ConnectionState;
    static constexpr double TIMEOUT = 30, TIMEOUT_DEV = 60; // seconds that a screen waits for other players
    static constexpr int ENET_LISTEN_PORT = 8742;
    static constexpr double NETWORK_POSITION_TICK_RATE = STEP; // seconds between two ticks

    // ---- the kind of session, and this peer's part in it ----
    MultiplayerMode multiplayer_mode = OFFLINE_SINGLEPLAYER;
    void set_multiplayer_mode(MultiplayerMode mode);
    bool is_offline_mode() const {
        return multiplayer_mode == OFFLINE_SINGLEPLAYER || multiplayer_mode == OFFLINE_SPLITSCREEN;
    }
    int peerId() const; // the host has 1, also when playing alone
    // Only on a client. isAccepted: the host has let it in. isOnWayIn: it waits for that or for a stage.
    bool isAccepted() const { return isLetIn; }
    bool isOnWayIn() const { return is_client() && (!isLetIn || local_connection_state == CONNECTING); }
    bool is_server() const; // also true offline
    bool is_client() const { return !is_server(); }
    bool in_crossplay_game() const { return multiplayer_mode == ONLINE_CROSSPLAY; }
    bool is_network_ready() const; // whether this machine and the online services can be reached
    double timeout() const;

    // ---- the other peers, in order of arrival; without those that still ask to join ----
    std::vector<std::shared_ptr<Client>> clients;
    Client* get_client(int peerId) const; // an unknown id logs an error and gives nullptr
    std::vector<int> peersIn(ConnectionStates states) const;
    bool allClientsIn(ConnectionStates states) const;
    ConnectionState local_connection_state = HANDSHAKE;
    void update_local_connection_state(ConnectionState state); // also reports it to all peers
    Signal<int> client_ready; // only on the host: this client has all level data
    Signal<int> client_left;

    // ---- sending calls made with remote(node, &Class::operation, arguments...) ----
    void rpc_for_states(const Call& call, ConnectionStates states, bool hereToo = false) const;
    void rpc_if_state(const Call& call, ConnectionState state, bool hereToo = false) const {
        rpc_for_states(call, state, hereToo);
    }
    void rpc_server(const Call& call) const { call.toHost(); } // on the host it runs here
    void rpc_or_local(int peerId, const Call& call) const { call.to(peerId); }
    // For remote calls that name a player: does the caller control that player? The host may act for all.
    bool senderControls(std::string_view playerId) const;

    // ---- the tick: counts steps. Its signal is sent once a frame, after everything has moved ----
    int64_t tick_count = 0;
    Signal<int64_t> network_tick;

    // ---- starting a session. They return false if it fails; the players then see a message ----
    bool create_enet_host();
    void create_enet_client(const std::string& address, int port = ENET_LISTEN_PORT);
    bool host(std::unique_ptr<Transport> transport, MultiplayerMode mode); // hosts over any other connection
    void join(std::unique_ptr<Transport> transport, MultiplayerMode mode);

    // ---- ending a session: always by close_session, which shows the message in the title ----
    void close_session(std::string message = "", bool kicked = false, std::string additional = "");
    void display_error(const std::string& error, const std::string& message);
    void reset_session_state(bool kicked = false); // ends the session, but stays in this stage
    void network_team_empty_close();

    // ---- only on the host: leads all players to another stage ----
    void refuse(const Client& client, const std::string& reason); // the client's title shows the reason
    void return_party_to_loadout();
    void restart_run(); // keeps the loadout

    // ---- the size of the world that each player sees, in pixels ----
    void network_main_window_size_changed(const std::map<std::string, Vec2>& sizes); // sizes by player id
    double get_drop_sync_distance(const std::string& playerId) const;

    // ---- a client that joins a running level has chosen its players ----
    void finish_device_selection(std::vector<int> device_ids, std::vector<std::string> player_ids,
                                 std::string cloud_id, std::string platform_id,
                                 std::vector<std::string> platform_user_ids,
                                 std::vector<std::string> platform_user_names);

    // ---- only on a client: data of the host has been taken over ----
    Signal<> upgrades_set, stats_set;
    void remote_set_run_stats(Bytes stats); // statistics for the screens at the end of a run

    std::string active_mods; // ids and versions, see Mods::active; all peers need the same

    Chunker* chunker = nullptr;
    void onBuilt() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    friend struct Client;

    void forgetOthers();
    void peerJoined(int peerId);
    void peerLeft(int peerId);
    void connected();
    void hostGone();
    Task leaveForTitle(std::string message, std::string additional);
    void team_empty_close() { close_session("multiplayer.error.otherteamquit"); }
    void set_viewport_sizes(Dict sizes);

    // implemented in Handshake.cpp
    void send_handshake_request();
    void client_handshake_request(Bytes request);
    void admit(std::shared_ptr<Client> newcomer);
    void refuseVersion(const Client& client);
    void cutOffIn(double seconds, const Client& client);
    void cutOffIfSilent(int peerId, bool mayDecideStill = true);
    std::string reasonToRefuse(const Client& newcomer) const;
    std::shared_ptr<Client> newcomer() const; // the newcomer that sent the running call
    void finish_show_crossplay_system_popup(bool activated);
    void set_handshake_info(bool, std::string, std::string, std::string, std::string, std::string,
                            std::string);
    void remote_accept_handshake(int64_t ticks, bool crossplay);
    void remote_reject_handshake(std::string reason);
    void remote_mods_mismatch(std::string expected);
    void remote_show_crossplay_system_popup();
    Task askAboutCrossplay();
    void network_finish_show_crossplay_system_popup(bool activated);

    // implemented in Answers.cpp
    void set_connection_state(int state);
    void connect_state_update(std::vector<int64_t> peersAndStates);
    void sendStatesTo(const Client& newcomer);
    void print_connection_state(ConnectionState state) const;
    void do_work(Client& client);
    void remote_start_stage(std::string name, List data);
    void remote_full_data_sync(int64_t size, Bytes packed);
    void remote_sync_ticks(int64_t ticks);
    void remote_set_map_data(int64_t size, Bytes packed);
    void remote_set_landmark_data(std::vector<std::string> biomes, Dict chamberPlacements,
                                  Dict cavePlacements);
    void remote_set_upgrade_data(int64_t size, Bytes packed);
    void remote_set_gadgets(Dict gadgetIds);
    void remote_set_tile_state_data(Bytes states);
    void remote_set_chamber_ids(Dict chamberIds);
    void remote_reject_due_game_end();
    void onceLevelIsBuilt(std::function<void()> call);
    void tellLevel();

    std::vector<std::shared_ptr<Client>> newcomers;     // only on the host: connected, but not accepted yet
    std::vector<std::function<void()>> waitingForLevel; // only on a client: run once its level is complete
    bool isLetIn = false;                               // only on a client: the host has accepted it
    bool closing = false;                               // true from close_session until the title opens
    int64_t tick_process_frame = -1;
    std::map<std::string, Vec2, std::less<>> viewport_sizes_by_player_id;
};

inline Service<NetworkService> Network;
