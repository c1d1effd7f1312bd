// The players of the session: a member for each input device in use on each machine. Only the host changes
// the list and sends all of it to the others after each change. Clients ask the host by remote call.
#pragma once
#include "engine/scene/Service.h"
#include <memory>

struct Member {
    int peer_id = 1;
    int team_id = 1, player_id = -1, tarrow_id = 1, color_id = 0, skin_id = 0; // 2 for "team2", "player2" ...
    int device_id = -2; // device on the member's machine: 0 keyboard and mouse, n + 1 pad n
    std::string cloud_id;
    std::string platform_id; // "dummy", "steam" ...
    std::string platform_user_id, platform_user_name;
};
using MemberPtr = std::shared_ptr<Member>;

class LobbyService : public Node {
    NODE(LobbyService, Node)
public:
    std::vector<MemberPtr> members; // members in order of arrival
    // Only sent on the peer that adds or removes the member; the others just get the new list.
    Signal<MemberPtr> member_added, member_removed; // member_removed comes while `members` still has it
    Signal<MemberPtr> member_color_updated;
    Signal<int, int, int> member_device_updated; // peer id, old device id, new device id
    // Sent repeatedly for each other player of the same platform, for its list of recent players.
    Signal<std::string> recent_player;

    // ---- finding members; nullptr if there is none ----
    MemberPtr get_member(int peer_id, int device_id) const;
    MemberPtr get_member_by_player_id(std::string_view player_id) const; // finds "player2"
    bool can_add_new_member() const;
    int local_member_count() const; // players at this machine
    bool hasMemberOf(int peer_id) const;
    int get_next_player_id() const;

    // ---- remote calls for all peers: remote(Lobby, &LobbyService::update_color, 2, 3).hereAndAll() ----
    // Adds a player of the calling machine; -1: any free number.
    void simple_add(int device_id, int player_id = -1);
    void remove(int device_id, int local_tarrows); // removes a player of the calling machine
    // Changes the device of a player of the calling machine.
    void update_device_id(int old_device_id, int new_device_id);
    void update_color(int player_id, int color_id);
    void update_team_id(int player_id, int team_id);
    void update_member(int peer_id, int device_id, int player_id, int team_id, int tarrow_id, int color_id,
                       int skin_id);

    // ---- only for the host, and for a client while it selects its devices ----
    void add(int peer_id, int device_id, std::string cloud_id, std::string platform_id,
             std::string platform_user_id, std::string platform_user_name, int player_id = -1,
             bool send_update = true);
    void add_bulk(int peer_id, std::vector<int> device_ids, std::vector<std::string> player_ids,
                  std::string cloud_id, std::string platform_id, std::vector<std::string> platform_user_ids,
                  std::vector<std::string> platform_user_names);
    void remove_from_peer(int peer_id);
    void seatEverybody(); // a run begins: gives players who are still joining a place too
    void send_lobby_update();
    void reset_state() { members.clear(); } // clears the list on this machine only

    void onReady() override;
    void frame(double dt) override;

    // ---- for saved runs: which user played which player ----
    Dict serialize_platform_info() const;
    Dict platform_info, previous_platform_info; // users of this session, and of the loaded run

private:
    void emit_member_removed(int peer_id, int device_id);
    void lobby_update(Bytes list);
    void clear() { reset_state(); }
    void tellWhoItIs(Member& member, const std::string& cloud_id, const std::string& platform_id,
                     const std::string& platform_user_id, const std::string& platform_user_name) const;
    bool mayAdd(int peer_id, const std::vector<int>& devices, const std::vector<int>& players) const;
    double time_since_last_recent_player_update = 0; // seconds
};

inline Service<LobbyService> Lobby;
