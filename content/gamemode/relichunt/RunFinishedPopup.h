// How the run went, and where to go from here.
#pragma once
#include "content/gamemode/stats/RunStats.h"
#include "engine/input/InputEvent.h"
#include "engine/ui/PanelBox.h"
#include "game/RunStage.h"
#include <optional>

class KeepGadgetPanel;

class RunFinishedPopup : public PanelBox, public EndingPanel {
    NODE(RunFinishedPopup, PanelBox)
public:
    void init(bool is_server = true); // before it is shown; only the host leads the party on
    void moveIn() override;
    void updateFocus() override;
    void focusMineViewButton() override;
    void onBuilt() override;
    void onLeave() override;

private:
    void on_stats_set();
    void continuePressed();
    void toMenu();
    void anotherRun();
    void viewMine();
    void disconnect();

    bool isIn = false, is_server = true;
    std::optional<InputEvent> _previousInput; // whose keys the mine view names
    RunStats* runStats = nullptr;
    KeepGadgetPanel* keepGadgetPanel = nullptr;
    Button *mineViewButton = nullptr, *mainMenuButton = nullptr, *anotherRunButton = nullptr, *clientDisconnectButton = nullptr;
};
