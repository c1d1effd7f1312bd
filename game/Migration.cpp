// The first start of a new version: converts the files of older versions.
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"
#include "systems/options/TarrowInputSettings.h"

namespace {
// Resets the aim settings of the third Tarrow, and removes options that no longer exist from the file.
void resetAim() {
    Options->loadOptions();
    // Runs once for the mouse and once for the other device. The empty dict names no setting, so
    // no earlier value of the player carries over.
    for (bool mouse : {true, false})
        Options->setInputSettings("tarrow3", mouse, TarrowInputSettings::fromDict({}, mouse, "tarrow3"));
    Options->saveOptions({"tarrowMouseSnapDirectionDegrees", "showTarrowAimIndicatorMouse",
                          "useMouseTarrowGameplay", "tarrowGamepadSnapDirectionDegrees",
                          "showTarrowAimIndicatorGamepad", "twinStickControls"});
}
} // namespace

// Chooses its steps by the old version alone, so one start can run several. From 3.1.0 it upgrades
// the progress, resets the key bindings, drops an option and, if options were saved, resets the
// aim. The progress is saved last, so that it includes what the steps changed.
void GameWorldService::handleVersionChange() {
    if (notifyAllMetaFileDamaged) return; // the player may still repair the files
    const Folder& folder = Program::current->settings.files.player;
    std::string old = folder.readText(SaveGameService::VERSION_STATE_FILE).value_or("");
    if (old == version) return Logger->info("no new version detected");
    Logger->info("trying migration from version '" + old + "' to '" + version + "'");
    // The new version is written first: otherwise a failure below would repeat at each start.
    folder.writeText(SaveGameService::VERSION_STATE_FILE, version);
    // A missing state file reads as an empty text and gives fewer than three parts. Such a start
    // only records the version and converts nothing.
    auto parts = split(old, ".");
    if (parts.size() < 3) return;

    int64_t major = digitsOf(parts[0]), minor = digitsOf(parts[1]), patch = digitsOf(parts[2]);
    if (major == 3) {
        Logger->info("migrating from the third major version: the key bindings are reset");
        upgradeProgressionFrom3To4();
        Options->resetKeyBindingsToDefault();
        notifyKeybindingsReset = true;
    }
    if (major == 3 && minor == 1 && patch == 0) {
        Options->loadOptions();
        Options->saveOptions({"twinStickControls"});
    }
    if (major == 4 && minor == 0 && patch < 2) figuredOutMovementInLoadout = true;
    bool isOfThreeOrFour = (major == 3 || major == 4) && Options->hasOptionsSave();
    // From 3 or 4 the aim is reset only if options were saved, from 5.0.0 in either case. From
    // 5.0.1 on it is left alone.
    if (isOfThreeOrFour || (major == 5 && minor == 0 && patch < 1)) resetAim();
    SaveGame->putAsideUnsupportedRuns();
    SaveGame->saveRollingMetaState();
}

void GameWorldService::upgradeProgressionFrom3To4() {
    unlockElement("assignments");
    // Walks a copy, because the body adds to and erases from the list itself, which would break a
    // loop over it. `map-large` leaves the list and `regular-large` joins at its end.
    for (auto& id : Ids(unlockedElements)) {
        if (!id.starts_with("map-")) continue;
        unlockedElements.push_back(replaced(id, "map", "regular"));
        std::erase(unlockedElements, id);
    }
}

// Drops saved ids that the content doesn't know. The loadouts are cleaned in place, so each mode
// keeps its entry.
void GameWorldService::sanitizeMetaState() {
    auto keepOnly = [](Ids& ids, auto isKnown) {
        std::erase_if(ids, [&](auto& id) { return !isKnown(id); });
    };
    keepOnly(customCaveOrder, [](auto& id) { return !content::find(content::CAVE_SCENES, id).empty(); });
    keepOnly(customGadgetOrder, [](auto& id) { return bool(Data->gadgets.find(id)); });
    keepOnly(customSupplementOrder, [](auto& id) { return bool(Data->supplements.find(id)); });
    std::erase_if(assignmentRewardStatus, [](auto& status) { return !Data->rewards.find(status.first); });
    for (auto& [mode, loadout] : lastLoadoutsByMode) Data->sanitizeLoadout(*loadout);
    keepOnly(unlockedRunModifiers, [](auto& id) { return holds(Data->RUN_MODIFIERS, id); });
}
