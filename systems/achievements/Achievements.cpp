/*
 * Decides which achievements are still open, attaches watchers for them and reports earned ones to
 * the platform. The answers of the platform are kept in a map that the checks share, and a
 * successful unlock updates it. Unlocks and run counts lead to triggerIfOpen, as does a watcher
 * when its condition is met. Achievements also work the other way and unlock game content, which
 * checkAchievementsAndUnlocks brings up to date.
 */
#include "systems/achievements/Achievements.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "systems/Utils.h"
#include "systems/achievements/AchievementWatcher.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/logger/Logger.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/platform/Platform.h"
#include <algorithm>

REGISTER(AchievementsService, c) {}

namespace {
constexpr int MANY_RUNS = 10;
// Things whose unlocking brings an achievement.
constexpr std::string_view WITH_ACHIEVEMENT[] = {"world2",         "world3",         "world4",
                                                 "world5",         "kolv2",          "prestige",
                                                 "tarrow2",        "shield-battle3", "repellent-battle3",
                                                 "orchard-battle2"};

// An empty id counts for everybody. A team counts if the local players belong to it or are in
// several teams, and a player only if the Lobby has him at this peer.
bool isPlayedHere(const std::string& teamOrPlayerId) {
    int own = Network->peerId();
    if (teamOrPlayerId.empty()) return true;
    if (teamOrPlayerId.find("player") == std::string::npos) {
        std::string team = Utils::getLocalTeamId(own);
        return team == "mixed" || team == teamOrPlayerId;
    }
    auto member = Lobby->getMemberByPlayerId(teamOrPlayerId);
    return member && member->peerId == own;
}

// Three unlocks have achievements with names of their own; the others follow a pattern, so
// "world2" becomes "WORLD2_UNLOCK".
std::string ofUnlock(const std::string& unlock) {
    for (auto [last, achievement] : {std::pair{"shield-battle3", "SHIELD_COMPLETE"},
                                     {"repellent-battle3", "REPELLENT_COMPLETE"},
                                     {"orchard-battle2", "ORCHARD_COMPLETE"}})
        if (unlock == last) return achievement;
    std::string id = unlock + "_unlock";
    std::ranges::transform(id, id.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return id;
}
} // namespace

// Asks the platform only once for each achievement.
AchievementsService::State AchievementsService::stateOf(Id id) {
    if (auto known = achievements.find(id); known != achievements.end()) return known->second;
    Dict record = Platform->getAchievement(std::string(id));
    // An answer without "ret" is remembered as UNAVAILABLE, which is neither open nor achieved.
    State state = !record.get("ret") ? UNAVAILABLE : record.get("achieved") ? ACHIEVED : OPEN;
    achievements.emplace(id, state);
    return state;
}

void AchievementsService::triggerIfOpen(Id id) {
    if (!isOpen(id)) return;
    std::string name(id);
    Logger->info("Achievement " + name + " triggered.");
    // The state changes only if the platform accepts the unlock; otherwise it stays open and a
    // later trigger tries again.
    if (Platform->unlockAchievement(name)) achievements[name] = ACHIEVED;
    Platform->storeStats();
}

Ids AchievementsService::forSkinOf(Id tarrowId) {
    // Records contain the ids in lower case, but achievements are named in capitals.
    auto all = traitOf(tarrowId, "achievementsforskin").as<Ids>();
    for (auto& id : all) id = upperCase(id);
    return all;
}

// ---- watchers ----

void AchievementsService::addIfOpen(Node* parent, Id id, const std::string& teamOrPlayerId) {
    if (isPlayedHere(teamOrPlayerId) && isOpen(id)) add(parent, id);
}
void AchievementsService::add(Node* parent, Id id) {
    // The name also prevents duplicates: a parent that already has a child called this gets no
    // second watcher.
    std::string name = "ACHIEVEMENT_" + std::string(id),
                scene = "content/achievements/Achievement_" + std::string(id);
    if (StageManager->isInLoadout() || parent->child(name)) return; // no achievements in the hall
    if (!sceneExists(scene))
        return Logger->error("achievement scene does not exist", "Achievements.addIfOpen", id);
    auto watcher = makeScene<AchievementWatcher>(scene);
    // The id is set before the watcher joins the tree, because trigger passes it on.
    watcher->id = id;
    watcher->setName(name);
    parent->add(watcher);
}

// ---- runs and unlocks ----

void AchievementsService::incrementStat(const std::string& id) {
    int64_t value = Platform->getStat(id) + 1;
    Platform->setStat(id, value);
    std::string many = id == "run_wins" ? "RUN_WINMANY" : id == "run_losses" ? "RUN_LOSEMANY" : "";
    // Not just at exactly ten: if that unlock failed, the next run tries again.
    if (value >= MANY_RUNS && !many.empty()) triggerIfOpen(many);
    Platform->storeStats();
}

void AchievementsService::reactOnUnlock(const std::string& unlock) {
    if (std::ranges::find(WITH_ACHIEVEMENT, unlock) != std::end(WITH_ACHIEVEMENT))
        triggerIfOpen(ofUnlock(unlock));
}

// Catches up on achievements for things that were unlocked earlier, then hands out rewards for
// achievements.
void AchievementsService::checkAchievementsAndUnlocks() {
    auto isAchieved = [this](Id id) { return stateOf(id) == ACHIEVED; };
    if (isAchieved("PRESTIGE_WIN")) GameWorld->unlockElement("prestige-pro");
    for (std::string_view each : WITH_ACHIEVEMENT)
        if (std::string unlock(each); GameWorld->isUnlocked(unlock)) reactOnUnlock(unlock);
    // Comes after the loop above, so that achievements just unlocked there already count towards a
    // skin.
    for (auto& tarrow : Data->loadoutTarrows) {
        Ids deeds = forSkinOf(tarrow);
        // The check for empty is needed because all_of is true for an empty list, which would give
        // away the skin of a Tarrow without such achievements.
        if (!deeds.empty() && std::ranges::all_of(deeds, isAchieved))
            GameWorld->unlockSkin(tarrow, traitOf(tarrow, "achievementskin").text());
    }
}
