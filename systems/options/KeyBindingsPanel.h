// The list of all keys and buttons that players may choose. A press on one asks for another; what was chosen
// holds once the list is applied.
#pragma once
#include "engine/input/Input.h"
#include "engine/ui/PanelBox.h"
#include "systems/input/PopupInput.h"
#include "systems/options/OptionRow.h"
#include <array>

class Button;

// An action: two keys, two inputs of a pad and one of the mouse, as far as they are bound.
class KeyBinding : public OptionRow {
    NODE(KeyBinding, OptionRow)
public:
    static constexpr std::array controls{"KeyboardButton1", "KeyboardButton2", "GamepadButton1",
                                         "GamepadButton2", "MouseButton"};
    std::string action_name;
    std::array<std::optional<Binding>, controls.size()> inputEvents;
    Signal<KeyBinding*, size_t> request_change; // of that slot

    void init(const std::string& actionName, const std::string& title);
    void apply(size_t slot, const Binding& binding);
    static bool takes(size_t slot, const Binding& binding);

private:
    Button* button(size_t slot) const;
};

// Whatever the player presses next is what it wants. Then the buttons beside it decide.
class BindKeyInputProcessor : public PopupInput {
    NODE(BindKeyInputProcessor, PopupInput)
public:
    std::optional<Binding> capturedEvent;
    Signal<> captured;
    bool handle(const InputEvent& event) override;
};

// Lies over the list meanwhile, so that clicks are captured, too, and press nothing.
class MouseRebind : public PanelBox {
    NODE(MouseRebind, PanelBox)
public:
    bool passesOn = false;

protected:
    void onInput(InputEvent& event) override;
};

class KeyBindingsPanel : public PanelBox {
    NODE(KeyBindingsPanel, PanelBox)
public:
    int deviceId = ANY_DEVICE; // of the player who opened it
    Signal<> quit;
    static std::string nameOf(const Binding& binding, int deviceId = ANY_DEVICE); // or its text key
    void onBuilt() override;
    void onReady() override;

private:
    void fill();
    void reset();
    void apply();

    void ask(KeyBinding* row, size_t slot);
    void startCapture();
    void showCaptured();
    void takeCaptured();

    std::vector<KeyBinding*> rows;
    MouseRebind* overlay = nullptr;
    Weak<BindKeyInputProcessor> capture;
    Weak<KeyBinding> changing;
    size_t changingSlot = 0;
};
