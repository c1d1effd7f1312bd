// The store or system that the game runs on. Calls are passed to a facade, one class for each platform.
#pragma once
#include "engine/scene/Service.h"
#include "systems/platform/PlatformFacade.h"

class PlatformService : public Node {
    NODE(PlatformService, Node)
public:
    using Id = PlatformFacade::Id;
    using Answer = PlatformFacade::Answer;

    PlatformFacade* facade = nullptr; // never nullptr; stores nothing before `init`
    void init(bool useStoreWhileDeveloping);
    void setFacade(PlatformFacade* facade);

    // ---- lobbies: lobby_found is sent after the search is complete ----
    Signal<Dict> lobby_found; // "id", "name", sometimes "version"
    Signal<> lobby_search_complete, lobby_search_error;
    Signal<std::string> crossplay_lobby_joined; // sent with the connection text of the lobby
    Signal<std::string> join_lobby_failed;      // sent with the reason

    // ---- who plays ----
    std::string get_username() const { return facade->get_username(); }
    std::string get_user_id() const { return facade->get_user_id(); }
    std::string get_username_per_device_id(int device) const {
        return facade->get_username_per_device_id(indexOf(device));
    }
    std::string get_user_id_per_device_id(int device) const {
        return facade->get_user_id_per_device_id(indexOf(device));
    }
    std::string get_platform_id() const { return facade->get_platform_id(); }
    std::string getFriendPersonaName(int64_t user) const { return facade->getFriendPersonaName(user); }
    void show_player_profile_card(Id user) const { facade->show_player_profile_card(user); }

    // ---- what players are allowed to do ----
    void check_online_privilege(const Answer& answer) const { facade->check_online_privilege(answer); }
    void check_crossplay_privilege(const Answer& answer) const { facade->check_crossplay_privilege(answer); }
    bool is_crossplay_enabled() const { return facade->is_crossplay_enabled(); }
    bool is_network_available() const { return facade->is_network_available(); }

    // ---- the system around the game ----
    bool runningOnHandheldDevice() const { return facade->runningOnHandheldDevice(); }
    void openWebPage(Id address) const { facade->openWebPage(address); }
    void connectToOverlayToggled(const Answer& toggled) const { facade->connectToOverlayToggled(toggled); }
    void show_invite_ui() const { facade->show_invite_ui(); }

    // ---- achievements and statistics ----
    Dict getAchievement(Id name) const { return facade->getAchievement(name); }
    bool unlockAchievement(Id name) const { return facade->unlockAchievement(name); }
    bool setStat(Id name, int64_t value) const { return facade->setStat(name, value); }
    int64_t getStat(Id name) const { return facade->getStat(name); }
    bool storeStats() const { return facade->storeStats(); }
    void requestUserStats() const { facade->requestUserStats(); }
    void resetAllStatsAndAchievements() const { facade->resetAllStatsAndAchievements(); }

    Signal<std::string> medal_earned; // an achievement to show, as no store does so here

    // ---- leaderboards of earlier seasons ----
    bool hasLegacyLeaderboards() const { return facade->hasLegacyLeaderboards(); }
    void findLegacyLeaderboard(Id board) const { facade->findLegacyLeaderboard(board); }
    void setLegacyLeaderboardDetailsMax(int count) const { facade->setLegacyLeaderboardDetailsMax(count); }
    void downloadLegacyLeaderboardEntries(int start, int end, int kind = 0, int64_t board = 0) const {
        facade->downloadLegacyLeaderboardEntries(start, end, kind, board);
    }
    Signal<std::string, int64_t> legacy_leaderboard_found; // name and number; 0: there is none
    Signal<int64_t, List> legacy_leaderboard_loaded;       // number and rows

    // ---- online services and lobbies ----
    void login_to_cloud() const { facade->login_to_cloud(); }
    PlatformFacade::LobbyAccess get_cloud_lobby_access_policy() const {
        return facade->get_cloud_lobby_access_policy();
    }
    bool can_create_platform_lobby() const { return facade->can_create_platform_lobby(); }
    void create_platform_lobby() const { facade->create_platform_lobby(); }
    void create_crossplay_lobby(Id connection) const { facade->create_crossplay_lobby(connection); }
    void join_lobby(Id lobby) const { facade->join_lobby(lobby); }
    void find_lobbies() const { facade->find_lobbies(); }
    void leave_lobby() const { facade->leave_lobby(); }

    void onBuilt() override;
    void frame(double dt) override;

private:
    static constexpr double duration_between_cloud_login = 15; // seconds
    // The platform's index of a device's user: keyboard and first pad both belong to user 0.
    static int indexOf(int device) { return std::max(device - 1, 0); }
    double time_waiting_cloud_login = 0; // seconds
};

inline Service<PlatformService> Platform;
