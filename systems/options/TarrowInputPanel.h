// The panel to choose how each Tarrow is aimed, either by mouse or by pad. Each playable Tarrow has a page.
#pragma once
#include "systems/options/TabbedPanel.h"

struct TarrowInputSettings;

class TarrowInputPanel : public TabbedPanel, public PopupWithKeys {
    NODE(TarrowInputPanel, TabbedPanel)
public:
    Signal<> close;                         // sent when the settings were applied
    void setFromOptions(bool isMouseInput); // call it before showing the panel

    PopupInput* makeKeys(int deviceId) override;
    void onBuilt() override;
    void onReady() override;

private:
    static std::string idOf(const std::string& category) { return "tarrow" + category.substr(6); }
    void populate(const std::string& category, const TarrowInputSettings& settings);
    void showValues();
    void reset();
    void apply();
    bool isMouse = true;
};
