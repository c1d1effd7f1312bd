// All that a player keeps from run to run: the content of the progress file.
#pragma once
#include "systems/data/SaveRecord.h"
#include "systems/data/Upgrade.h"
#include <map>

struct Loadout;

struct Progress : Saveable {
    int runCount = 0, currentMusicIndex = 0;
    Ids unlockedElements, unlockedPets, unlockedRunModifiers;
    std::map<std::string, Ids> unlockedSkins;          // skins for each Tarrow
    std::map<std::string, int> assignmentProgress;     // badges for each assignment: 0 to 2
    std::map<std::string, int> assignmentRewardStatus; // values: Unlocks::RewardStatus
    std::map<std::string, Ids> usedAssigmentsGadgets;  // by assignment: gadgets that were brought last time
    // By assignment; 0: the normal difficulty, 1: the challenge.
    std::map<std::string, int> lastChosenAssignmentDifficulty;
    std::map<std::string, std::shared_ptr<Loadout>> lastLoadoutsByMode; // keys: see GameWorld.h
    int lastUploadedAssignmentScore = -1;
    Ids lastWorldIds;
    std::string lastLeaderboardSection = "friends", lastLeaderboardMultiplayer = "singleplayer",
                lastHostMode = "online";
    std::string ostTarrowId = "tarrow1", gadgetToKeep;
    bool keptGadgetUsed = false, figuredOutMovementInLoadout = false;
    double goalCameraZoomLoadout = 4;

    // ---- the order in which caves, gadgets and supplements come, if the player has chosen one ----
    // Names with `Setting`: whether the player wants this order. Without it: whether the present run uses it.
    bool useCustomCaveOrderSetting = false, useCustomGadgetOrderSetting = false,
         useCustomSupplementOrderSetting = false;
    bool useCustomCaveOrder = false, useCustomGadgetOrder = false, useCustomSupplementOrder = false;
    Ids customCaveOrder, customGadgetOrder, customSupplementOrder;
    Dict serializeCustomSettings() const; // these settings, as sent in packets
    void deserializeCustomSettings(const Dict& data);

    void keep(SaveRecord& save) override;
};
