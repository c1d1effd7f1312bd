// The keys of a popup in which one of several things is chosen, such as what a station makes.
#pragma once
#include "systems/input/PopupInput.h"

struct SelectableOption {
    virtual ~SelectableOption() = default;
    virtual bool canBeSelected() const = 0; // or it is refused
};
struct OptionPopup {
    virtual ~OptionPopup() = default;
    virtual SelectableOption* getFocussedOption() const = 0; // or none
};

class SelectionPopupInputProcessor : public PopupInput {
    NODE(SelectionPopupInputProcessor, PopupInput)
public:
    Signal<SelectableOption*> option_selected;
    bool endAfterSelection = true;
    Weak<Control> lastOptionFocussed; // while another popup lies over this one
    void trySelectOption(SelectableOption* option);

    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
};
