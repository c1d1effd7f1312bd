// The store or system that the game runs on. Calls are passed to a facade, one class for each platform.
#pragma once
#include "engine/scene/Service.h"
#include "systems/platform/PlatformFacade.h"

class PlatformService : public Node {
    NODE(PlatformService, Node)
public:
    using Id = PlatformFacade::Id;
    using Answer = PlatformFacade::Answer;

    PlatformFacade* facade = nullptr; // exists from onBuilt on, but stores nothing before `init`
    void init(bool useStoreWhileDeveloping);
    void setFacade(PlatformFacade* facade);

    // ---- lobbies: lobbyFound follows lobbySearchComplete, once for each lobby ----
    Signal<Dict> lobbyFound; // "id", "name", sometimes "version"
    Signal<> lobbySearchComplete, lobbySearchError;
    Signal<std::string> crossplayLobbyJoined; // sent with the connection text of the lobby
    Signal<std::string> joinLobbyFailed;      // sent with the reason

    // ---- who plays ----
    std::string getUsername() const { return facade->getUsername(); }
    std::string getUserId() const { return facade->getUserId(); }
    std::string getUsernamePerDeviceId(int device) const {
        return facade->getUsernamePerDeviceId(indexOf(device));
    }
    std::string getUserIdPerDeviceId(int device) const {
        return facade->getUserIdPerDeviceId(indexOf(device));
    }
    std::string getPlatformId() const { return facade->getPlatformId(); }
    std::string getFriendPersonaName(int64_t user) const { return facade->getFriendPersonaName(user); }
    void showPlayerProfileCard(Id user) const { facade->showPlayerProfileCard(user); }

    // ---- what players are allowed to do ----
    void checkOnlinePrivilege(const Answer& answer) const { facade->checkOnlinePrivilege(answer); }
    void checkCrossplayPrivilege(const Answer& answer) const { facade->checkCrossplayPrivilege(answer); }
    bool isCrossplayEnabled() const { return facade->isCrossplayEnabled(); }
    bool isNetworkAvailable() const { return facade->isNetworkAvailable(); }

    // ---- the system around the game ----
    bool runningOnHandheldDevice() const { return facade->runningOnHandheldDevice(); }
    void openWebPage(Id address) const { facade->openWebPage(address); }
    void connectToOverlayToggled(const Answer& toggled) const { facade->connectToOverlayToggled(toggled); }
    void showInviteUi() const { facade->showInviteUi(); }

    // ---- achievements and statistics ----
    Dict getAchievement(Id name) const { return facade->getAchievement(name); }
    bool unlockAchievement(Id name) const { return facade->unlockAchievement(name); }
    bool setStat(Id name, int64_t value) const { return facade->setStat(name, value); }
    int64_t getStat(Id name) const { return facade->getStat(name); }
    bool storeStats() const { return facade->storeStats(); }
    void requestUserStats() const { facade->requestUserStats(); }
    void resetAllStatsAndAchievements() const { facade->resetAllStatsAndAchievements(); }

    Signal<std::string> medalEarned; // id of a new achievement; the game shows it, as the stores don't

    // ---- leaderboards of earlier seasons ----
    bool hasLegacyLeaderboards() const { return facade->hasLegacyLeaderboards(); }
    void findLegacyLeaderboard(Id board) const { facade->findLegacyLeaderboard(board); }
    void setLegacyLeaderboardDetailsMax(int count) const { facade->setLegacyLeaderboardDetailsMax(count); }
    void downloadLegacyLeaderboardEntries(int start, int end, int kind = 0, int64_t board = 0) const {
        facade->downloadLegacyLeaderboardEntries(start, end, kind, board);
    }
    Signal<std::string, int64_t> legacyLeaderboardFound; // the board's name and number; 0: there is none
    Signal<int64_t, List> legacyLeaderboardLoaded;       // the board's number, and its rows

    // ---- online services and lobbies ----
    void loginToCloud() const { facade->loginToCloud(); }
    PlatformFacade::LobbyAccess getCloudLobbyAccessPolicy() const {
        return facade->getCloudLobbyAccessPolicy();
    }
    bool canCreatePlatformLobby() const { return facade->canCreatePlatformLobby(); }
    void createPlatformLobby() const { facade->createPlatformLobby(); }
    void createCrossplayLobby(Id connection) const { facade->createCrossplayLobby(connection); }
    void joinLobby(Id lobby) const { facade->joinLobby(lobby); }
    void findLobbies() const { facade->findLobbies(); }
    void leaveLobby() const { facade->leaveLobby(); }

    void onBuilt() override;
    void frame(double dt) override;

private:
    static constexpr double durationBetweenCloudLogin = 15; // seconds
    // The platform's index of a device's user: keyboard and first pad both belong to user 0.
    static int indexOf(int device) { return std::max(device - 1, 0); }
    double timeWaitingCloudLogin = 0; // seconds
};

inline Service<PlatformService> Platform;
