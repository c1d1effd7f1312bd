// Asks a player what the converter shall make, or shows what it is at. Who plays alone has all the time for
// it: the game stands still, and hears of the choice once the popup closes.
#pragma once
#include "content/gadgets/converter/Conversion.h"
#include "gui/popup/SlidingPanel.h"
#include "systems/input/SelectionPopupInputProcessor.h"
#include <optional>

class ConversionOption;
class Converter;
class Tarrow;

class ConverterPopup : public SlidingPanel, public OptionPopup {
    NODE(ConverterPopup, SlidingPanel)
public:
    static bool open(Converter* converter, Tarrow* tarrow); // in that player's view; false if there is none
    SelectableOption* getFocussedOption() const override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

protected:
    Vec2 shownPlace() const override { return ((outerSize() - size()) / 2).floor(); }

private:
    void moveIn();
    void moveOut();
    void closed();
    void update();

    Weak<Converter> converter;
    Weak<Tarrow> tarrow;
    std::vector<ConversionOption*> options;
    ConversionType chosen = ConversionType::NONE;
    bool halts = false;                // the game stands still for it
    std::optional<bool> queueSelected; // if the player has touched it
};
