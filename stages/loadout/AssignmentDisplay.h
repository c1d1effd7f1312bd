// Tells of the chosen assignment: what is to be done, and what the run will be like.
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/data/Assignment.h"

class AssignmentDisplay : public PanelBox {
    NODE(AssignmentDisplay, PanelBox)
public:
    void setAssignment(const std::shared_ptr<Assignment>& assignment, bool isChallenge, int players);

    struct Condition {
        std::string key; // of a property, or of a text of its own
        Value value;     // that the run then has
    };
    static std::vector<Condition> conditionsOf(const Assignment& assignment, bool isChallenge, int players);
};
