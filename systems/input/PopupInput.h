// Handles input while a popup is open. Cancel, escape and the popup's "CancelButton" end the processor, but
// don't hide or free the popup: the code that opened it must do so at the signal `stopping`. After that the
// focus returns to where it was before, unless a listener of `stopping` has moved it. The signal `onStop`
// comes earlier: nothing behind the popup can have the focus then.
//   auto keys = PopupInput::makeFor(popup);                     // nothing behind the popup gets input
//   keys->stopping.connect(this, [=] { popup->free(); });
//   keys->integrate(this);
#pragma once
#include "systems/input/InputProcessor.h"

class Control;

class PopupInput : public InputProcessor {
    NODE(PopupInput, InputProcessor)
public:
    // Makes the input of a popup: its own (see PopupWithKeys), or one that scrolls its text. It takes all
    // keys except that for cheats.
    static PopupInput* makeFor(Control* popup, int deviceId = ANY_DEVICE);

    Weak<Node> popup;
    bool blockAllKeys = false, blockStickMove = false;
    bool canClose = true;             // false: cancel and escape do nothing
    Weak<Control> focusControlOnLeaf; // gets the focus at the start, and when a popup over it has closed
    Signal<> stopping, confirmed;

    void close() { desintegrate(); }
    void cancel() { close(); }

    void handleStart() override;
    void handleStop() override;
    void becameLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent&) override { return blockStickMove; }

private:
    // Makes the controls behind the popup unfocusable, as the arrow keys would lead to them.
    void cover(const Node* below);
    bool asksFirst() const;
    std::vector<Weak<Control>> covered;
    Weak<Control> focusBefore;
};

// For panels whose changes take effect when they are applied, with a "CancelButton". The back key asks before it
// discards changes.
struct PanelWithChanges {
    virtual ~PanelWithChanges() = default;
    bool hasChanges = false;
};

// For popups that need an input processor of their own.
struct PopupWithKeys {
    virtual ~PopupWithKeys() = default;
    virtual PopupInput* makeKeys(int deviceId) = 0;
};
