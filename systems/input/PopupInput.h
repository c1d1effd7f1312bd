// The keys while a popup is open: cancel, escape and its "CancelButton" close it. It never hides or frees the
// popup itself; whoever opened it does, once it is told. Then the focus is back where it was, unless that one
// gives it away.
//   auto keys = PopupInput::makeFor(popup);                     // nothing below the popup hears of them
//   keys->stopping.connect(this, [=] { popup->free(); });
//   keys->integrate(this);
#pragma once
#include "systems/input/InputProcessor.h"

class Control;

class PopupInput : public InputProcessor {
    NODE(PopupInput, InputProcessor)
public:
    // With all keys of that device for the popup alone: its own ones, else those that scroll its text.
    static PopupInput* makeFor(Control* popup, int deviceId = ANY_DEVICE);

    Weak<Node> popup;
    bool blockAllKeys = false, blockStickMove = false;
    bool canClose = true;             // else only the popup itself ends
    Weak<Control> focusControlOnLeaf; // gets the focus back from a popup that stood before this one
    Signal<> stopping, confirmed;

    void close() { desintegrate(); }
    void cancel() { close(); }

    void handleStart() override;
    void handleStop() override;
    void becameLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent&) override { return blockStickMove; }

private:
    // The arrows would lead out of the popup into what it covers.
    void cover(const Node* below);
    std::vector<Weak<Control>> covered;
    Weak<Control> focusBefore;
};

// A popup that does more with keys than to close, choose and scroll.
struct PopupWithKeys {
    virtual ~PopupWithKeys() = default;
    virtual PopupInput* makeKeys(int deviceId) = 0;
};
