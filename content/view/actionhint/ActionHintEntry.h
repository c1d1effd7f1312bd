// One line of the action hints: a key, and what it does.
#pragma once
#include "engine/ui/LineBox.h"

class ActionHintEntry : public RowBox {
    NODE(ActionHintEntry, RowBox)
public:
    void setup(const std::string& action, const std::string& label);
};
