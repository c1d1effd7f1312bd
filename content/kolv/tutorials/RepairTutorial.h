// The Kolv is badly hurt: what mends it, and once some of that is in stock, how. Understood when its health rises.
#pragma once
#include "content/tutorials/Tutorial.h"

class RepairTutorial : public Tutorial {
    NODE(RepairTutorial, Tutorial)
public:
    bool hasSand = false; // for whom it is: those who have some, or those who have to find it first
    std::string text;     // with a gap for the picture of it

    void onReady() override;
    bool process_trigger(double dt) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    int lastHealth = 0;
};
