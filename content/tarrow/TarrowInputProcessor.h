// Steers one Tarrow: turns what its player presses into directions and calls of the Tarrow's functions. Each
// kind of Tarrow adds its own keys in tarrowButtonEvent.
//   auto input = TarrowInputProcessor::makeFor(tarrow);
//   input->integrate(stage);
#pragma once
#include "content/tarrow/RepeatingKey.h"
#include "systems/input/InputProcessor.h"
#include "systems/options/Options.h"

class Tarrow;
class Usable;

class TarrowInputProcessor : public InputProcessor, public GamepadListener {
    NODE(TarrowInputProcessor, InputProcessor)
public:
    // For this many seconds the use key does nothing, as a press may still be meant for the previous screen.
    double usesAfter = 0;
    // Creates the right class for this kind of Tarrow, with the Tarrow's player and device.
    static TarrowInputProcessor* makeFor(Tarrow* tarrow, bool runningInLoadout = false);
    TarrowInputProcessor();

    Weak<Tarrow> tarrow;
    std::string playerId;
    bool runningInLoadout = false;
    bool isLeaf = false; // true: the newest input processor of its device

    Vec2 leftStickMove, rightStickMove;
    bool leftKeyDown = false, rightKeyDown = false, upKeyDown = false, downKeyDown = false;
    Vec2 calculateMoveDirection() const;
    void processStickMove();
    static bool isActionKeyPressed(std::string_view action);
    virtual void setShowMouse();

    void handleStart() override;
    void handleStop() override { notLeaf(); }
    void becameLeaf() override;
    void notLeaf() override;
    void onPaused() override { clearInput(); }
    void onUserTabbedOut() override { clearInput(); }
    void onInputMethodChanged() override; // the player has changed between mouse and gamepad
    void clearInput() override;
    void readHeldInput() override;
    bool handle(const InputEvent& event) override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent& event) override;
    void frame(double dt) override;

protected:
    // Handles the keys that only this kind of Tarrow has. `handled`: this event has already made the Tarrow
    // use something.
    virtual void tarrowButtonEvent(const InputEvent& /*event*/, bool /*handled*/) {}
    virtual void holdKeys(double /*dt*/) {} // called once a frame, except in a pause
    virtual void holdUse(double dt);
    // Name of the action that uses things. For some Tarrows it depends on the pressed key.
    virtual std::string_view useAction(const InputEvent& /*event*/) const { return "ui_select"; }
    virtual Vec2 readMoveDirection() const { return calculateMoveDirection(); }
    bool isActing() const;                     // false in a pause, or if its Tarrow is gone
    bool hasMouse() const;                     // its player has the keyboard and the mouse
    void aimBy(const InputEvent& event) const; // call this when the player throws something
    void showMouse(bool inLevel, std::string_view cursor) const;
    // Called when the pick-up key is released. A short press takes one thing. `counts` is false if the press
    // already had another effect: then it takes nothing.
    void endPickup(RepeatingKey& key, bool counts) const;
    template <class T> T* controls() const { return as<T>(tarrow.get()); }

    RepeatingKey use{0.25, 0.05};
    bool useHoldHandled = false; // the use key is held, and that has had an effect
    Weak<Usable> pressedAt;      // what was in focus when the use key was pressed

private:
    void steer(const InputEvent& event);
    void move(); // steers by the held keys or the stick
    bool useEvent(const InputEvent& event);
    void stageEvent(const InputEvent& event);
    void offerSpecials(const InputEvent& event);
    bool aimsBySecondStick() const;
    bool hasMovedSecondStick = false; // until then the Tarrow aims where it is steered
};
