// Shows the goal and the special rules of an assignment.
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/data/Assignment.h"

class AssignmentDisplay : public PanelBox {
    NODE(AssignmentDisplay, PanelBox)
public:
    void setAssignment(const std::shared_ptr<Assignment>& assignment, bool isChallenge, int players);

    struct Condition {
        std::string key; // a property, or "freegadgets"
        Value value;     // the value in this run
    };
    static std::vector<Condition> conditionsOf(const Assignment& assignment, bool isChallenge, int players);
};
