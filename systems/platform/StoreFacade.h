// The platform for all stores: uses the store's names, achievements and lobbies of friends. When a player
// accepts an invitation, it ends the present game and joins the lobby.
#pragma once
#include "engine/scene/Task.h"
#include "systems/platform/PlatformFacade.h"
#include "systems/platform/StoreClient.h"

// Keeps the user and the record in memory after `init`, so most questions about them are answered
// without asking the store again.
class StoreFacade : public PlatformFacade {
    NODE(StoreFacade, PlatformFacade)
public:
    // Must be set before `init` and the first frame, as both use it directly.
    std::unique_ptr<StoreClient> API;

    void init() override;
    // The store's signals are sent from here, so an accepted invitation is handled within a frame.
    void frame(double) override { API->dispatch(); }
    std::string getUsername() const override { return user.name; }
    std::string getUserId() const override { return std::to_string(user.id); }
    std::string getPlatformId() const override { return "steam"; }
    std::string getFriendPersonaName(int64_t id) const override;
    void openWebPage(Id address) override;
    bool runningOnHandheldDevice() const override { return API->isHandheld(); }
    void connectToOverlayToggled(const Answer& toggled) override {
        API->overlayToggled.connect(this, toggled);
    }

    Dict getAchievement(Id name) override;
    bool unlockAchievement(Id name) override;
    bool setStat(Id name, int64_t value) override;
    int64_t getStat(Id name) override { return record.get("stats").dict().get(name).whole(); }
    // Hands over the whole record. `unlockAchievement` and `setStat` change it only in memory, so
    // their changes last only if this is called afterwards.
    bool storeStats() override { return API->keepRecord(record); }
    void resetAllStatsAndAchievements() override;

    bool hasLegacyLeaderboards() const override { return true; }
    void findLegacyLeaderboard(Id board) override;
    void downloadLegacyLeaderboardEntries(int start, int end, int kind, int64_t board) override;

    void loginToCloud() override;
    bool canCreatePlatformLobby() const override { return true; }
    void createPlatformLobby() override;
    void createCrossplayLobby(Id connection) override;
    void joinLobby(Id id) override;
    void findLobbies() override;
    void leaveLobby() override;
    static std::string getLobbyJoinResponseMessage(int code);

private:
    // Returns false if the store gives no lobby.
    bool openLobby(const std::string& connection);
    void set(const char* part, Id name, const Value& value);
    Task follow(int64_t lobby); // joins the lobby of an accepted invitation

    StoreClient::User user;
    // Has two parts, "achievements" and "stats", each with the id as its key.
    Dict record;
    // -1: none. Set by `openLobby` and `joinLobby`, cleared by `leaveLobby`.
    int64_t activeLobbyId = -1;
};
