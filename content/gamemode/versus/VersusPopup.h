// The panel at the end of a versus run: both teams side by side, the winner's column lit.
#pragma once
#include "content/gamemode/shared/RunFinishedPopup.h"
#include <map>

class VersusPopup : public RunFinishedPopup {
    NODE(VersusPopup, RunFinishedPopup)
public:
    std::string losingTeam; // set before `init`
    void init(bool isServer = true) override;
    void moveIn() override;

private:
    void onStatsSet() override;
    void showTeam(const std::string& teamId);
    void setupProfileButtons() const;
    std::map<std::string, std::vector<Button*>> profileButtons;
    Button* timelapseButton = nullptr; // shared by both teams
};
