// How the run went, and where to go from here.
#pragma once
#include "engine/ui/PanelBox.h"

class Button;

class RunFinishedPopup : public PanelBox {
    NODE(RunFinishedPopup, PanelBox)
public:
    void init(bool is_server); // only the host leads the party on
    void moveIn();
    void focusMineViewButton(); // the players come back from there
    void onBuilt() override;
    void onLeave() override;

private:
    void showStats();
    void updateFocus();
    void continuePressed();
    void toMenu();
    void anotherRun();
    void viewMine();
    void disconnect();

    bool isIn = false, is_server = true;
    std::optional<InputEvent> _previousInput; // whose keys the mine view names
    Button *mineViewButton = nullptr, *mainMenuButton = nullptr, *anotherRunButton = nullptr, *clientDisconnectButton = nullptr;
};
