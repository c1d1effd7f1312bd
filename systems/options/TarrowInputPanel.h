// How each kind of Tarrow is aimed with the mouse, or with a gamepad: a page for each that can be played.
#pragma once
#include "systems/options/TabbedPanel.h"

struct TarrowInputSettings;

class TarrowInputPanel : public TabbedPanel, public PopupWithKeys {
    NODE(TarrowInputPanel, TabbedPanel)
public:
    Signal<> close;                           // it is applied
    void setFromOptions(bool is_mouse_input); // before it is shown

    PopupInput* makeKeys(int deviceId) override;
    void onBuilt() override;
    void onReady() override;

private:
    static std::string idOf(const std::string& category) { return "tarrow" + category.substr(6); }
    void populate(const std::string& category, const TarrowInputSettings& settings);
    void showValues();
    void reset();
    void apply();
    bool is_mouse = true;
};
