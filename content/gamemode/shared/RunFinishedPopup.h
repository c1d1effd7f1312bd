// The panel at the end of a run, with the statistics and the buttons that lead on: the part that all modes
// share. A mode's own scene derives from this one's, adds its contents to "Top" and "Middle", and fills them
// in `init`.
#pragma once
#include "engine/input/InputEvent.h"
#include "engine/ui/PanelBox.h"
#include "game/RunStage.h"
#include "gui/buttons/ReadingTime.h"
#include <optional>

class Button;

class RunFinishedPopup : public PanelBox, public EndingPanel {
    NODE(RunFinishedPopup, PanelBox)
public:
    // Called before the panel is shown. `isServer`: only the host gets buttons to start the next run.
    virtual void init(bool isServer = true);
    void moveIn() override;
    void updateFocus() override;
    void focusMineViewButton() override;
    void onBuilt() override;
    void onLeave() override;

protected:
    virtual void onStatsSet(); // called again on a client once the host's statistics have arrived
    virtual Control* firstChoice();
    // At an exhibition the panel leads back to the hall, and there is nothing to unlock.
    virtual bool isAtExhibition() const;
    void write(std::string_view label, const std::string& text);
    // Connects a button that leaves the panel; only the first press counts.
    void leaveBy(Button* button, std::function<void()> way);
    bool isIn = false, isServer = true;
    bool bringsRewards = true; // false: a win unlocks nothing
    double focusDelay = 2.5;   // seconds without focus, so that keys pressed in the run choose no button
    Button *mineViewButton = nullptr, *mainMenuButton = nullptr, *anotherRunButton = nullptr,
           *clientDisconnectButton = nullptr, *unlockElementButton = nullptr;

private:
    void continuePressed();
    void toMenu();
    void anotherRun();
    void chooseUnlock(); // opens the choice of something to unlock, which comes before another run
    void viewMine();
    void disconnect(); // the first press only asks, as guests would otherwise leave by mistake
    void askToLeave(bool asks);

    std::vector<Button*> waysOut;
    bool asksToLeave = false;
    ReadingTime reading;
    // The last input at the button that shows the mine. The view of the mine names the keys of that device.
    std::optional<InputEvent> previousInput;
};
