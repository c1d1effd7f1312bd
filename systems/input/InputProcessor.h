// Handles a player's input for one purpose: a Tarrow's controls, a station's menu, a popup. The newest
// processor of a device gets each event first; if it doesn't use the event, the one before gets it.
//
//   class MapInput : public InputProcessor {
//       NODE(MapInput, InputProcessor)
//   public:
//       Weak<MapPopup> popup;
//       void handleStart() override { popup->moveIn(); }
//       void handleStop() override { popup->moveOut(); }
//       bool buttonEvent(const InputEvent& event) override {  // true: no older processor gets the event
//           if (justPressed(event, "ui_cancel")) desintegrate();
//           return true;
//       }
//   };
//
//   auto input = make<MapInput>();
//   input->popup = popup;
//   input->deviceId = tarrow->deviceId;                       // only this player's device
//   input->onStop.connect(this, [this] { button->grabFocus(); });
//   input->integrate(stage);                                  // takes effect with the next frame
#pragma once
#include "engine/input/InputEvent.h"
#include "engine/scene/Node.h"

class InputProcessor : public Node {
    NODE(InputProcessor, Node)
public:
    static constexpr int KEYBOARD_AND_MOUSE_DEVICE_ID = 0; // pad n has the id n + 1

    // ---- set before it starts ----
    int deviceId = ANY_DEVICE;
    bool globalInput = false;        // gets each event first, from all devices
    bool stopWithPredecessor = true; // false: stays when its predecessor stops, and moves up
    bool stopSuccessors = true;      // its successors stop with it; false: they move to its predecessor

    void integrate(Node* parent); // starts it as a child of `parent`, with which it ends
    void desintegrate();
    Signal<> onStart, onStop;

    // ---- called when its state changes ----
    virtual void handleStart() {}
    virtual void handleStop() {}
    virtual void becameLeaf(); // called when this becomes the newest processor; shows or hides the pointer
    virtual void notLeaf() {}
    virtual bool canStop() { return true; }
    virtual void clearInput() {}    // should forget all held keys and buttons
    virtual void readHeldInput() {} // reads which keys are held now, as a change may have been missed
    virtual void onPaused() {}
    virtual void onUserTabbedOut() {}

    // ---- events: return true if the event was used ----
    virtual bool handle(const InputEvent& event); // calls one of the three below
    // Gets keys, buttons and triggers. Unless overridden, it uses up the actions of menus.
    virtual bool buttonEvent(const InputEvent& event);
    virtual bool stickMove(const InputEvent& event);
    virtual bool mouseMove(const InputEvent&) { return false; }

    // Does the event press or release the action? Sticks and triggers count beyond the player's dead zone.
    static bool pressed(const InputEvent& event, std::string_view action);
    static bool released(const InputEvent& event, std::string_view action);
    static bool justPressed(const InputEvent& event, std::string_view action); // a held key counts once

    // ---- what is held on this player's device now ----
    Vec2 heldStick(PadAxis horizontal, PadAxis vertical) const;
    bool holdsButton(std::string_view action) const; // also true for keys

    // ---- its place in the chain, which is not the one in the tree ----
    Weak<InputProcessor> predecessor;
    bool desintegrating = false; // it is about to end and gets no events
    std::vector<InputProcessor*> getSuccessors() const;
    bool hasSuccessors() const { return !successors.empty(); }
    void addSuccessor(InputProcessor* processor);
    void eraseSuccessor(InputProcessor* processor);

private:
    friend class InputSystemService;
    void leaveChain(); // its successors move to its predecessor
    int pad() const;   // number of the pad that this player uses; -1: keyboard and mouse

    std::vector<InputProcessor*> successors; // each removes itself when it ends
};
