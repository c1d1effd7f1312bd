/*
 * Moves a player's lasting progress between its fields and two kinds of Dict. For the progress
 * file, one chain of save calls serves both directions, so writing and reading share the same
 * keys. Loadouts take a detour through a Dict of their own. The custom orders also travel in
 * packets, and there two tables of names and fields drive both directions.
 */
#include "game/Progress.h"
#include "game/loadout/Loadout.h"

// The texts are the keys of stored files: misspelt ones have to stay.
void Progress::keep(SaveRecord& save) {
    // Filled here for writing. When a file is read, the loop at the end builds the loadouts from
    // what this Dict then holds.
    Dict loadouts;
    for (auto& [id, loadout] : lastLoadoutsByMode) loadouts.set(id, loadout->serialize());
    bool hasOrderNow = useCustomSupplementOrder; // saved, but ignored when a file is read
    save("runCount", runCount)("currentMusicIndex", currentMusicIndex);
    save("unlockedElements", unlockedElements)("unlockedPets", unlockedPets)("unlockedSkins", unlockedSkins);
    save("unlockedRunModifiers", unlockedRunModifiers)("gadgetToKeep", gadgetToKeep);
    save("customGadgetOrder", customGadgetOrder)("customCaveOrder", customCaveOrder);
    save("useCustomGadgetOrderSetting", useCustomGadgetOrderSetting);
    save("useCustomCaveOrderSetting", useCustomCaveOrderSetting);
    save("goalCameraZoomLoadout", goalCameraZoomLoadout);
    save("useCustomSupplementOrderSetting", useCustomSupplementOrderSetting);
    save("useCustomSupplementOrder", hasOrderNow)("customSupplementOrder", customSupplementOrder);
    save("assignmentProgress", assignmentProgress)("lastLeaderboardSection", lastLeaderboardSection);
    save("lastLeaderboardMultiplayer", lastLeaderboardMultiplayer)("lastHostMode", lastHostMode);
    save("lastWorldIds", lastWorldIds)("keptGadgetUsed", keptGadgetUsed)("lastLoadoutsByMode", loadouts);
    save("ostTarrowId", ostTarrowId)("usedAssigmentsGadgets", usedAssigmentsGadgets);
    save("assignmentRewardStatus", assignmentRewardStatus);
    save("lastChosenAssignmentDifficulty", lastChosenAssignmentDifficulty);
    save("lastUploadedAssignmentScore", lastUploadedAssignmentScore);
    save("figuredOutMovementInLoadout", figuredOutMovementInLoadout);
    // Writing ends here: the steps below would replace the live loadouts by copies.
    if (!save.isReading()) return;
    lastLoadoutsByMode.clear();
    for (auto& [id, record] : loadouts) {
        // A new object for each mode, so whoever still holds a pointer to an old loadout sees no
        // change in it.
        auto& loadout = lastLoadoutsByMode[id.text()] = std::make_shared<Loadout>();
        loadout->deserialize(record.dict());
    }
}

// ---- custom orders, as the host sends them to its clients ----

namespace {
// Sender and receiver both loop over this table, so a new switch needs just one row here.
constexpr std::pair<const char*, bool Progress::*> SWITCHES[] = {
    {"useCustomCaveOrderSetting", &Progress::useCustomCaveOrderSetting},
    {"useCustomCaveOrder", &Progress::useCustomCaveOrder},
    {"useCustomGadgetOrderSetting", &Progress::useCustomGadgetOrderSetting},
    {"useCustomGadgetOrder", &Progress::useCustomGadgetOrder},
    {"useCustomSupplementOrderSetting", &Progress::useCustomSupplementOrderSetting},
    {"useCustomSupplementOrder", &Progress::useCustomSupplementOrder}};
constexpr std::pair<const char*, Ids Progress::*> ORDERS[] = {
    {"customCaveOrder", &Progress::customCaveOrder},
    {"customGadgetOrder", &Progress::customGadgetOrder},
    {"customSupplementOrder", &Progress::customSupplementOrder}};
} // namespace

Dict Progress::serializeCustomSettings() const {
    Dict all;
    for (auto& [name, field] : SWITCHES) all.set(name, this->*field);
    for (auto& [name, field] : ORDERS) all.set(name, this->*field);
    return all;
}
// The present value is the fallback for each key: an empty Dict changes nothing, and progressText
// relies on this when no own settings were set aside.
void Progress::deserializeCustomSettings(const Dict& data) {
    for (auto& [name, field] : SWITCHES) this->*field = data.get(name, this->*field);
    for (auto& [name, field] : ORDERS) this->*field = data.get(name, this->*field);
}
