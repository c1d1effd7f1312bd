// What the game asks of a store or system: users, achievements, lobbies, web pages and the login to the
// online services. Each platform overrides what it supports; the answers here are those of a system that has
// none of this.
#pragma once
#include "engine/scene/Node.h"

class PlatformFacade : public Node {
    NODE(PlatformFacade, Node)
public:
    using Id = const std::string&;
    using Answer = std::function<void(bool)>;
    enum class LobbyAccess : uint8_t { LOBBY_PRIVATE, LOBBY_PUBLIC };

    virtual void init() {}

    // ---- users; on some platforms each input device has its own ----
    virtual std::string getUsername() const { return ""; }
    virtual std::string getUserId() const { return ""; }
    virtual std::string getUsernamePerDeviceId(int) const { return ""; }
    virtual std::string getUserIdPerDeviceId(int) const { return ""; }
    virtual std::string getPlatformId() const { return ""; }
    virtual std::string getFriendPersonaName(int64_t) const { return ""; }
    virtual void showPlayerProfileCard(Id) {}

    // ---- what players are allowed to do: `answer` is called before these return ----
    virtual void checkOnlinePrivilege(const Answer& answer) { answer(true); }
    virtual void checkCrossplayPrivilege(const Answer& answer) { answer(false); }
    virtual bool isCrossplayEnabled() const { return false; }
    virtual bool isNetworkAvailable() const { return true; }

    // ---- the system around the game ----
    virtual bool runningOnHandheldDevice() const { return false; }
    virtual void openWebPage(Id) {}
    virtual void connectToOverlayToggled(const Answer&) {}
    virtual void showInviteUi() {}

    // ---- achievements and statistics; `false` means that a call has failed ----
    virtual Dict getAchievement(Id) { return {}; } // fields: "ret", true if it could be read; "achieved"
    virtual bool unlockAchievement(Id) { return false; }
    virtual bool setStat(Id, int64_t) { return false; }
    virtual int64_t getStat(Id) { return 0; }
    virtual bool storeStats() { return false; }
    virtual void requestUserStats() {}
    virtual void resetAllStatsAndAchievements() {}

    // ---- leaderboards of earlier seasons, which the stores kept ----
    virtual bool hasLegacyLeaderboards() const { return false; }
    virtual void findLegacyLeaderboard(Id) {}
    virtual void setLegacyLeaderboardDetailsMax(int) {}
    virtual void downloadLegacyLeaderboardEntries(int, int, int, int64_t) {}

    // ---- online services and lobbies: answers are signals of PlatformService ----
    virtual void loginToCloud() {}
    virtual LobbyAccess getCloudLobbyAccessPolicy() const { return LobbyAccess::LOBBY_PRIVATE; }
    virtual bool canCreatePlatformLobby() const { return false; }
    virtual void createPlatformLobby() {}
    virtual void createCrossplayLobby(Id) {}
    virtual void joinLobby(Id) {}
    virtual void findLobbies() {}
    virtual void leaveLobby() {}
};
