#include "systems/network/Lobby.h"
#include "engine/core/Text.h"
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Sides.h"
#include "game/stage/StageManager.h"
#include "systems/Const.h"
#include "systems/Utils.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"
#include "systems/network/Rights.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include <ranges>
#include <set>

REGISTER(LobbyService, c) {
    constexpr Limit device = between(-1, 127); // a signed byte in the list of members
    constexpr Limit onePerPlayer = longest(Const::MAX_NMB_OF_PLAYERS);
    c.remote("add", &LobbyService::add, FromMember)
        .accepts(senderItself, device, usualLimit, usualLimit, usualLimit,
                 unlimited) // long names are shortened later
        .remote("add_bulk", &LobbyService::add_bulk, FromMember)
        .accepts(senderItself, onePerPlayer, onePerPlayer, usualLimit, usualLimit, onePerPlayer, onePerPlayer)
        .remote("remove", &LobbyService::remove, FromMember)
        .accepts(device, smallNumber)
        .remote("update_device_id", &LobbyService::update_device_id, FromMember)
        .accepts(device, device)
        .remote("update_color", &LobbyService::update_color, FromMember)
        .accepts(sendersPlayer, smallNumber)
        .remote("update_team_id", &LobbyService::update_team_id, FromMember)
        .accepts(sendersPlayer, smallNumber)
        .remote("update_member", &LobbyService::update_member, FromMember)
        .accepts(senderItself, device, smallNumber, smallNumber, smallNumber, smallNumber, smallNumber)
        .remote("emit_member_removed", &LobbyService::emit_member_removed, FromHost)
        .remote("lobby_update", &LobbyService::lobby_update, FromHost)
        .remote("clear", &LobbyService::clear, FromHost);
}

namespace {
constexpr double SECONDS_BETWEEN_RECENT_PLAYER_UPDATES = 10;
constexpr size_t LONGEST_NAME_LETTERS = 64;

// The peer that sent the running call; outside of calls this peer.
int caller() { return net().sender(); }
bool callsItself() { return caller() == net().ownId(); }

// Numbers in the list of members take one byte.
bool isNumber(int id) { return id >= 0 && id <= 255; }
bool isDevice(int id) { return id >= -1 && id <= 127; }

// While a run lasts, the number of Tarrows is fixed.
bool isRunning() { return StageManager->isInLevel() || StageManager->isInLanding(); }
bool hasTarrow(int player) {
    return std::ranges::any_of(Level->loadout->tarrowTemplates, [player](auto& tarrow) {
        return Utils::encode_player_id(tarrow->playerId) == player;
    });
}

std::string named(const std::string& text) {
    std::string name = firstOf(text, LONGEST_NAME_LETTERS);
    if (name.size() < text.size()) net().refuse("the end of a name", "too long");
    return name;
}

// With two teams, a new player joins the team with fewer Tarrows, unless that team is closed.
int weakerTeam() {
    const Loadout& loadout = *Level->loadout;
    if (teamsIn(loadout.modeId) == 1 || isSideClosed(loadout, "team2")) return 1;
    auto count = [](const char* teamId) { return Tarrows->getAllOfTeam(teamId).size(); };
    return isSideClosed(loadout, "team1") || count("team1") > count("team2") ? 2 : 1;
}
// Writes a member's new device to the loadout of the run.
void tellLoadout(const Member& member) {
    for (auto& tarrow : Level->loadout->tarrows)
        if (tarrow->peerId == member.peer_id && Utils::encode_player_id(tarrow->playerId) == member.player_id)
            tarrow->deviceId = member.device_id;
}

template <class Members, class Test> MemberPtr firstOf(const Members& members, Test test) {
    auto found = std::ranges::find_if(members, [&](auto& member) { return test(*member); });
    return found == std::ranges::end(members) ? nullptr : *found;
}
} // namespace

// ---- finding members ----

MemberPtr LobbyService::get_member(int peer_id, int device_id) const {
    return firstOf(members, [=](Member& m) { return m.peer_id == peer_id && m.device_id == device_id; });
}
bool LobbyService::hasMemberOf(int peer_id) const {
    return std::ranges::any_of(members, [=](auto& member) { return member->peer_id == peer_id; });
}
MemberPtr LobbyService::get_member_by_player_id(std::string_view player_id) const {
    int number = Utils::encode_player_id(player_id);
    return firstOf(members, [=](Member& m) { return m.player_id == number; });
}
bool LobbyService::can_add_new_member() const { return members.size() < Const::MAX_NMB_OF_PLAYERS; }
int LobbyService::local_member_count() const {
    return int(std::ranges::count(members, net().ownId(), [](auto& member) { return member->peer_id; }));
}
int LobbyService::get_next_player_id() const {
    int number = 1;
    while (firstOf(members, [=](Member& m) { return m.player_id == number; })) ++number;
    return number;
}

// ---- adding members ----

void LobbyService::simple_add(int device_id, int player_id) {
    Network->rpc_server(remote(this, &LobbyService::add, net().ownId(), device_id,
                               CloudServices->get_entity_id(), Platform->get_platform_id(),
                               Platform->get_user_id(), Platform->get_username(), player_id, true));
}

bool LobbyService::mayAdd(int peer_id, const std::vector<int>& devices,
                          const std::vector<int>& players) const {
    if (callsItself()) return true;
    if (!Network->is_server() || peer_id != caller()) return false;
    if (members.size() + devices.size() > Const::MAX_NMB_OF_PLAYERS) return false;
    std::set<int> takenDevices, takenPlayers;
    for (auto& member : members) {
        takenPlayers.insert(member->player_id);
        if (member->peer_id == peer_id) takenDevices.insert(member->device_id);
    }
    bool running = isRunning();
    return std::ranges::all_of(devices,
                               [&](int id) { return isDevice(id) && takenDevices.insert(id).second; }) &&
           std::ranges::all_of(players, [&](int id) {
               if (id == -1) return !running;
               return id > 0 && isNumber(id) && takenPlayers.insert(id).second && (!running || hasTarrow(id));
           });
}

void LobbyService::add(int peer_id, int device_id, std::string cloud_id, std::string platform_id,
                       std::string platform_user_id, std::string platform_user_name, int player_id,
                       bool send_update) {
    auto seated = callsItself() || peer_id != caller() ? nullptr : get_member(peer_id, device_id);
    // The member got its place before its name had arrived.
    if (seated && seated->platform_user_name.empty()) {
        tellWhoItIs(*seated, cloud_id, platform_id, platform_user_id, platform_user_name);
        return send_lobby_update();
    }
    if (!mayAdd(peer_id, {device_id}, {player_id}))
        return net().refuse("a new member", "not its own, or no room");
    auto member = std::make_shared<Member>();
    member->peer_id = peer_id == 0 ? 1 : peer_id;
    member->player_id = player_id == -1 ? get_next_player_id() : player_id;
    member->team_id = weakerTeam();
    member->device_id = device_id;
    tellWhoItIs(*member, cloud_id, platform_id, platform_user_id, platform_user_name);
    members.push_back(member);
    if (send_update) send_lobby_update();
    member_added(member);
    platform_info = serialize_platform_info();
}

void LobbyService::tellWhoItIs(Member& member, const std::string& cloud_id, const std::string& platform_id,
                               const std::string& platform_user_id,
                               const std::string& platform_user_name) const {
    member.cloud_id = named(cloud_id);
    member.platform_id = named(platform_id);
    member.platform_user_id = named(platform_user_id);
    member.platform_user_name = named(platform_user_name);
}

void LobbyService::seatEverybody() {
    for (auto& client : Network->clients) {
        if (hasMemberOf(client->peer_id) || client->isInDeviceSelectionScreen()) continue;
        int player = get_next_player_id();
        if (isRunning())
            for (auto& tarrow : Level->loadout->tarrowTemplates)
                if (!get_member_by_player_id(tarrow->playerId))
                    player = Utils::encode_player_id(tarrow->playerId);
        add(client->peer_id, -1, "", client->handshake_data.platform_id, "", "", player);
    }
}

void LobbyService::add_bulk(int peer_id, std::vector<int> device_ids, std::vector<std::string> player_ids,
                            std::string cloud_id, std::string platform_id,
                            std::vector<std::string> platform_user_ids,
                            std::vector<std::string> platform_user_names) {
    std::vector<int> players;
    for (auto& id : player_ids) players.push_back(Utils::encode_player_id(id));
    size_t count = device_ids.size();
    if (players.size() > count || platform_user_ids.size() != count || platform_user_names.size() != count ||
        !mayAdd(peer_id, device_ids, players))
        return net().refuse("new members", "not its own, or no room");
    players.resize(count, -1);
    for (size_t i = 0; i < count; ++i)
        add(peer_id, device_ids[i], cloud_id, platform_id, platform_user_ids[i], platform_user_names[i],
            players[i], false);
    send_lobby_update();
}

// ---- removing members ----

// The last player of a machine isn't removed, but gets keyboard and mouse: else nobody there could play.
void LobbyService::remove(int device_id, int local_tarrows) {
    if (!callsItself() && !Network->is_server()) return net().refuse("a member's end", "the host decides");
    int peer = caller();
    bool isLast = local_tarrows == 1;
    auto member = firstOf(members | std::views::reverse,
                          [=](Member& m) { return m.peer_id == peer && m.device_id == device_id; });
    if (member && (!isLast || GameWorld->isSplitScreen())) {
        Network->rpc_for_states(remote(this, &LobbyService::emit_member_removed, peer, device_id),
                                SYNC_STATES, HERE_TOO);
        std::erase(members, member);
    } else if (isLast)
        update_device_id(device_id, 0);
    else
        return;
    send_lobby_update();
}
void LobbyService::emit_member_removed(int peer_id, int device_id) {
    if (auto member = get_member(peer_id, device_id)) member_removed(member);
}

void LobbyService::remove_from_peer(int peer_id) {
    auto before = members; // a copy, as handlers may change the list
    for (auto& member : before | std::views::reverse) {
        if (member->peer_id != peer_id) continue;
        member_removed(member);
        std::erase(members, member);
    }
    send_lobby_update();
}

// ---- changing members ----

void LobbyService::update_device_id(int old_device_id, int new_device_id) {
    int peer = caller();
    for (auto& member : std::vector(members)) {
        if (member->peer_id != peer || member->device_id != old_device_id) continue;
        member->device_id = new_device_id;
        member_device_updated(peer, old_device_id, new_device_id);
    }
}
void LobbyService::update_color(int player_id, int color_id) {
    auto member = firstOf(members, [=](Member& m) { return m.player_id == player_id; });
    if (!member) return; // the member has left
    member->color_id = color_id;
    member_color_updated(member);
}
void LobbyService::update_team_id(int player_id, int team_id) {
    auto member = firstOf(members, [=](Member& m) { return m.player_id == player_id; });
    if (member) member->team_id = team_id;
}
void LobbyService::update_member(int peer_id, int device_id, int player_id, int team_id, int tarrow_id,
                                 int color_id, int skin_id) {
    auto member = get_member(peer_id, device_id);
    if (!member) return;
    auto other = firstOf(members, [=](Member& m) { return m.player_id == player_id; });
    // A client may only change its own players.
    if (other && other != member && !callsItself() && caller() != HOST)
        return net().refuse("a member's change", "that player is another one's");
    member->player_id = player_id;
    member->team_id = team_id;
    member->tarrow_id = tarrow_id;
    member->color_id = color_id;
    member->skin_id = skin_id;
}

// ---- sending the list ----

void LobbyService::send_lobby_update() {
    if (!Network->is_server()) return;
    if (members.empty()) return remote(this, &LobbyService::clear).toAll();
    PackedByteStream out;
    for (auto& member : members) {
        out.encode_u32(member->peer_id);
        out.encode_u8(member->player_id);
        out.encode_u8(member->team_id);
        out.encode_s8(member->device_id);
        out.encode_u8(member->skin_id);
        out.encode_u8(member->color_id);
        out.encode_u8(member->tarrow_id);
        out.encode_var(member->cloud_id);
        out.encode_u8(Utils::encode_platform_id(member->platform_id));
        out.encode_var(member->platform_user_id);
        out.encode_var(member->platform_user_name);
    }
    remote(this, &LobbyService::lobby_update, out.data).toAll();
}

void LobbyService::lobby_update(Bytes list) {
    // A client that is still choosing its Tarrows keeps its own players, which the host doesn't know yet.
    bool isChoosing = Network->local_connection_state == NetworkService::DEVICE_SELECTION_CLIENT_ONLY;
    std::erase_if(members, [=](auto& member) { return !isChoosing || member->peer_id != net().ownId(); });
    auto in = PackedByteStream::from_bytes(std::move(list));
    while (in.is_not_finished()) {
        auto member = std::make_shared<Member>();
        member->peer_id = int(in.decode_u32());
        member->player_id = in.decode_u8();
        member->team_id = in.decode_u8();
        member->device_id = in.decode_s8();
        member->skin_id = in.decode_u8();
        member->color_id = in.decode_u8();
        member->tarrow_id = in.decode_u8();
        auto cloud_id = in.decode_var().text(), platform_id = Utils::decode_platform_id(in.decode_u8()),
             user_id = in.decode_var().text(), user_name = in.decode_var().text();
        tellWhoItIs(*member, cloud_id, platform_id, user_id, user_name);
        if (!in.ok()) break; // keep the members read so far
        members.push_back(member);
        tellLoadout(*member);
    }
}

// ---- recent players, a list that consoles keep ----

void LobbyService::onReady() { setFraming(bool(BuildCustomization->has_feature("recent_player_update"))); }
void LobbyService::frame(double dt) {
    time_since_last_recent_player_update += dt;
    if (time_since_last_recent_player_update <= SECONDS_BETWEEN_RECENT_PLAYER_UPDATES) return;
    time_since_last_recent_player_update = 0;
    for (auto& member : std::vector(members))
        if (member->peer_id != net().ownId() && member->platform_id == Platform->get_platform_id())
            recent_player(member->platform_user_id);
}

Dict LobbyService::serialize_platform_info() const {
    Dict userIds, platformIds;
    for (auto& member : members) {
        userIds.set(member->player_id, member->platform_user_id);
        platformIds.set(member->player_id, member->platform_id);
    }
    return {{"player_id_to_platform_user_id", userIds}, {"player_id_to_platform_id", platformIds}};
}
