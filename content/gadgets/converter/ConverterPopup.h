// Asks a player what the converter shall make, or shows what it is at. It hears of the choice once the popup
// closes, as it works in no pause.
#pragma once
#include "content/gadgets/GadgetPopup.h"
#include "content/gadgets/converter/Conversion.h"
#include <optional>

class Converter;

class ConverterPopup : public GadgetPopup {
    NODE(ConverterPopup, GadgetPopup)
public:
    static bool open(Converter* converter, Tarrow* tarrow); // in that player's view; false if there is none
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
    std::optional<bool> queueSelected; // if the player has touched it
};
