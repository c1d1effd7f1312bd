// The platform of a desktop without a store. The player's name is a random number; achievements and
// statistics are stored in the player's folder.
#pragma once
#include "systems/platform/PlatformFacade.h"

class PlatformFacadeDummy : public PlatformFacade {
    NODE(PlatformFacadeDummy, PlatformFacade)
public:
    void init() override; // before this, no file is read or written

    std::string get_username() const override { return ""; }
    std::string get_user_id() const override {
        return platform_user_id.empty() ? "3141596" : platform_user_id;
    }
    std::string get_platform_id() const override { return "dummy"; }
    std::string getFriendPersonaName(int64_t) const override { return "Other User(Dummy)"; }
    void openWebPage(Id address) override;

    Dict getAchievement(Id name) override;
    bool unlockAchievement(Id name) override;
    bool setStat(Id name, int64_t value) override;
    int64_t getStat(Id name) override { return stats.get(name).whole(); }
    bool storeStats() override;
    void resetAllStatsAndAchievements() override;

    void login_to_cloud() override;
    LobbyAccess get_cloud_lobby_access_policy() const override { return LobbyAccess::LOBBY_PUBLIC; }
    void join_lobby(Id connection) override;
    void find_lobbies() override;

private:
    void readUserId(const std::string& file);
    void readProgress();

    std::string platform_user_id, progressFile;
    Dict achieved, stats;
};
