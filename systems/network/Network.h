// The session: how the game is played and with whom. Playing alone is a session too, in which this machine is
// the host and nobody else is there, so one code serves all ways to play:
//
//   if (Network->is_server()) ...                              // the host decides
//   Network->rpc_server(remote(this, &Drops::throw_drop, id, force));   // everybody else asks it
//   Network->rpc_if_state(remote(kolv, &Kolv::autoheal), LEVEL_STAGE_SYNC, HERE_TOO);
//
// A peer that joins is asked who it is first (Handshake.cpp). From then on it tells in which phase of which
// stage it is, and the host sends what it needs there (Answers.cpp).
#pragma once
#include "engine/net/Call.h"
#include "engine/scene/Service.h"
#include "engine/scene/Task.h"
#include "systems/network/Client.h"
#include <map>

class Chunker;
class Transport;

enum MultiplayerMode { // the numbers stand in run saves
    OFFLINE_SINGLEPLAYER,
    ONLINE_ENET,
    ONLINE_PLATFORM,
    ONLINE_CROSSPLAY,
    OFFLINE_SPLITSCREEN,
};
constexpr bool HERE_TOO = true; // the call runs on this peer as well, first

class NetworkService : public Node {
    NODE(NetworkService, Node)
public:
    using enum MultiplayerMode;
    using enum ConnectionState;
    static constexpr double TIMEOUT = 30, TIMEOUT_DEV = 60; // seconds that an online screen waits for others
    static constexpr int ENET_LISTEN_PORT = 8742;
    static constexpr double NETWORK_POSITION_TICK_RATE = STEP; // seconds a tick

    // ---- how we play, and who this is ----
    MultiplayerMode multiplayer_mode = OFFLINE_SINGLEPLAYER;
    void set_multiplayer_mode(MultiplayerMode mode);
    bool is_offline_mode() const {
        return multiplayer_mode == OFFLINE_SINGLEPLAYER || multiplayer_mode == OFFLINE_SPLITSCREEN;
    }
    int peerId() const; // the host has 1, alone too
    // On a client: has the host accepted it, and has it led it anywhere yet?
    bool isAccepted() const { return isLetIn; }
    bool isOnWayIn() const { return is_client() && (!isLetIn || local_connection_state == CONNECTING); }
    bool is_server() const; // also whenever we play offline
    bool is_client() const { return !is_server(); }
    bool in_crossplay_game() const { return multiplayer_mode == ONLINE_CROSSPLAY; }
    bool is_network_ready() const; // the way out, and the online services
    double timeout() const;

    // ---- the others, in the order in which they came; who only asks to join is not among them ----
    std::vector<std::shared_ptr<Client>> clients;
    Client* get_client(int peerId) const; // an unknown one is an error and gives none
    std::vector<int> peersIn(ConnectionStates states) const;
    bool allClientsIn(ConnectionStates states) const;
    ConnectionState local_connection_state = HANDSHAKE;
    void update_local_connection_state(ConnectionState state); // tells them all
    Signal<int> client_ready;                                  // on the host: holds all that the level needs
    Signal<int> client_left;

    // ---- calls to whom they concern, made with remote(node, &Class::operation, arguments...) ----
    void rpc_for_states(const Call& call, ConnectionStates states, bool hereToo = false) const;
    void rpc_if_state(const Call& call, ConnectionState state, bool hereToo = false) const {
        rpc_for_states(call, state, hereToo);
    }
    void rpc_server(const Call& call) const { call.toHost(); } // runs here if we are the host
    void rpc_or_local(int peerId, const Call& call) const { call.to(peerId); }
    // For a remote call that names a player: does whoever made it play that one? The host may speak for all.
    bool senderControls(std::string_view playerId) const;

    // ---- the tick: counts the steps, and is heard once a frame, behind everything that moves ----
    int64_t tick_count = 0;
    Signal<int64_t> network_tick;

    // ---- a session begins. False: it could not, and the players were told ----
    bool create_enet_host();
    void create_enet_client(const std::string& address, int port = ENET_LISTEN_PORT);
    bool host(std::unique_ptr<Transport> transport, MultiplayerMode mode); // over any other road
    void join(std::unique_ptr<Transport> transport, MultiplayerMode mode);

    // ---- and ends, once: on all ways to the title, which shows the message ----
    void close_session(std::string message = "", bool kicked = false, std::string additional = "");
    void display_error(const std::string& error, const std::string& message);
    void reset_session_state(bool kicked = false); // without changing the stage
    void network_team_empty_close();

    // ---- the host leads everybody on ----
    void refuse(const Client& client, const std::string& reason); // it reads why in its title
    void return_party_to_loadout();
    void restart_run(); // with the same loadout

    // ---- how much each player sees of the world, in pixels ----
    void network_main_window_size_changed(const std::map<std::string, Vec2>& sizes); // by player id
    double get_drop_sync_distance(const std::string& playerId) const;

    // ---- a client that comes into a running level has chosen its players ----
    void finish_device_selection(std::vector<int> device_ids, std::vector<std::string> player_ids,
                                 std::string cloud_id, std::string platform_id,
                                 std::vector<std::string> platform_user_ids,
                                 std::vector<std::string> platform_user_names);

    // ---- on a client: what the host sent has been taken over ----
    Signal<> upgrades_set, stats_set;
    void remote_set_run_stats(Bytes stats); // for the screens at the end of a run

    std::string active_mods; // as the mod loader writes them; all peers need the same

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

    // Handshake.cpp
    void send_handshake_request();
    void client_handshake_request(Bytes request);
    void admit(std::shared_ptr<Client> newcomer);
    void refuseVersion(const Client& client);
    void cutOffIn(double seconds, const Client& client);
    void cutOffIfSilent(int peerId, bool mayDecideStill = true);
    std::string reasonToRefuse(const Client& newcomer) const;
    std::shared_ptr<Client> newcomer() const; // whose call runs
    void finish_show_crossplay_system_popup(bool activated);
    void set_handshake_info(bool, std::string, std::string, std::string, std::string, std::string,
                            std::string);
    void remote_accept_handshake(int64_t ticks, bool crossplay);
    void remote_reject_handshake(std::string reason);
    void remote_mods_mismatch(std::string expected);
    void remote_show_crossplay_system_popup();
    Task askAboutCrossplay();
    void network_finish_show_crossplay_system_popup(bool activated);

    // Answers.cpp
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

    std::vector<std::shared_ptr<Client>> newcomers;     // on the host: connected, not yet let in
    std::vector<std::function<void()>> waitingForLevel; // on a client, until its level stands
    bool isLetIn = false;                               // on a client
    bool closing = false;                               // until the title comes
    int64_t tick_process_frame = -1;
    std::map<std::string, Vec2, std::less<>> viewport_sizes_by_player_id;
};

inline Service<NetworkService> Network;
