// The platform of a desktop without a store. The player has a random id, but no name. Achievements and
// statistics are stored in the player's folder.
#pragma once
#include "engine/io/SharedRecord.h"
#include "systems/platform/PlatformFacade.h"

class PlatformFacadeDummy : public PlatformFacade {
    NODE(PlatformFacadeDummy, PlatformFacade)
public:
    void init() override; // before this, no file is read or written

    std::string getUsername() const override { return ""; }
    std::string getUserId() const override { return platformUserId.empty() ? "3141596" : platformUserId; }
    std::string getPlatformId() const override { return "dummy"; }
    std::string getFriendPersonaName(int64_t) const override { return "Other User(Dummy)"; }
    void openWebPage(Id address) override;

    Dict getAchievement(Id name) override;
    bool unlockAchievement(Id name) override;
    bool setStat(Id name, int64_t value) override;
    int64_t getStat(Id name) override { return stats.get(name).whole(); }
    bool storeStats() override;
    void resetAllStatsAndAchievements() override;

    void loginToCloud() override;
    LobbyAccess getCloudLobbyAccessPolicy() const override { return LobbyAccess::LOBBY_PUBLIC; }
    void joinLobby(Id connection) override;
    void findLobbies() override;

private:
    void readUserId(const std::string& file);
    void readProgress();

    std::string platformUserId;
    SharedRecord progress;
    bool isOpen = false; // true once `init` has read the files
    Dict achieved, stats;
};
