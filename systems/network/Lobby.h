// The players of the session: a member for each input device in use on each machine. Only the host adds and
// removes members, also for clients that ask for it, and then sends the whole list to the others.
#pragma once
#include "engine/scene/Service.h"
#include <memory>

struct Member {
    int peerId = 1;
    int teamId = 1, playerId = -1, tarrowId = 1, colorId = 0, skinId = 0; // 2 for "team2", "player2" ...
    int deviceId = -2; // device at the member's machine: 0 keyboard and mouse, n + 1 pad n, -1 any
    std::string cloudId;
    std::string platformId; // "dummy", "steam" ...
    std::string platformUserId, platformUserName;
};
using MemberPtr = std::shared_ptr<Member>;

class LobbyService : public Node {
    NODE(LobbyService, Node)
public:
    std::vector<MemberPtr> members; // members in order of arrival
    // memberAdded: only sent on the peer that adds the member; the others just get the new list.
    Signal<MemberPtr> memberAdded, memberRemoved; // memberRemoved: sent while `members` still has it
    Signal<MemberPtr> memberColorUpdated;
    Signal<int, int, int> memberDeviceUpdated; // peer id, old device id, new device id
    // Sent repeatedly for each other player of the same platform, for its list of recent players.
    Signal<std::string> recentPlayer;

    // ---- finding members; nullptr if there is none ----
    MemberPtr getMember(int peerId, int deviceId) const;
    MemberPtr getMemberByPlayerId(std::string_view playerId) const; // such as "player2"
    bool canAddNewMember() const;
    int localMemberCount() const; // players at this machine
    bool hasMemberOf(int peerId) const;
    int getNextPlayerId() const;

    // ---- for all peers. All but simpleAdd must be called remotely, such as
    // remote(Lobby.get(), &LobbyService::updateColor, 2, 3).hereAndAll() ----

    // Adds a player of the calling machine. `playerId` -1: any free number.
    void simpleAdd(int deviceId, int playerId = -1);
    // Removes a player of the calling machine, which has `localTarrows` players. Without a split screen, its
    // only player stays and changes to keyboard and mouse.
    void remove(int deviceId, int localTarrows);
    // Changes the device of a player of the calling machine.
    void updateDeviceId(int oldDeviceId, int newDeviceId);
    void updateColor(int playerId, int colorId);
    void updateTeamId(int playerId, int teamId);
    void updateMember(int peerId, int deviceId, int playerId, int teamId, int tarrowId, int colorId,
                      int skinId);

    // ---- only for the host, and for a client while it selects its devices ----
    void add(int peerId, int deviceId, std::string cloudId, std::string platformId,
             std::string platformUserId, std::string platformUserName, int playerId = -1,
             bool sendUpdate = true);
    void addBulk(int peerId, std::vector<int> deviceIds, std::vector<std::string> playerIds,
                 std::string cloudId, std::string platformId, std::vector<std::string> platformUserIds,
                 std::vector<std::string> platformUserNames);
    void removeFromPeer(int peerId);
    // Called before a run that starts without the hall, such as a restarted one: adds a player for each
    // client that has none, except for clients that are still choosing their devices.
    void seatEverybody();
    void sendLobbyUpdate();
    void resetState() { members.clear(); } // clears the list on this machine only

    void onReady() override;
    void frame(double dt) override;

    // ---- for saved runs: which user played which player ----
    Dict serializePlatformInfo() const;
    Dict platformInfo, previousPlatformInfo; // users of this session, and of the loaded run

private:
    void emitMemberRemoved(int peerId, int deviceId);
    void lobbyUpdate(Bytes list);
    void clear() { resetState(); }
    void tellWhoItIs(Member& member, const std::string& cloudId, const std::string& platformId,
                     const std::string& platformUserId, const std::string& platformUserName) const;
    bool mayAdd(int peerId, const std::vector<int>& devices, const std::vector<int>& players) const;
    double timeSinceLastRecentPlayerUpdate = 0; // seconds
};

inline Service<LobbyService> Lobby;
