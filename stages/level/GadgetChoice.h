// The panel of an offer: name, effect, and the slot that it takes.
#pragma once
#include "engine/ui/PanelBox.h"

// Small panels hide these labels.
inline constexpr auto DETAIL_LABELS = {"ExclusiveLabel", "DescriptionLabel", "SlotLabel"};

class GadgetChoice : public PanelBox {
    NODE(GadgetChoice, PanelBox)
public:
    std::string gadgetId;
    bool disabled = false;
    Signal<> selected; // sent when it is clicked

    // Shows the offer with the given id. `type`: the find that players exchange for it, such as "powercore".
    void fill(const std::string& type, const std::string& id, const std::string& teamId);
    void showBriefly(); // only picture and name; the popup shows the rest
    void disable();     // greys the offer out, as it can't be taken any more
    void showChosen();

    void onBuilt() override;
    void draw(Canvas& canvas) const override;

protected:
    void onInput(InputEvent& event) override;

private:
    void fillSlots(const struct Upgrade& offer);
    void write(std::string_view label, const std::string& text);
    void wear(std::string_view state); // "normal", "hover", "pressed" or "disabled"
    bool isDangerous = false;
};
