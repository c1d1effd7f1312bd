// Hints for a badly damaged Kolv. One tells a team without sand to find some, the other one how to repair the
// Kolv with it.
#pragma once
#include "content/tutorials/Tutorial.h"

class RepairTutorial : public Tutorial {
    NODE(RepairTutorial, Tutorial)
public:
    // True: the hint for teams with sand in stock; false: for those that have to find some.
    bool hasSand = false;
    std::string text; // its key; the text has a gap for a picture of sand

    void onReady() override;
    bool processTrigger(double dt) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    int lastHealth = 0;
};
