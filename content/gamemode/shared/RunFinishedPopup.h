// How the run went, and where to go from here: what the panels of all modes share. A mode's own scene builds
// on this one's, puts what it has to tell into "Top" and "Middle", and fills it in `init`.
#pragma once
#include "engine/input/InputEvent.h"
#include "engine/ui/PanelBox.h"
#include "game/RunStage.h"
#include <optional>

class Button;

class RunFinishedPopup : public PanelBox, public EndingPanel {
    NODE(RunFinishedPopup, PanelBox)
public:
    virtual void init(bool is_server = true); // before it is shown; only the host leads the party on
    void moveIn() override;
    void updateFocus() override;
    void focusMineViewButton() override;
    void onBuilt() override;
    void onLeave() override;

protected:
    virtual void on_stats_set(); // on a client again once the host's are there
    virtual Control* firstChoice();
    virtual bool isAtExhibition() const; // leads back into the hall then, and offers nothing to win
    void write(std::string_view label, const std::string& text);
    void leaveBy(Button* button, std::function<void()> way); // one of them, once
    bool isIn = false, is_server = true;
    bool bringsRewards = true; // if the run was won
    double focusDelay = 2.5;   // seconds: keys still pressed for the run must not choose a button
    Button *mineViewButton = nullptr, *mainMenuButton = nullptr, *anotherRunButton = nullptr,
           *clientDisconnectButton = nullptr, *unlockElementButton = nullptr;

private:
    void continuePressed();
    void toMenu();
    void anotherRun();
    void chooseUnlock(); // the only way on while there is something to choose
    void viewMine();
    void disconnect();

    std::vector<Button*> waysOut;
    std::optional<InputEvent> _previousInput; // whose keys the mine view names
};
