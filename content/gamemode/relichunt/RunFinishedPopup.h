// How the run went, and where to go from here.
#pragma once
#include "engine/ui/PanelBox.h"

class Button;

class RunFinishedPopup : public PanelBox {
    NODE(RunFinishedPopup, PanelBox)
public:
    void init(bool is_server); // only the host leads the party on
    void moveIn();
    void onBuilt() override;
    void onLeave() override;

private:
    void showStats();
    void updateFocus();
    void continuePressed();
    void toMenu();
    void anotherRun();
    void disconnect();

    bool isIn = false, is_server = true;
    Button *mainMenuButton = nullptr, *anotherRunButton = nullptr, *clientDisconnectButton = nullptr;
};
