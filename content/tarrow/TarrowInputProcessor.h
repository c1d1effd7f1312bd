// Steers one Tarrow: turns what its player presses into directions and calls of its operations. Each kind
// adds its own keys in tarrowButtonEvent.
//   auto input = TarrowInputProcessor::makeFor(tarrow);
//   input->integrate(stage);
#pragma once
#include "content/tarrow/RepeatingKey.h"
#include "systems/input/InputProcessor.h"
#include "systems/options/Options.h"

class Tarrow;

class TarrowInputProcessor : public InputProcessor, public GamepadListener {
    NODE(TarrowInputProcessor, InputProcessor)
public:
    double usesAfter = 0; // seconds: a press that was meant to land sits nobody down
    // Of its kind, with its player and device.
    static TarrowInputProcessor* makeFor(Tarrow* tarrow, bool runningInLoadout = false);
    TarrowInputProcessor();

    Weak<Tarrow> tarrow;
    std::string playerId;
    bool runningInLoadout = false;
    bool isLeaf = false; // nothing newer stands before it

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
    void onInputMethodChanged() override; // its Tarrow is aimed otherwise now
    void clearInput() override;
    void readHeldInput() override;
    bool handle(const InputEvent& event) override;
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent& event) override;
    void frame(double dt) override;

protected:
    // The keys of its kind. Handled: the event has used something already.
    virtual void tarrowButtonEvent(const InputEvent& /*event*/, bool /*handled*/) {}
    virtual void holdKeys(double /*dt*/) {} // once a frame, unless paused
    virtual void holdUse(double dt);
    // The action by which this event may use things.
    virtual std::string_view useAction(const InputEvent& /*event*/) const { return "ui_select"; }
    virtual Vec2 readMoveDirection() const { return calculateMoveDirection(); }
    bool isActing() const; // not paused, and its Tarrow is there
    bool hasMouse() const; // it is the local player of keyboard and mouse, and plays with them
    void showMouse(bool inLevel, std::string_view cursor) const;
    // Its release: a short one takes one thing, if it counts.
    void endPickup(RepeatingKey& key, bool counts) const;
    template <class T> T* controls() const { return as<T>(tarrow.get()); }

    RepeatingKey use{0.25, 0.05};
    bool useHoldHandled = false; // the Tarrow did something with the last hold

private:
    void steer(const InputEvent& event);
    void move(); // where the held keys or the stick point
    bool useEvent(const InputEvent& event);
    void stageEvent(const InputEvent& event);
    void offerSpecials(const InputEvent& event);
    bool aimsBySecondStick() const;
};
