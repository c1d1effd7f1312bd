// The panel for the settings in Options. Volumes, brightness and the mine's darkness can be heard and seen at
// once; unless the player presses "ButtonApply", they are set back. Open it like any popup, see
// PopupInput::makeFor.
#pragma once
#include "systems/options/Options.h"
#include "systems/options/TabbedPanel.h"

class ColourRect;

class OptionsPanel : public TabbedPanel, public PopupWithKeys, public LocaleListener {
    NODE(OptionsPanel, TabbedPanel)
public:
    int deviceId = ANY_DEVICE; // the device of the player who opened it
    Signal<> close;            // sent when the settings were applied

    void showCategory(const std::string& category) override;
    void highlightTelemetryButton(); // makes the switch for online play pulse

    PopupInput* makeKeys(int deviceId) override;
    void onLocaleChanged() override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void setFromOptions();
    void connectControls();
    void connectButtons();
    void connectTesters();
    void hideWhatIsMissing();

    void preview(); // applies volumes, brightness and darkness at once
    void showValues();
    void apply();
    void restore();
    void resetInput();
    // Opens another panel over this one. The button gets the focus back afterwards.
    PopupInput* openOver(Control* panel, Button* from);

    bool storedVignette = false, applied = false;
    double previewedBrightness = 1;
    ColourRect* stickMark = nullptr;
};
