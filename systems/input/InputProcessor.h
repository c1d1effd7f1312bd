// One handler of what a player presses: a Tarrow's controls, a station's menu, a popup. The newest one of a
// device hears each event first; what it leaves goes on to those before it.
//
//   class MapInput : public InputProcessor {                  // content/map/MapInput.h
//       NODE(MapInput, InputProcessor)
//   public:
//       Weak<MapPopup> popup;
//       void handleStart() override { popup->moveIn(); }
//       void handleStop() override { popup->moveOut(); }
//       bool buttonEvent(const InputEvent& event) override {  // true: nobody below hears of it
//           if (justPressed(event, "ui_cancel")) desintegrate();
//           return true;
//       }
//   };
//
//   auto input = make<MapInput>();
//   input->popup = popup;
//   input->deviceId = tarrow->deviceId;                       // the player who opened it
//   input->onStop.connect(this, [this] { button->grabFocus(); });
//   input->integrate(stage);                                  // like all changes, with the next frame
#pragma once
#include "engine/input/InputEvent.h"
#include "engine/scene/Node.h"

class InputProcessor : public Node {
    NODE(InputProcessor, Node)
public:
    static constexpr int KEYBOARD_AND_MOUSE_DEVICE_ID = 0; // gamepad n has n + 1

    // ---- set before it starts ----
    int deviceId = ANY_DEVICE;
    bool globalInput = false;        // hears every event first, whatever the device
    bool stopWithPredecessor = true; // ends with the one that it was opened from; false: it moves up instead
    bool stopSuccessors = true;      // its successors stop with it; false: they move to its predecessor

    void integrate(Node* parent); // a stage, or what belongs to one; it lives no longer than that
    void desintegrate();
    Signal<> onStart, onStop;

    // ---- its moments ----
    virtual void handleStart() {}
    virtual void handleStop() {}
    virtual void becameLeaf(); // no newer one stands before it any more; shows the pointer as menus want it
    virtual void notLeaf() {}
    virtual bool canStop() { return true; }
    virtual void clearInput() {} // forget what is held
    virtual void onPaused() {}
    virtual void onUserTabbedOut() {}

    // ---- events: true if it used them up ----
    virtual bool handle(const InputEvent& event); // sorts them into the three below
    // Keys, buttons, triggers; takes menu moves unless overridden.
    virtual bool buttonEvent(const InputEvent& event);
    virtual bool stick_move(const InputEvent& event);
    virtual bool mouse_move(const InputEvent&) { return false; }

    // Does the event press or release the action? Sticks and triggers count from the player's dead zone on.
    static bool pressed(const InputEvent& event, std::string_view action);
    static bool released(const InputEvent& event, std::string_view action);
    static bool justPressed(const InputEvent& event, std::string_view action); // not a held key that repeats

    // ---- its place in the chain, which is not the one in the tree ----
    Weak<InputProcessor> predecessor;
    bool desintegrating = false; // hears nothing any more
    std::vector<InputProcessor*> getSuccessors() const;
    bool hasSuccessors() const { return !successors.empty(); }
    void addSuccessor(InputProcessor* processor);
    void eraseSuccessor(InputProcessor* processor);

private:
    friend class InputSystemService;
    void leaveChain(); // what stands below it goes to its predecessor

    std::vector<InputProcessor*> successors; // each leaves when it ends
};
