// Teaches players to fetch a pack from its station: see PackStation.h.
#pragma once
#include "content/tutorials/Tutorial.h"

class PackTutorial : public Tutorial {
    NODE(PackTutorial, Tutorial)
public:
    std::string text; // key of the hint's text
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;

private:
    bool hasPack() const;
};
