// One conversion of the list: what goes in, what comes out, and how long it takes.
#pragma once
#include "content/gadgets/converter/Conversion.h"
#include "engine/ui/PanelBox.h"
#include "systems/input/SelectionPopupInputProcessor.h"

class ConversionOption : public PanelBox, public SelectableOption {
    NODE(ConversionOption, PanelBox)
public:
    ConversionType type = ConversionType::NONE;
    Signal<> mouse_selected;

    void fill(const Conversion& conversion, bool isAffordable, bool isFree);
    bool canBeSelected() const override { return selectable; }
    void onBuilt() override;

protected:
    void onInput(InputEvent& event) override;

private:
    void wear();
    bool selectable = false;
};
