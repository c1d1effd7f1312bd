// The panel at the end of an assignment: its title, the medals, and another try for players who have lost.
#pragma once
#include "content/gamemode/shared/RunFinishedPopup.h"
#include <memory>

struct Assignment;

class AssignmentPopup : public RunFinishedPopup {
    NODE(AssignmentPopup, RunFinishedPopup)
public:
    std::shared_ptr<Assignment> assignment; // set this and the next two before `init`
    int earnedMedals = 0;                   // in this run
    std::string missedDelivery;             // id of the upgrade that wasn't bought in time, if any
    void init(bool isServer = true) override;
    void onBuilt() override;

private:
    Control* firstChoice() override;
    std::string badgesText() const;
    std::string deliveryText() const;
    void dropMedals();
    Button* restartRunButton = nullptr;
};
