// The end of an assignment: what it was, what it has brought, and another try for who has lost.
#pragma once
#include "content/gamemode/shared/RunFinishedPopup.h"
#include <memory>

struct Assignment;

class AssignmentPopup : public RunFinishedPopup {
    NODE(AssignmentPopup, RunFinishedPopup)
public:
    std::shared_ptr<Assignment> assignment; // all three before `init`
    int earned_medals = 0;                  // by this run
    std::string missedDelivery;             // an upgrade that was due
    void init(bool is_server = true) override;
    void onBuilt() override;

private:
    Control* firstChoice() override;
    std::string badgesText() const;
    std::string deliveryText() const;
    void dropMedals();
    Button* restartRunButton = nullptr;
};
