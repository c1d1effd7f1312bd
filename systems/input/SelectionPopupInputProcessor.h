// Handles input of a popup in which players choose one of several options, such as what a station makes.
#pragma once
#include "systems/input/PopupInput.h"

struct SelectableOption {
    virtual ~SelectableOption() = default;
    virtual bool canBeSelected() const = 0; // false: choosing it is refused
};
struct OptionPopup {
    virtual ~OptionPopup() = default;
    virtual SelectableOption* getFocussedOption() const = 0; // nullptr if none has the focus
};

class SelectionPopupInputProcessor : public PopupInput {
    NODE(SelectionPopupInputProcessor, PopupInput)
public:
    Signal<SelectableOption*> optionSelected;
    bool endAfterSelection = true;
    Weak<Control> lastOptionFocussed; // gets the focus back when a popup over this one has closed
    void trySelectOption(SelectableOption* option);

    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
};
