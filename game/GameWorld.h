// The state of the game that is neither a property nor part of a scene: build switches, what the player
// has unlocked, and the run that is going on.
#pragma once
#include "engine/scene/Service.h"
#include "systems/Const.h"
#include "systems/data/KeyTable.h"
#include "systems/data/Upgrade.h"
#include <map>

struct Loadout;
struct LevelStartData;
using Tally = std::map<std::string, double, std::less<>>;

class GameWorldService : public Node {
    NODE(GameWorldService, Node)
public:
    static constexpr int TILE_SIZE = 24, HALF_TILE_SIZE = 12, HALF_TILE_DIAGONAL = 17;

    Signal<std::string, std::string, std::string> upgradeBought, upgradeError; // id, team, player
    Signal<std::string, std::string> upgradeAdded;                             // id, team
    Signal<> chamberIdsReceived, savegame_loaded;

    // ---- switches of the build and of its developers, set at start-up ----
    Const::BUILD_TYPE buildType = Const::FULL;
    bool devMode = false, devModeActivated = false; // the second stays once the first was on
    bool qaOptions = false, unlockAllButton = false, resetBetweenRuns = false;
    bool forceBattleAmbienceEnabled = false, runCheatDetection = true;
    bool useRandomPort = false, forcePlayfab = false, dataDebug = false;
    std::string fixedIpJoin, version, version_sha;
    Dict devState; // "dev.txt"

    // ---- what the player has reached, kept in the meta-progress file ----
    Ids unlockedElements, unlockableElements, unlockedPets, unlockablePets, unlockedRunModifiers;
    std::map<std::string, Ids> unlockedSkins; // by Tarrow
    Ids unlockedAssignments, unlockedRewards;
    std::map<std::string, int> assignmentProgress;
    std::map<std::string, int> assignmentRewardStatus; // 0 locked, 1 bought, 2 bought and on
    std::map<std::string, Ids> usedAssigmentsGadgets;
    std::map<std::string, int> lastChosenAssignmentDifficulty;
    int lastUploadedAssignmentScore = -1;
    std::map<std::string, std::shared_ptr<Loadout>> lastLoadoutsByMode, clientLastLoadoutsByMode;
    int runCount = 0, currentMusicIndex = 0;
    Ids lastWorldIds;
    std::string lastLeaderboardSection = "friends", lastLeaderboardMultiplayer = "singleplayer",
                lastHostMode = "online";
    std::string ostTarrowId = "tarrow1", gadgetToKeep;
    bool keptGadgetUsed = false;
    bool useCustomCaveOrderSetting = false, useCustomGadgetOrderSetting = false,
         useCustomSupplementOrderSetting = false;
    bool useCustomCaveOrder = false, useCustomGadgetOrder = false,
         useCustomSupplementOrder = false; // in this run
    Ids customCaveOrder, customGadgetOrder, customSupplementOrder;
    double goalCameraZoomLoadout = 4;
    bool figuredOutMovementInLoadout = false;
    std::map<std::string, int> tutorialStages;

    // ---- the run ----
    KeyTable<UpgradeRecord> upgrades; // available and added ones, by the id with its owner
    Ids upgradeLimits, boughtUpgrades, lockedUpgrades, availableTechSlots;
    bool _clientUpgradePending = false;
    std::map<std::string, Ids> addedGadgetIds; // by team, in the order in which they were placed
    std::map<Vec2i, int> chamberCoordToId;
    std::map<std::string, Value, std::less<>> runStats; // "team1.monsters_killed"
    bool clientRunStatsSet = false;
    Tally achievementStats;                                                                 // "player1.tiles"
    std::map<std::string, Tally> trackedDamageDealtByTeamId, trackedDamageReceivedByTeamId; // by source
    double runTime = 0, cycleSpeed = 1, additionalRunWeight = 0;
    bool paused = false, won = false, lost = false, gameover = false;
    bool runStarted = false; // waves wait for it
    int musicCountdown = 1, loadCount = 0;
    Ids newSkinsToUnlock, runModifiersToUnlock;
    std::string runId, sessionId;

    // ---- of this session alone ----
    bool autoMoveCameraInMineView = true;
    std::string lastViewedOptionsCategory;
    bool isHalloween = false, isAprilFools = false, isLunarNewYear = false, isChristmas = false;
    bool notifyKeybindingsReset = false, notifyDamagedMetaFile = false, notifyAllMetaFileDamaged = false;

    // ---- the start of a run ----
    void prepareCleanData(const LevelStartData* startData = nullptr); // without one for Level's loadout
    void prepareLevelStart(LevelStartData& startData); // on the host, before the mine is made
    void levelInitialized();                           // on every peer, once the level stands
    std::string getNextRandomWorldId();

    void init() {}
    void handleVersionChange() {}
    bool canAfford(const std::vector<std::pair<std::string, int>>& costs, std::string_view teamId) const;
    void setShowMouse(bool show);
};

inline Service<GameWorldService> GameWorld;
