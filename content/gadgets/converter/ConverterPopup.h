// Asks a player what the converter should make, or shows the conversion that is going on. Nothing can be used
// in a pause, so the converter gets the choice once the popup has closed.
#pragma once
#include "content/gadgets/GadgetPopup.h"
#include "content/gadgets/converter/Conversion.h"
#include <optional>

class Converter;

class ConverterPopup : public GadgetPopup {
    NODE(ConverterPopup, GadgetPopup)
public:
    // Opens the popup in the view of the Tarrow's player. False if that player has no view here.
    static bool open(Converter* converter, Tarrow* tarrow);
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

protected:
    void chose(PopupOption& option) override;
    void closed() override;

private:
    void update();

    Weak<Converter> converter;
    ConversionType chosen = ConversionType::NONE;
    std::optional<bool> queueSelected; // set if the player has switched the repeating of jobs on or off
};
