/*
 * Fills the final panel, sends the score and counts it up. Upload and count run side by side: the
 * board's signals leave a message in `scoreUploadMessage`, and `shoulShowUploadMessage` holds a
 * rank back until the count is over. The count itself lives in frame(), switched on by
 * startScoreCount() and off by endScoreCount().
 */
#include "content/gamemode/prestige/PrestigePopup.h"
#include "content/gamemode/prestige/CheatDetection.h"
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboard.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"

REGISTER(PrestigePopup, c) {}

namespace {
constexpr double STATISTICS_TIMEOUT_SECONDS = 3; // how long a client waits for the host's statistics

std::string variationText() {
    auto& config = Level->loadout->modeConfig;
    constexpr std::pair<std::string_view, const char*> TEXTS[] = {
        {Const::MODE_PRESTIGE_COUNTDOWN, "loadout.prestige.countdown"},
        {Const::MODE_PRESTIGE_PROVOCATION, "loadout.prestige.provocation"},
        {Const::MODE_PRESTIGE_MINER, "loadout.prestige.miner"}};
    // This text stays if the variant matches no entry of the table.
    std::string key = "loadout.prestige.endless",
                variant = config.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text();
    for (auto& [id, text] : TEXTS)
        if (id == variant) key = text;
    bool amongFriends = config.get(Const::MODE_CONFIG_PRESTIGE_FRIENDLY_MODE, false);
    return translated(key) + (amongFriends ? " (" + translated("loadout.prestige.friend.mode") + ")" : "");
}
} // namespace

void PrestigePopup::onBuilt() {
    Super::onBuilt();
    focusDelay = 3;
    board = descendant<PrestigeLeaderboard>("PrestigeLeaderboard");
    scoreLabel = descendant<Label>("ScoreLabel");
    scoreLabel->setPivot({0.5, 0.5});
    ping = child<SoundPlayer>("Ping");
    raised = child<SoundPlayer>("FinalRaised");
    dropped = child<SoundPlayer>("FinalDropped");
    board->leaderboardScoreUploadSuccess.connect(this, &PrestigePopup::leaderboardScoreUploadSuccess);
    board->leaderboardScoreUploadFailed.connect(this, &PrestigePopup::leaderboardScoreUploadFailed);
}

void PrestigePopup::init(bool isHost) {
    // Upload and count both use this copy, so they agree even if the data changes later.
    totalScore = Data->ofOr("team1.prestige.score", 0).whole();
    write("TitleLabel", "level.gameover.prestige.title");
    write("VariationLabel", variationText());
    descendant<Control>("SubtitleLabel")->hide();
    // Both fields must be set before start(), which builds the board's name from them; the upload
    // then goes to that name.
    board->twoPlayer = PrestigeLeaderboard::lastRunWasMultiplayer();
    board->cheatHash = CheatDetection::forPlayer(Data->ofOr("team1.prestige.cheathash", 0).whole());
    Super::init(isHost);
    board->start(Level->loadout->modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text());
    // A client sends after this time at the latest, or earlier if onStatsSet() comes first.
    after(isHost ? 0 : STATISTICS_TIMEOUT_SECONDS, [this] { upload(); });
}
void PrestigePopup::onStatsSet() {
    Super::onStatsSet();
    if (!isServer && GameWorld->clientRunStatsSet) later([this] { upload(); });
}
// On a client both the timer and the statistics may lead here. The first call sends, and a later
// one does nothing.
void PrestigePopup::upload() {
    if (!std::exchange(isUploaded, true)) board->uploadScore(totalScore);
}

// ---- the score counts up, slowly at both ends ----

void PrestigePopup::moveIn() {
    // A second call must not start the count again.
    if (isIn) return;
    Super::moveIn();
    after(1.3, [this] { startScoreCount(); });
}
void PrestigePopup::startScoreCount() {
    // The value of `currentTime` at the end of the longest count. `currentTime` grows slowly at both ends, so
    // that count takes 4.5 seconds.
    constexpr double LARGEST_TOTAL_TIME = 2;
    // A score of 0 gives 1, a score of 1000 about 1.32, and from about 17,700 points the limit of
    // 2 applies.
    totalTime = std::min(LARGEST_TOTAL_TIME, 1 + 0.02 * std::pow(double(std::abs(totalScore)), 0.4));
    inScoreCount = true;
}
void PrestigePopup::frame(double dt) {
    if (!inScoreCount) return;
    // The count jumps to the end, as the last thousandth of a high score would take another second.
    constexpr double JUMP_TO_END_SHARE = 0.999;
    double share = currentTime / totalTime;
    if (share > JUMP_TO_END_SHARE) share = 1;
    std::string text = std::to_string(std::llround(share * double(totalScore)));
    // Frames that round to the same number leave the label alone and make no sound.
    if (text != scoreLabel->text()) {
        scoreLabel->setText(text);
        ping->play();
    }
    // Small scores end early through rounding: 3 is reached at a share of about 0.83, and 0 ends
    // in the first frame.
    if (share >= 1 || text == std::to_string(totalScore)) return endScoreCount();
    // In the middle `currentTime` runs 1.25 times as fast as the clock. At a share of 0 the factor
    // is 0.00125; with 2 in place of 1.99 it would be 0 and the count would never start.
    currentTime += dt * 10000 * std::pow(std::min(0.05, 1 - 1.99 * std::abs(0.5 - share)), 3);
}
void PrestigePopup::endScoreCount() {
    inScoreCount = false;
    raised->play();
    scoreLabel->setScale({3, 3});
    scoreLabel->tween().wait(0.1).to(scoreLabel, "scale", Vec2::ONE, 0.5).ease(Easing::Expo, Way::In);
    // The label lands after 0.6 seconds and is fastest at the end, so this sound comes just before
    // the landing.
    after(0.5, [this] { dropped->play(); });
    after(1, [this] {
        // If no answer has come by now, the message about the running upload appears, and the
        // answer replaces it later.
        shoulShowUploadMessage = true;
        updateScoreUploadLabel();
    });
}

// ---- the player's rank ----

void PrestigePopup::updateScoreUploadLabel() {
    write("ScoreUploadResult", shoulShowUploadMessage ? scoreUploadMessage : "");
}
void PrestigePopup::leaderboardScoreUploadFailed() {
    scoreUploadMessage = "level.gameover.prestige.uploading.failed";
    // A failure is shown at once, even while the score still counts.
    shoulShowUploadMessage = true;
    updateScoreUploadLabel();
}
void PrestigePopup::leaderboardScoreUploadSuccess(int isBest, int64_t rank, int64_t before, std::string) {
    if (rank == 0) { // nothing was sent: online services are off, or the score is 0
        scoreUploadMessage.clear();
        return updateScoreUploadLabel();
    }
    // Both ranks are also equal if the player's row was not found after sending, as finish() then
    // passes the former rank twice.
    std::string rankText =
        rank == before ? translated("level.gameover.prestige.score.rankunchanged")
                       : filled(translated("level.gameover.prestige.score.rankimproved"), {{"rank", rank}});
    scoreUploadMessage =
        (isBest ? translated("level.gameover.prestige.score.personalbest") + " " : "") + rankText;
    updateScoreUploadLabel();
}
