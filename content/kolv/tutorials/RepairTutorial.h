// Hints for a badly damaged Kolv: sand repairs it, and once the team has some, how to use it. The hint is
// done when the health rises.
#pragma once
#include "content/tutorials/Tutorial.h"

class RepairTutorial : public Tutorial {
    NODE(RepairTutorial, Tutorial)
public:
    // True: the hint for teams with sand in stock; false: for those that have to find some.
    bool hasSand = false;
    std::string text; // contains a gap for the picture of sand

    void onReady() override;
    bool processTrigger(double dt) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    int lastHealth = 0;
};
