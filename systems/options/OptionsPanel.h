// Where players change the settings of Options. Volumes, brightness and the dark of the depths show at once;
// whatever way leads out but "ButtonApply" gives them back.
//   title and pause menu open it like any other popup, see PopupInput::makeFor
#pragma once
#include "systems/options/Options.h"
#include "systems/options/TabbedPanel.h"

class ColourRect;

class OptionsPanel : public TabbedPanel, public PopupWithKeys, public LocaleListener {
    NODE(OptionsPanel, TabbedPanel)
public:
    int deviceId = ANY_DEVICE; // of the player who opened it
    Signal<> close;            // all is applied

    void showCategory(const std::string& category) override;
    void highlightTelemetryButton(); // the question whether to play online was answered with no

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

    void preview(); // what shows or sounds before it is applied
    void showValues();
    void apply();
    void restore();
    void resetInput();
    // One more panel over this one; the button has the focus again when that ends.
    PopupInput* openOver(Control* panel, Button* from);

    bool storedVignette = false, applied = false;
    double previewedBrightness = 1;
    ColourRect* stickMark = nullptr;
};
