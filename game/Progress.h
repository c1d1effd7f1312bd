// What a player has reached and chosen, from run to run: the whole content of the progress file.
#pragma once
#include "systems/data/SaveRecord.h"
#include "systems/data/Upgrade.h"
#include <map>

struct Loadout;

struct Progress : Saveable {
    int runCount = 0, currentMusicIndex = 0;
    Ids unlockedElements, unlockedPets, unlockedRunModifiers;
    std::map<std::string, Ids> unlockedSkins;                  // by Tarrow
    std::map<std::string, int> assignmentProgress;             // badges: 0 to 2
    std::map<std::string, int> assignmentRewardStatus;         // by the numbers of Unlocks::RewardStatus
    std::map<std::string, Ids> usedAssigmentsGadgets;          // taken along last time
    std::map<std::string, int> lastChosenAssignmentDifficulty; // 1: the challenge
    std::map<std::string, std::shared_ptr<Loadout>> lastLoadoutsByMode; // see setLastLoadoutsByMode
    int lastUploadedAssignmentScore = -1;
    Ids lastWorldIds;
    std::string lastLeaderboardSection = "friends", lastLeaderboardMultiplayer = "singleplayer",
                lastHostMode = "online";
    std::string ostTarrowId = "tarrow1", gadgetToKeep;
    bool keptGadgetUsed = false, figuredOutMovementInLoadout = false;
    double goalCameraZoomLoadout = 4;

    // ---- orders of what the mine holds: wanted, and whether this run has them ----
    bool useCustomCaveOrderSetting = false, useCustomGadgetOrderSetting = false,
         useCustomSupplementOrderSetting = false;
    bool useCustomCaveOrder = false, useCustomGadgetOrder = false, useCustomSupplementOrder = false;
    Ids customCaveOrder, customGadgetOrder, customSupplementOrder;
    Dict serializeCustomSettings() const; // for peers
    void deserializeCustomSettings(const Dict& data);

    void keep(SaveRecord& save) override;
};
