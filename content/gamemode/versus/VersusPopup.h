// The panel at the end of a versus run: both teams side by side, the winner's column lit.
#pragma once
#include "content/gamemode/shared/RunFinishedPopup.h"
#include <map>

class VersusPopup : public RunFinishedPopup {
    NODE(VersusPopup, RunFinishedPopup)
public:
    std::string losingTeam; // set before `init`
    void init(bool is_server = true) override;
    void moveIn() override;

private:
    void on_stats_set() override;
    void showTeam(const std::string& teamId);
    void setup_profile_buttons() const;
    std::map<std::string, std::vector<Button*>> profile_buttons;
    Button* timelapse_button = nullptr; // shared by both teams
};
