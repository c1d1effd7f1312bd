// Where packs come from, and what one does with them: see PackStation.h.
#pragma once
#include "content/tutorials/Tutorial.h"

class PackTutorial : public Tutorial {
    NODE(PackTutorial, Tutorial)
public:
    std::string text; // a key
    void onReady() override;
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;

private:
    bool hasPack() const;
};
