// The game's state outside of properties and scenes: build switches, the player's unlocks, and the present
// run. RunUpgrades has what teams and players have bought.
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

    // ---- switches for builds and developers, set at the start ----
    Const::BUILD_TYPE buildType = Const::FULL;
    bool devMode = false, devModeActivated = false; // devModeActivated: devMode was on at some time
    bool qaOptions = false, unlockAllButton = false, resetBetweenRuns = false;
    bool forceBattleAmbienceEnabled = false, runCheatDetection = true;
    bool useRandomPort = false, forceCloud = false, dataDebug = false;
    std::string fixedIpJoin, version, versionSha;
    Dict devState; // content of the developer's file dev.txt

    // ---- the start of the program ----
    void init();
    void handleVersionChange(); // updates progress from an older version, see Migration.cpp
    void upgradeProgressionFrom3To4();
    void sanitizeMetaState(); // removes ids from the progress that no longer exist in the game
    void resetTutorials();
    struct Day {
        int month, day;
    };
    static Day today();
    void updateSeasonalEvents(Day day = today());

    // ---- unlocking, see Unlocking.cpp; Progress has what the player has unlocked ----
    Ids unlockableElements, unlockablePets; // can be unlocked by this run
    Ids unlockedAssignments, unlockedRewards;
    std::map<std::string, int> tutorialStages;
    Unlocks* unlocks = nullptr; // what the host's player has unlocked, known on every peer
    bool isUnlocked(Text id) const { return holds(unlockedElements, id); }
    std::string unlockElement(const std::string& id); // "" if it was unlocked before
    void unlockSkin(const std::string& tarrowId, const std::string& skinId);
    void unlockPet(const std::string& id);
    void unlockAssignment(const std::string& id);
    void unlockReward(const std::string& id);
    void unlockEverything();
    void grantContent();               // unlocks what all players have from the start
    int getAssignmentProgress() const; // number of badges
    void setAssignmentRewardStatus(const std::string& id, int status);
    void addUnlockableElementIfOk(const std::string& id);
    void prepareUnlockables();                        // chooses what this loadout can unlock
    static std::string nextUnlock(Text id);           // the next land or mine; "" after the last
    static bool isInGame(const std::string& element); // whether the game has the files for it
    bool getFiguredOutMovementInLoadout();

    // ---- the last loadouts; keys: "last", the id of a mode, or a variant of prestige ----
    std::map<std::string, std::shared_ptr<Loadout>> clientLastLoadoutsByMode;
    void setLastLoadoutsByMode(const std::string& id, const std::shared_ptr<Loadout>& loadout);
    std::shared_ptr<Loadout> getLastLoadoutsByMode(const std::string& id) const; // nullptr if there is none
    bool hasLastLoadoutsByMode(const std::string& id) const;
    // Takes over the orders that a player has set for caves, gadgets and supplements. A client uses those of
    // the host, and gets its own back after the session.
    void deserializeCustomSettings(const Dict& data);
    Dict ownCustomSettings;    // a client's own orders while it uses the host's
    struct AdditionalGadgets { // gadgets that players may bring to an assignment
        bool isMissingGadgets = false;
        Ids gadgets, availableGadgets;
    };
    AdditionalGadgets getPossibleAdditionalGadgets(int openerIndex, const std::string& teamId,
                                                   const Ids& limits = {}) const;

    // ---- the run ----
    std::map<Vec2i, int> chamberCoordToId;
    // The keys of both kinds of statistics begin with an owner: "team1.monsters_killed", "player1.tiles".
    std::map<std::string, Value, std::less<>> runStats;
    bool clientRunStatsSet = false;
    std::map<std::string, double, std::less<>> achievementStats;
    std::map<std::string, Tally> trackedDamageDealtByTeamId, trackedDamageReceivedByTeamId; // sums by source
    double runTime = 0, cycleSpeed = 1, additionalRunWeight = 0;
    bool paused = false, won = false, lost = false, gameover = false;
    bool runStarted = false; // no waves come before this is true
    int musicCountdown = 1, loadCount = 0;
    Ids newSkinsToUnlock, runModifiersToUnlock;
    std::string runId, sessionId;
    Signal<> chamberIdsReceived, savegameLoaded;

    // ---- a run starts: RunStart.cpp, Preparation.cpp ----
    // Resets the run's data for the teams of `startData`; without it, for those of Level->loadout.
    void prepareCleanData(const LevelStartData* startData = nullptr);
    void prepareLevelStart(LevelStartData& startData); // on the host, before the mine is generated
    void prepareRegularLevelStart(LevelStartData& startData);
    void prepareWorldModifiers(LevelStartData& startData);
    void levelInitialized(); // on all peers, once everything is in the level
    std::string getNextRandomWorldId();

    // ---- while it runs, and its end: RunState.cpp ----
    void handleGameWon(const Dict& backendData = {});
    void handleGameLost(Dict backendData = {});
    bool canPauseGame() const; // true in single player only
    void pause(bool serverForce = false);
    void unpause();
    bool softPaused(const std::string& teamId); // true in a battle, a pause and at the end: nothing recharges
    double getTimeBetweenWaves(const std::string& teamId);
    void incrementRunStat(Text type, const std::string& teamId, const Value& amount = 1);
    void incrementAchievementStat(Text type, const std::string& playerId, double amount = 1);
    bool isPetUnlockable() const;

    // ---- kind of game ----
    bool isCoop() const;
    bool isSplitScreen() const;
    bool isCrossplayEnabled() const;
    bool isAllowOnlineMultiplayer() const;
    bool isCurrentStageLevelStage() const;

    // ---- helpers for screens ----
    void setShowMouse(bool showMouse = true);
    static std::string iconify(Text text); // replaces "[iron]" by the icon of iron
    std::string getVersionPrint() const;
    std::string getMajorVersion() const;
    void requestActionClone(Node* glyph) const; // adds the keyboard's key to the picture of a mouse button

    // ---- remembered only until the program ends ----
    bool autoMoveCameraInMineView = true;
    std::string lastViewedOptionsCategory;
    bool isHalloween = false, isAprilFools = false, isLunarNewYear = false, isChristmas = false;
    bool notifyKeybindingsReset = false, notifyDamagedMetaFile = false, notifyAllMetaFileDamaged = false;

    // ---- data for clients, see UpgradeTransfer.cpp ----
    Dict getUpgradeData() const;
    void setUpgradeData(const Dict& upgradeData);
    static List encodePropertyChanges(const std::vector<PropertyChange>& changes);
    static std::vector<PropertyChange> decodePropertyChanges(const List& sourcesAndValues);
    void registerChamberId(Vec2i coord, int id) { chamberCoordToId[coord] = id; }
    Dict getChamberIds() const;
    void setChamberIds(const Dict& chamberIds);
    Bytes runStatsToBytes() const;
    bool runStatsFromBytes(const Bytes& bytes); // false if damaged: then nothing has changed

    void onBuilt() override;
    void frame(double dt) override;

private:
    void prepareMode(LevelStartData& startData);

    std::map<std::string, bool, std::less<>> softPauseCached; // softPaused by team, only for this frame
    std::map<std::string, double> cachedTimeBetweenWaves;
};

inline Service<GameWorldService> GameWorld;
