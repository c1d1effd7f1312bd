// The panel at the end of a relic hunt. A single player who has lost may keep one gadget for the next run.
#pragma once
#include "content/gamemode/shared/RunFinishedPopup.h"

class KeepGadgetPanel;

class RelichuntPopup : public RunFinishedPopup {
    NODE(RelichuntPopup, RunFinishedPopup)
public:
    void init(bool isServer = true) override;
    void onBuilt() override;

private:
    Control* firstChoice() override;
    KeepGadgetPanel* keepGadgetPanel = nullptr;
};
