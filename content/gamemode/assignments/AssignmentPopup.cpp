/*
 * Fills the end panel from the outcome of the run, the assignment's record and the progress stored
 * in `GameWorld`. `onBuilt` has to find the restart button before `init` shows or hides it. The
 * stored progress must already include this run's medals, as the older ones are found by
 * subtracting `earnedMedals` from it.
 */
#include "content/gamemode/assignments/AssignmentPopup.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(AssignmentPopup, c) {}

namespace {
constexpr int MEDALS_PER_ASSIGNMENT = 2;
constexpr double FIRST_MEDAL_SECONDS = 1.4, SECONDS_BETWEEN_MEDALS = 0.5;
bool isChallenge() { return bool(Data->ofOr("assignment.challengemode", false)); }
// The scene counts its medals from 1, so index 0 is "Medal1".
std::string named(int medal) { return "Medal" + std::to_string(medal + 1); }
} // namespace

void AssignmentPopup::onBuilt() {
    Super::onBuilt();
    restartRunButton = descendant<Button>("RestartRunButton");
    leaveBy(restartRunButton, [] { Network->restartRun(); });
}

void AssignmentPopup::init(bool isHost) {
    bool won = GameWorld->won;
    write("TitleLabel", won ? "level.gameover.assignment.win.title" : "level.gameover.assignment.lose.title");
    write("AssignmentTypeLabel",
          translated("assignment." + assignment->id + ".title") + " - " +
              translated(isChallenge() ? "assignment.mode.challenge" : "assignment.mode.regular"));
    write("SubtitleLabel", won ? "level.gameover.assignment.completed" : "level.gameover.assignment.failed");
    std::string news = won ? badgesText() : deliveryText();
    write("NewBadgesLabel", news);
    descendant<Control>("NewBadgesLabel")->setVisible(!news.empty());
    Super::init(isHost);
    // Follows the base class's `init`, so that these choices about the buttons have the last word.
    restartRunButton->setVisible(isHost && !won);
    if (!won && Network->multiplayerMode == OFFLINE_SINGLEPLAYER) anotherRunButton->hide();
    dropMedals();
}

std::string AssignmentPopup::badgesText() const {
    bool hasBoth = GameWorld->assignmentProgress[assignment->id] == MEDALS_PER_ASSIGNMENT;
    // Both medals are from earlier runs, so there is nothing to announce. A repeated regular win
    // with one medal goes on, and shows only the hint that there is more to earn.
    if (earnedMedals == 0 && hasBoth) return "";
    std::string text = earnedMedals > 0 ? translated("level.gameover.assignment.badges") : "";
    // A challenge win completes the set, so the hint about more badges would be wrong here.
    if (isChallenge()) return text;
    return text + (text.empty() ? "" : "\n") + translated("level.gameover.assignment.badges.more");
}

// Names the upgrade that was bought too late, or the goal of a delivery that failed.
std::string AssignmentPopup::deliveryText() const {
    if (!missedDelivery.empty())
        return filled(translated("assignment.goaltype.delivery.missed"),
                      {{"delivery", translated("upgrades." + missedDelivery + ".title")}});
    constexpr std::string_view KEY_PREFIX = "assignments.", KEY_SUFFIX = "contribution";
    std::string key = assignment->goalCheck.propertyKey;
    if (assignment->goaltype != "property" || !key.ends_with(KEY_SUFFIX)) return "";
    // What is left between prefix and suffix names the ore: "assignments.ironcontribution" would
    // give "iron", and then the text key "assignment.condition.deliveriron". The expected amount
    // is filled into the translated text afterwards.
    std::string ore = replaced(replaced(key, KEY_PREFIX, ""), KEY_SUFFIX, "");
    std::string goal = formatted(translated(formatted("assignment.condition.deliver%s", ore)),
                                 assignment->goalCheck.expectedValue);
    return filled(translated("assignment.goaltype.delivery.failed"),
                  {{"goal", goal}, {"amount", std::to_string(Data->ofOr("team1.", key, 0).whole())}});
}

// Lets the medals of this run fall into place. Those of earlier runs are there from the start.
void AssignmentPopup::dropMedals() {
    // With a progress of 2 and one medal earned now, `old` is 1: the first medal is simply there,
    // and the second falls after 1.4 seconds. If both are new, they fall after 1.4 and 1.9
    // seconds.
    int all = GameWorld->assignmentProgress[assignment->id], old = all - earnedMedals;
    for (int i = 0; i < MEDALS_PER_ASSIGNMENT; ++i) {
        auto medal = descendant<Picture>(named(i));
        medal->setPicture(Texture::load(i < all ? "content/gamemode/assignments/medal"
                                                : "content/gamemode/assignments/nomedal"));
        if (i < old || i >= all) continue;
        medal->setPivot({0.5, 0.5});
        // Stays invisible until its turn. Then it appears at four times its size and shrinks into
        // place, and the sound waits for the end of that movement.
        medal->setOpacity(0);
        medal->after(FIRST_MEDAL_SECONDS + SECONDS_BETWEEN_MEDALS * (i - old), [medal] {
            medal->setOpacity(1);
            medal->setScale({4, 4});
            medal->tween().to(medal, "scale", Vec2::ONE, 0.35).ease(Easing::Cubic, Way::In).call([] {
                Audio->sound("medal_drop");
            });
        });
    }
}

Control* AssignmentPopup::firstChoice() {
    // Where a loss in offline single player has hidden the other button, the restart button is
    // chosen first instead.
    return isServer && !anotherRunButton->isVisible() && restartRunButton->isVisible() ? restartRunButton
                                                                                       : Super::firstChoice();
}
