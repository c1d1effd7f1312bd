/*
 * Sets up the game's lasting state at the start and answers questions about the kind of session.
 * init() lays down the base unlocks, loads the progress through SaveGame and then applies what the
 * build type changes. The questions about coop, split screen and crossplay store nothing: they
 * combine the network mode with options and platform at each call, so a changed option counts at
 * once. The seasonal flags, in contrast, keep their values until updateSeasonalEvents() runs
 * again.
 */
#include "game/GameWorld.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/io/Packing.h"
#include "game/Level.h"
#include "game/Listeners.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "gui/buttons/Action.h"
#include "systems/achievements/Achievements.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include <chrono>

REGISTER(GameWorldService, c) {}

void GameWorldService::onBuilt() { unlocks = add(make<Unlocks>()); }

// ---- the start of the program ----

void GameWorldService::init() {
    unlockedAssignments.assign(content::baseAssignments.begin(), content::baseAssignments.end());
    unlockedRewards.assign(content::baseGuildRewards.begin(), content::baseGuildRewards.end());
    SaveGame->loadRollingMetaState();
    // Leaves early, so tutorials, session id, build-specific unlocks, seasonal flags and the
    // mod_init listeners are skipped in this case.
    if (notifyDamagedMetaFile && notifyAllMetaFileDamaged) // `Game` then shows a page about it after the logo
        return Program::current->log.info("recognized all meta files damaged");
    SaveGame->loadTutorialStages();
    sessionId = makeUuid();
    if (buildType == Const::EXHIBITION) {
        // Replaces the loaded progress, so each start of an exhibition build offers the same
        // elements. It must therefore come after loadRollingMetaState().
        unlockableElements.clear();
        unlockedElements = {"repellent", "shield", "orchard", "kolv1", "tarrow1", "relichunt"};
    } else if (buildType == Const::DEMO)
        for (auto id : {"repellent", "shield", "kolv2", "kolv3", "tarrow2"}) addUnlockableElementIfOk(id);
    updateSeasonalEvents();
    Achievements->checkAchievementsAndUnlocks();
    // Comes last, so that listeners find unlocks and seasonal flags already set.
    tree().each<StartListener>("mod_init", [](auto& listener) { listener.modInit(); });
}

void GameWorldService::resetTutorials() {
    tutorialStages.clear();
    // Without saving, the old stages would be back after the next start.
    SaveGame->persistTutorialStages();
}

GameWorldService::Day GameWorldService::today() {
    auto now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
    std::tm local{};
    localtime_r(&now, &local);
    // tm_mon counts from 0, so January needs the 1 added; tm_mday already starts at 1.
    return {local.tm_mon + 1, local.tm_mday};
}

void GameWorldService::updateSeasonalEvents(Day day) {
    auto within = [&](Day first, Day last) {
        // Turns a date into a sortable number: October 21 is 1021, November 10 is 1110, and
        // November 5 with 1105 lies between them. First and last day both count. A season must not
        // cross the new year, since its first number would then exceed its last and no day would
        // match.
        auto order = [](Day d) { return d.month * 100 + d.day; };
        return Options->enableSeasonalContent && order(first) <= order(day) && order(day) <= order(last);
    };
    isHalloween = within({10, 21}, {11, 10});
    isAprilFools = within({4, 1}, {4, 30});
    isChristmas = within({12, 1}, {12, 31});
    isLunarNewYear = within({1, 28}, {2, 10});
}

// ---- kind of game ----

bool GameWorldService::isCoop() const {
    // Split screen on one machine counts as well, provided that the mode has a single team.
    return Network->multiplayerMode != OFFLINE_SINGLEPLAYER && teamsIn(Level->loadout->modeId) == 1;
}
bool GameWorldService::isSplitScreen() const {
    return Network->multiplayerMode == OFFLINE_SPLITSCREEN ||
           (Network->multiplayerMode != OFFLINE_SINGLEPLAYER && Options->enableSplitScreen);
}
// On some platforms the system's own settings decide about crossplay, not the game's options.
bool GameWorldService::isCrossplayEnabled() const {
    if (BuildCustomization->hasFeature("system_crossplay_option"))
        return forceCloud || Platform->isCrossplayEnabled();
    return Options->enableCrossplay;
}
bool GameWorldService::isAllowOnlineMultiplayer() const {
    return Options->allowOnlineMultiplayer || BuildCustomization->hasFeature("disable_allow_online_option");
}
bool GameWorldService::isCurrentStageLevelStage() const { return Level->stage; }

// ---- helpers for screens ----

// A single player with a gamepad never sees the pointer.
void GameWorldService::setShowMouse(bool showMouse) {
    Input& input = Program::current->room<Input>();
    bool byPad = Network->multiplayerMode == OFFLINE_SINGLEPLAYER && Options->singleplayerUseGamepad;
    // With a gamepad in single player, a request to show the pointer hides it instead.
    if (showMouse != input.isPointerShown()) input.setPointerShown(showMouse && !byPad);
}

std::string GameWorldService::iconify(Text text) {
    return replacedBetween(text, "[", "]", [](Text name) {
        return "[img]content/icons/icon_" + std::string(name) + ".png[/img]";
    });
}

// "v5.0.3" of "v5.0.3.3": players need no build number.
std::string GameWorldService::getVersionPrint() const {
    if (qaOptions || buildType == Const::PLAYTEST)
        return versionSha.empty() ? version : formatted("%s (%s)", version, versionSha);
    auto parts = split(version, ".");
    // The last part goes from three parts too: "v5.0.3d" becomes "v5.0", which also drops the
    // letter of the build. Two parts stay whole.
    if (parts.size() == 3 || parts.size() == 4) parts.pop_back();
    return joined(parts, ".");
}
std::string GameWorldService::getMajorVersion() const {
    // Cuts the leading "v": "v5.0.3" gives "5".
    return version.empty() ? "" : split(version, ".")[0].substr(1);
}

void GameWorldService::requestActionClone(Node* node) const {
    // The work is deferred through the node itself, so `node` must not be null. A node that is no
    // Action is left as it is.
    node->later([glyph = as<Action>(node)] {
        if (glyph) glyph->showKeyBeside();
    });
}
