/*
 * Keeps the list of the session's players and lets peers ask the host to change it. Requests to
 * add or remove players are checked against the peer that sent the running call. The host then
 * packs its whole list in `sendLobbyUpdate`, and `lobbyUpdate` rebuilds the list from it on the
 * receiving peers. Signals tell the rest of the game about added and removed members and about new
 * devices and colours. The methods also serve local calls, for which `caller` gives this peer's
 * own id.
 */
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
#include "systems/network/SentName.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include <ranges>
#include <set>

REGISTER(LobbyService, c) {
    constexpr Limit device = between(-1, 127); // a signed byte in the list of members
    constexpr Limit onePerPlayer = longest(Const::MAX_NMB_OF_PLAYERS);
    // The limits follow the order of the parameters. `add` has none for its last two: `mayAdd`
    // checks the player id, and the other is just a flag.
    c.remote("add", &LobbyService::add, FromMember)
        .accepts(senderItself, device, usualLimit, usualLimit, usualLimit,
                 unlimited) // long names are shortened later
        .remote("add_bulk", &LobbyService::addBulk, FromMember)
        .accepts(senderItself, onePerPlayer, onePerPlayer, usualLimit, usualLimit, onePerPlayer, onePerPlayer)
        .remote("remove", &LobbyService::remove, FromMember)
        .accepts(device, smallNumber)
        .remote("update_device_id", &LobbyService::updateDeviceId, FromMember)
        .accepts(device, device)
        .remote("update_color", &LobbyService::updateColor, FromMember)
        .accepts(sendersPlayer, smallNumber)
        .remote("update_team_id", &LobbyService::updateTeamId, FromMember)
        .accepts(sendersPlayer, smallNumber)
        .remote("update_member", &LobbyService::updateMember, FromMember)
        .accepts(senderItself, device, smallNumber, smallNumber, smallNumber, smallNumber, smallNumber)
        .remote("emit_member_removed", &LobbyService::emitMemberRemoved, FromHost)
        .remote("lobby_update", &LobbyService::lobbyUpdate, FromHost)
        .remote("clear", &LobbyService::clear, FromHost);
}

namespace {
constexpr double SECONDS_BETWEEN_RECENT_PLAYER_UPDATES = 10;
constexpr size_t LONGEST_NAME_LETTERS = 64;

// The peer that sent the running call; outside of calls this peer.
int caller() { return net().sender(); }
// Also true for local code that runs outside of a remote call, on a client as well as on the host.
// Such code passes the permission checks below.
bool callsItself() { return caller() == net().ownId(); }

// Numbers in the list of members take one byte.
bool isNumber(int id) { return id >= 0 && id <= 255; }
bool isDevice(int id) { return id >= -1 && id <= 127; }

// While a run lasts, the number of Tarrows is fixed.
bool isRunning() { return StageManager->isInLevel() || StageManager->isInLanding(); }
// In a run, only the host changes the roles of players.
bool mayChangeRoles() {
    if (!isRunning() || callsItself() || caller() == HOST) return true;
    return net().refuse("a new role", "the run has begun"), false;
}
bool hasTarrow(int player) {
    return std::ranges::any_of(Level->loadout->tarrowTemplates, [player](auto& tarrow) {
        return Utils::encodePlayerId(tarrow->playerId) == player;
    });
}

// A name that is too long doesn't fail the request: `refuse` is called for the excess, and the
// shortened name is still used.
std::string named(const std::string& text) {
    if (firstOf(text, LONGEST_NAME_LETTERS).size() < text.size())
        net().refuse("the end of a name", "too long");
    return sentName(text, LONGEST_NAME_LETTERS);
}

// With two teams, a new player joins the team with fewer Tarrows, unless that team is closed.
int weakerTeam() {
    // With 2 Tarrows against 1 the result is team 2, and with equal numbers team 1. If both teams
    // are closed, the first test already gives 1.
    const Loadout& loadout = *Level->loadout;
    if (teamsIn(loadout.modeId) == 1 || isSideClosed(loadout, "team2")) return 1;
    auto count = [](const char* teamId) { return Tarrows->getAllOfTeam(teamId).size(); };
    return isSideClosed(loadout, "team1") || count("team1") > count("team2") ? 2 : 1;
}
// In a running level the Tarrow that the player takes over decides.
int teamFor(int player) {
    if (isRunning())
        for (auto& tarrow : Level->loadout->tarrowTemplates)
            if (Utils::encodePlayerId(tarrow->playerId) == player) return Utils::encodeTeamId(tarrow->teamId);
    // Also reached in a run if no template belongs to this player.
    return weakerTeam();
}
// Writes a member's new device to the loadout of the run.
void tellLoadout(const Member& member) {
    // Looks for peer and player but not for the device, since the device is what has changed.
    for (auto& tarrow : Level->loadout->tarrows)
        if (tarrow->peerId == member.peerId && Utils::encodePlayerId(tarrow->playerId) == member.playerId)
            tarrow->deviceId = member.deviceId;
}

// Takes any range, because `remove` passes a reversed view. The result is null if nothing matches,
// and otherwise a shared pointer of its own, so the member stays valid after it is erased from the
// list.
template <class Members, class Test> MemberPtr firstOf(const Members& members, Test test) {
    auto found = std::ranges::find_if(members, [&](auto& member) { return test(*member); });
    return found == std::ranges::end(members) ? nullptr : *found;
}
} // namespace

// ---- finding members ----

MemberPtr LobbyService::getMember(int peerId, int deviceId) const {
    return firstOf(members, [=](Member& m) { return m.peerId == peerId && m.deviceId == deviceId; });
}
bool LobbyService::hasMemberOf(int peerId) const {
    return std::ranges::any_of(members, [=](auto& member) { return member->peerId == peerId; });
}
MemberPtr LobbyService::getMemberByPlayerId(std::string_view playerId) const {
    int number = Utils::encodePlayerId(playerId);
    return firstOf(members, [=](Member& m) { return m.playerId == number; });
}
bool LobbyService::canAddNewMember() const { return members.size() < Const::MAX_NMB_OF_PLAYERS; }
int LobbyService::localMemberCount() const {
    return int(std::ranges::count(members, net().ownId(), [](auto& member) { return member->peerId; }));
}
int LobbyService::getNextPlayerId() const {
    // Gives the lowest free number: with players 1, 2 and 4 it is 3. The number of a player who
    // has left is thus used again.
    int number = 1;
    while (firstOf(members, [=](Member& m) { return m.playerId == number; })) ++number;
    return number;
}

// ---- adding members ----

void LobbyService::simpleAdd(int deviceId, int playerId) {
    // The request goes to the host with this peer's own id, because `mayAdd` refuses one made for
    // another peer. With -1 as player id the host picks the number.
    Network->rpcServer(remote(this, &LobbyService::add, net().ownId(), deviceId, CloudServices->getEntityId(),
                              Platform->getPlatformId(), Platform->getUserId(), Platform->getUsername(),
                              playerId, true));
}

bool LobbyService::mayAdd(int peerId, const std::vector<int>& devices,
                          const std::vector<int>& players) const {
    // Lets the host add members for other peers, as `seatEverybody` does. None of the limits below
    // apply to local calls.
    if (callsItself()) return true;
    if (!Network->isServer() || peerId != caller()) return false;
    constexpr size_t MOST_OF_ONE_MACHINE = 4; // as many views as fit on a screen
    if (members.size() + devices.size() > Const::MAX_NMB_OF_PLAYERS) return false;
    auto ofPeer = std::ranges::count(members, peerId, [](auto& member) { return member->peerId; });
    // A machine with 3 members that asks for 2 more would have 5 and is refused as a whole.
    if (size_t(ofPeer) + devices.size() > MOST_OF_ONE_MACHINE) return false;
    // Device numbers repeat from machine to machine, so just those of this peer count as taken,
    // while a player number is unique in the session. Accepted ids go into the same sets, which
    // also catches a duplicate within one request: for devices 1 and 1 the second insertion fails.
    std::set<int> takenDevices, takenPlayers;
    for (auto& member : members) {
        takenPlayers.insert(member->playerId);
        if (member->peerId == peerId) takenDevices.insert(member->deviceId);
    }
    bool running = isRunning();
    return std::ranges::all_of(devices,
                               [&](int id) { return isDevice(id) && takenDevices.insert(id).second; }) &&
           std::ranges::all_of(players, [&](int id) {
               // -1 asks for the next free number. In a run that is refused, as the player has to
               // name a Tarrow that exists.
               if (id == -1) return !running;
               return id > 0 && isNumber(id) && takenPlayers.insert(id).second && (!running || hasTarrow(id));
           });
}

void LobbyService::add(int peerId, int deviceId, std::string cloudId, std::string platformId,
                       std::string platformUserId, std::string platformUserName, int playerId,
                       bool sendUpdate) {
    // Null for local calls and for a caller that names another peer; both go on to `mayAdd`. So
    // does a member whose name is already known, and there a repeated request fails because its
    // device is taken.
    auto seated = callsItself() || peerId != caller() ? nullptr : getMember(peerId, deviceId);
    // If the member got its place before its name had arrived, only the name is added.
    if (seated && seated->platformUserName.empty()) {
        tellWhoItIs(*seated, cloudId, platformId, platformUserId, platformUserName);
        return sendLobbyUpdate();
    }
    if (!mayAdd(peerId, {deviceId}, {playerId}))
        return net().refuse("a new member", "not its own, or no room");
    auto member = std::make_shared<Member>();
    member->peerId = peerId == 0 ? 1 : peerId;
    // The number has to be settled before `teamFor`, which in a run looks up the Tarrow by it.
    member->playerId = playerId == -1 ? getNextPlayerId() : playerId;
    member->teamId = teamFor(member->playerId);
    member->deviceId = deviceId;
    tellWhoItIs(*member, cloudId, platformId, platformUserId, platformUserName);
    members.push_back(member);
    // `addBulk` passes false and sends one list after its last member, instead of one for each.
    if (sendUpdate) sendLobbyUpdate();
    memberAdded(member);
    // Built from `members`, so it has to come after the new member is in the list.
    platformInfo = serializePlatformInfo();
}

// Texts from a request and from a received list both pass through here, so a client shortens them
// itself too and doesn't rely on the host for it.
void LobbyService::tellWhoItIs(Member& member, const std::string& cloudId, const std::string& platformId,
                               const std::string& platformUserId, const std::string& platformUserName) const {
    member.cloudId = named(cloudId);
    member.platformId = named(platformId);
    member.platformUserId = named(platformUserId);
    member.platformUserName = named(platformUserName);
}

// Gives a place to clients that have none, except those still in device selection, which bring
// their own players later. It has to run outside of another peer's call, or `add` would refuse the
// clients that aren't the caller.
void LobbyService::seatEverybody() {
    for (auto& client : Network->clients) {
        if (hasMemberOf(client->peerId) || client->isInDeviceSelectionScreen()) continue;
        int player = getNextPlayerId();
        // The loop doesn't stop at the first free Tarrow, so the last one wins: with templates for
        // players 1, 2 and 3 and only player 1 seated, the result is 3. If none is free, the
        // number from above stays.
        if (isRunning())
            for (auto& tarrow : Level->loadout->tarrowTemplates)
                if (!getMemberByPlayerId(tarrow->playerId)) player = Utils::encodePlayerId(tarrow->playerId);
        // The empty user name marks the member as not yet introduced. A later `add` from the
        // client for the same device then fills in the names.
        add(client->peerId, -1, "", client->handshakeData.platformId, "", "", player);
    }
}

void LobbyService::addBulk(int peerId, std::vector<int> deviceIds, std::vector<std::string> playerIds,
                           std::string cloudId, std::string platformId,
                           std::vector<std::string> platformUserIds,
                           std::vector<std::string> platformUserNames) {
    std::vector<int> players;
    for (auto& id : playerIds) players.push_back(Utils::encodePlayerId(id));
    size_t count = deviceIds.size();
    // The loop below reads the names by the index of the device, so those lists must have the same
    // length. There may be fewer player ids than devices, but not more. The group is checked as a
    // whole before the first member is added.
    if (players.size() > count || platformUserIds.size() != count || platformUserNames.size() != count ||
        !mayAdd(peerId, deviceIds, players))
        return net().refuse("new members", "not its own, or no room");
    // Padding goes to the end, so chosen numbers are taken before free ones are handed out. Two
    // devices with player 2 become {2, -1}, and the second member gets 1 if that is free.
    players.resize(count, -1);
    for (size_t i = 0; i < count; ++i)
        add(peerId, deviceIds[i], cloudId, platformId, platformUserIds[i], platformUserNames[i], players[i],
            false);
    sendLobbyUpdate();
}

// ---- removing members ----

// Without a split screen, a machine's last player isn't removed, but gets keyboard and mouse to play on.
void LobbyService::remove(int deviceId, int localTarrows) {
    if (!callsItself() && !Network->isServer()) return net().refuse("a member's end", "the host decides");
    int peer = caller();
    bool isLast = localTarrows == 1;
    // The peer is the caller, so a client can't remove another machine's member by its device
    // number. If two members share a device, the one added last is found.
    auto member = firstOf(members | std::views::reverse,
                          [=](Member& m) { return m.peerId == peer && m.deviceId == deviceId; });
    if (member && (!isLast || GameWorld->isSplitScreen())) {
        // Must come before the erasure and the new list: `emitMemberRemoved` looks the member up
        // on the receiving peers and on this one, and would find nothing afterwards.
        Network->rpcForStates(remote(this, &LobbyService::emitMemberRemoved, peer, deviceId), SYNC_STATES,
                              HERE_TOO);
        std::erase(members, member);
    } else if (isLast)
        updateDeviceId(deviceId, 0);
    else
        return;
    sendLobbyUpdate();
}
void LobbyService::emitMemberRemoved(int peerId, int deviceId) {
    if (auto member = getMember(peerId, deviceId)) memberRemoved(member);
}

void LobbyService::removeFromPeer(int peerId) {
    auto before = members; // a copy, as handlers may change the list
    for (auto& member : before | std::views::reverse) {
        if (member->peerId != peerId) continue;
        // Signalled while the member is still in the list, so handlers can look it up. Other peers
        // learn of the loss from the list sent at the end.
        memberRemoved(member);
        std::erase(members, member);
    }
    sendLobbyUpdate();
}

// ---- changing members ----

void LobbyService::updateDeviceId(int oldDeviceId, int newDeviceId) {
    int peer = caller();
    // Goes through a copy, because handlers of the signal may change the list. The new device
    // isn't sent from here; `remove` sends the list after its call.
    for (auto& member : std::vector(members)) {
        if (member->peerId != peer || member->deviceId != oldDeviceId) continue;
        member->deviceId = newDeviceId;
        memberDeviceUpdated(peer, oldDeviceId, newDeviceId);
    }
}
// Unlike the team, the colour may still change while a run lasts, so `mayChangeRoles` isn't asked.
void LobbyService::updateColor(int playerId, int colorId) {
    auto member = firstOf(members, [=](Member& m) { return m.playerId == playerId; });
    if (!member) return; // the member has left
    member->colorId = colorId;
    memberColorUpdated(member);
}
void LobbyService::updateTeamId(int playerId, int teamId) {
    if (!mayChangeRoles()) return;
    auto member = firstOf(members, [=](Member& m) { return m.playerId == playerId; });
    if (member) member->teamId = teamId;
}
void LobbyService::updateMember(int peerId, int deviceId, int playerId, int teamId, int tarrowId, int colorId,
                                int skinId) {
    // Found by machine and device, since the player number is itself among the values that may
    // change.
    auto member = getMember(peerId, deviceId);
    if (!member || !mayChangeRoles()) return;
    // The present holder of the wanted number. A client's member may keep its number or take a
    // free one, but if it goes from 2 to 3 while another member has 3, the request is refused.
    auto other = firstOf(members, [=](Member& m) { return m.playerId == playerId; });
    // A client may only change its own players.
    if (other && other != member && !callsItself() && caller() != HOST)
        return net().refuse("a member's change", "that player is another one's");
    member->playerId = playerId;
    member->teamId = teamId;
    member->tarrowId = tarrowId;
    member->colorId = colorId;
    member->skinId = skinId;
}

// ---- sending the list ----

void LobbyService::sendLobbyUpdate() {
    // Does nothing on a client, so the methods above can call it without asking where they run.
    if (!Network->isServer()) return;
    if (members.empty()) return remote(this, &LobbyService::clear).toAll();
    // `lobbyUpdate` reads the fields in this order and with these widths, and no field has a
    // label. A change on one side alone would shift whatever follows, so both must change
    // together.
    PackedByteStream out;
    for (auto& member : members) {
        out.encodeU32(member->peerId);
        out.encodeU8(member->playerId);
        out.encodeU8(member->teamId);
        out.encodeS8(member->deviceId);
        out.encodeU8(member->skinId);
        out.encodeU8(member->colorId);
        out.encodeU8(member->tarrowId);
        out.encodeVar(member->cloudId);
        out.encodeU8(Utils::encodePlatformId(member->platformId));
        out.encodeVar(member->platformUserId);
        out.encodeVar(member->platformUserName);
    }
    remote(this, &LobbyService::lobbyUpdate, out.data).toAll();
}

void LobbyService::lobbyUpdate(Bytes list) {
    // A client that is still choosing its Tarrows keeps its own players, which the host doesn't know yet.
    bool isChoosing = Network->localConnectionState == NetworkService::DEVICE_SELECTION_CLIENT_ONLY;
    // Keeps the old members for comparison, as the next line removes them from the list.
    auto before = members;
    std::erase_if(members, [=](auto& member) { return !isChoosing || member->peerId != net().ownId(); });
    auto in = PackedByteStream::fromBytes(std::move(list));
    while (in.isNotFinished()) {
        // A new object even for a known player, so a pointer kept from an earlier list doesn't see
        // the new values.
        auto member = std::make_shared<Member>();
        member->peerId = int(in.decodeU32());
        member->playerId = in.decodeU8();
        member->teamId = in.decodeU8();
        member->deviceId = in.decodeS8();
        member->skinId = in.decodeU8();
        member->colorId = in.decodeU8();
        member->tarrowId = in.decodeU8();
        // Reading into variables fixes the order of the reads. As arguments of one call they could
        // be evaluated in any order and mix up the fields.
        auto cloudId = in.decodeVar().text(), platformId = Utils::decodePlatformId(in.decodeU8()),
             userId = in.decodeVar().text(), userName = in.decodeVar().text();
        tellWhoItIs(*member, cloudId, platformId, userId, userName);
        if (!in.ok()) break; // keep the members read so far
        members.push_back(member);
        // The host gives a player another device when the last one is unplugged.
        auto old = firstOf(before, [&](Member& other) {
            // The device is left out of the comparison because it is the value that may differ.
            return other.peerId == member->peerId && other.playerId == member->playerId;
        });
        if (old && old->deviceId != member->deviceId)
            memberDeviceUpdated(member->peerId, old->deviceId, member->deviceId);
        tellLoadout(*member);
    }
}

// ---- recent players, a list that consoles keep ----

void LobbyService::onReady() { setFraming(bool(BuildCustomization->hasFeature("recent_player_update"))); }
void LobbyService::frame(double dt) {
    timeSinceLastRecentPlayerUpdate += dt;
    if (timeSinceLastRecentPlayerUpdate <= SECONDS_BETWEEN_RECENT_PLAYER_UPDATES) return;
    timeSinceLastRecentPlayerUpdate = 0;
    // A copy again, as handlers may change the list. Players of this machine are left out, and so
    // are those of other platforms, whose user ids belong to another system.
    for (auto& member : std::vector(members))
        if (member->peerId != net().ownId() && member->platformId == Platform->getPlatformId())
            recentPlayer(member->platformUserId);
}

// Both dictionaries have the player number as key, so the entries of one player can be matched:
// player 2 has its user id under 2 in the first and its platform under 2 in the second.
Dict LobbyService::serializePlatformInfo() const {
    Dict userIds, platformIds;
    for (auto& member : members) {
        userIds.set(member->playerId, member->platformUserId);
        platformIds.set(member->playerId, member->platformId);
    }
    return {{"player_id_to_platform_user_id", userIds}, {"player_id_to_platform_id", platformIds}};
}
