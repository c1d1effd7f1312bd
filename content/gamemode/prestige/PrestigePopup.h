// The panel at the end of a prestige run: the score counts up above the leaderboard, and then the player's
// rank appears.
#pragma once
#include "content/gamemode/shared/RunFinishedPopup.h"

class Label;
class PrestigeLeaderboard;
class SoundPlayer;

class PrestigePopup : public RunFinishedPopup {
    NODE(PrestigePopup, RunFinishedPopup)
public:
    void init(bool isServer = true) override;
    void moveIn() override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    void onStatsSet() override;
    bool isAtExhibition() const override { return false; } // this panel is the same at exhibitions
    void upload();
    void startScoreCount();
    void endScoreCount();
    void updateScoreUploadLabel();
    void leaderboardScoreUploadSuccess(int isBest, int64_t rank, int64_t before, std::string board);
    void leaderboardScoreUploadFailed();

    int64_t totalScore = 0;
    double currentTime = 0, totalTime = 0;
    bool inScoreCount = false, shoulShowUploadMessage = false, isUploaded = false;
    std::string scoreUploadMessage = "level.gameover.prestige.uploading.inprocess";
    PrestigeLeaderboard* board = nullptr;
    Label* scoreLabel = nullptr;
    SoundPlayer *ping = nullptr, *raised = nullptr, *dropped = nullptr;
};
