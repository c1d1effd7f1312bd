// The state of the game that is neither a property nor part of a scene: build switches, what the player has
// unlocked, and the run that is going on. What the run's teams and players have bought stands in RunUpgrades.
#pragma once
#include "engine/scene/Service.h"
#include "game/Progress.h"
#include "game/RunUpgrades.h"
#include "game/Tally.h"
#include "game/Unlocks.h"
#include "systems/Const.h"

struct LevelStartData;

class GameWorldService : public RunUpgrades, public Progress {
    NODE(GameWorldService, RunUpgrades)
public:
    static constexpr int TILE_SIZE = 24, HALF_TILE_SIZE = 12, HALF_TILE_DIAGONAL = 17;

    // ---- switches of the build and of its developers, set at start-up ----
    Const::BUILD_TYPE buildType = Const::FULL;
    bool devMode = false, devModeActivated = false; // the second stays once the first was on
    bool qaOptions = false, unlockAllButton = false, resetBetweenRuns = false;
    bool forceBattleAmbienceEnabled = false, runCheatDetection = true;
    bool useRandomPort = false, forceCloud = false, dataDebug = false;
    std::string fixedIpJoin, version, version_sha;
    Dict devState; // "dev.txt"

    // ---- the program starts ----
    void init();
    void handleVersionChange(); // since the last start, see Migration.cpp
    void upgrade_progression_from_3_to_4();
    void sanitizeMetaState(); // drops what the game no longer knows
    void resetTutorials();
    struct Day {
        int month, day;
    };
    static Day today();
    void updateSeasonalEvents(Day day = today());

    // ---- what the player has reached: the rules, see Unlocking.cpp; the rest stands in Progress ----
    Ids unlockableElements, unlockablePets; // by this run
    Ids unlockedAssignments, unlockedRewards;
    std::map<std::string, int> tutorialStages;
    Unlocks* unlocks = nullptr; // the same questions on host and client
    bool isUnlocked(Text id) const { return holds(unlockedElements, id); }
    std::string unlockElement(const std::string& id); // "" if it was
    void unlockSkin(const std::string& tarrowId, const std::string& skinId);
    void unlockPet(const std::string& id);
    void unlockAssignment(const std::string& id);
    void unlockReward(const std::string& id);
    void unlockEverything();
    void grantContent();               // what every player has
    int getAssignmentProgress() const; // badges
    void setAssignmentRewardStatus(const std::string& id, int status);
    void addUnlockableElementIfOk(const std::string& id);
    void prepareUnlockables();                        // by the loadout; each call draws anew
    static std::string nextUnlock(Text id);           // land or mine; "" behind the last
    static bool isInGame(const std::string& element); // it has its record, scene or plan
    bool getFiguredOutMovementInLoadout();

    // ---- loadouts from run to run: "last", a mode, or a variant of prestige ----
    std::map<std::string, std::shared_ptr<Loadout>> clientLastLoadoutsByMode;
    void setLastLoadoutsByMode(const std::string& id, const std::shared_ptr<Loadout>& loadout);
    std::shared_ptr<Loadout> getLastLoadoutsByMode(const std::string& id) const; // none if there is none
    bool hasLastLoadoutsByMode(const std::string& id) const;
    void deserializeCustomSettings(const Dict& data); // a client keeps its own for later runs
    Dict ownCustomSettings;                           // on a client that has the host's
    struct AdditionalGadgets { // for an assignment: all that are unlocked, and those that find a free place
        bool is_missing_gadgets = false;
        Ids gadgets, available_gadgets;
    };
    AdditionalGadgets getPossibleAdditionalGadgets(int openerIndex, const std::string& teamId,
                                                   const Ids& limits = {}) const;

    // ---- the run ----
    std::map<Vec2i, int> chamberCoordToId;
    std::map<std::string, Value, std::less<>> runStats; // "team1.monsters_killed"
    bool clientRunStatsSet = false;
    std::map<std::string, double, std::less<>> achievementStats;                            // "player1.tiles"
    std::map<std::string, Tally> trackedDamageDealtByTeamId, trackedDamageReceivedByTeamId; // by source
    double runTime = 0, cycleSpeed = 1, additionalRunWeight = 0;
    bool paused = false, won = false, lost = false, gameover = false;
    bool runStarted = false; // waves wait for it
    int musicCountdown = 1, loadCount = 0;
    Ids newSkinsToUnlock, runModifiersToUnlock;
    std::string runId, sessionId;
    Signal<> chamberIdsReceived, savegame_loaded;

    // ---- a run starts: RunStart.cpp, Preparation.cpp ----
    void prepareCleanData(const LevelStartData* startData = nullptr); // without one for Level's loadout
    void prepareLevelStart(LevelStartData& startData);                // on the host, before the mine is made
    void levelInitialized();                                          // on every peer, once the level stands
    std::string getNextRandomWorldId();

    // ---- while it runs, and its end: RunState.cpp ----
    void handleGameWon(const Dict& backendData = {});
    void handleGameLost(Dict backendData = {});
    bool can_pause_game() const; // alone on this machine
    void pause(bool server_force = false);
    void unpause();
    bool softPaused(const std::string& teamId); // the mining side stands still: battle, pause or the end
    double getTimeBetweenWaves(const std::string& teamId);
    void incrementRunStat(Text type, const std::string& teamId, const Value& amount = 1);
    void incrementAchievementStat(Text type, const std::string& playerId, double amount = 1);
    bool isPetUnlockable() const;

    // ---- how we play ----
    bool is_coop() const;
    bool isSplitScreen() const;
    bool is_crossplay_enabled() const;
    bool is_allowOnlineMultiplayer() const;
    bool is_current_stage_level_stage() const;

    // ---- what screens ask ----
    void setShowMouse(bool showMouse = true);
    static std::string iconify(Text text); // "5 [iron]" with the picture of iron
    std::string getVersionPrint() const;
    std::string getMajorVersion() const;
    void requestActionClone(Node* glyph) const; // a second one beside it that always shows the key

    // ---- of this session alone ----
    bool autoMoveCameraInMineView = true;
    std::string lastViewedOptionsCategory;
    bool isHalloween = false, isAprilFools = false, isLunarNewYear = false, isChristmas = false;
    bool notifyKeybindingsReset = false, notifyDamagedMetaFile = false, notifyAllMetaFileDamaged = false;

    // ---- what clients get copies of, see UpgradeTransfer.cpp ----
    Dict getUpgradeData() const;
    void setUpgradeData(const Dict& upgradeData);
    static List encode_property_changes(const std::vector<PropertyChange>& changes);
    static std::vector<PropertyChange> decode_property_changes(const List& sourcesAndValues);
    void registerChamberId(Vec2i coord, int id) { chamberCoordToId[coord] = id; }
    Dict getChamberIds() const;
    void setChamberIds(const Dict& chamberIds);
    Bytes run_stats_to_bytes() const;
    bool run_stats_from_bytes(const Bytes& bytes); // all of them or none

    void onBuilt() override;
    void frame(double dt) override;

private:
    void prepareMode(LevelStartData& startData);
    void prepareRegularLevelStart(LevelStartData& startData);
    void prepareAssignment(LevelStartData& startData);
    void preparePrestige(LevelStartData& startData);
    void prepareWorldModifiers(LevelStartData& startData);

    std::map<std::string, bool, std::less<>> softPauseCached; // by team, for this frame
    std::map<std::string, double> cachedTimeBetweenWaves;
};

inline Service<GameWorldService> GameWorld;
