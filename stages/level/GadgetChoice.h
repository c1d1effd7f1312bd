// One of several offers: what it is, what it does, and the place that it takes.
#pragma once
#include "engine/ui/PanelBox.h"

inline constexpr auto DETAILS = {"ExclusiveLabel", "DescriptionLabel",
                                 "SlotLabel"}; // what a short card leaves out

class GadgetChoice : public PanelBox {
    NODE(GadgetChoice, PanelBox)
public:
    std::string gadgetId; // of the offer
    bool disabled = false;
    Signal<> selected; // by a click

    // Of a find of that type: a gadget, a supplement, a corruption, or the sand in place of them.
    void fill(const std::string& type, const std::string& id, const std::string& teamId);
    void showBriefly(); // picture and name: the rest stands below all offers
    void disable();     // somebody else has it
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
