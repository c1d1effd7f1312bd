// The panel to change keys and buttons. Changes take effect when the player applies the panel.
#pragma once
#include "engine/input/Input.h"
#include "engine/ui/PanelBox.h"
#include "systems/input/PopupInput.h"
#include "systems/options/OptionRow.h"
#include <array>

class Button;

// The row of an action, with slots for two keys, two buttons of a pad and one of the mouse.
class KeyBinding : public OptionRow {
    NODE(KeyBinding, OptionRow)
public:
    static constexpr std::array controls{"KeyboardButton1", "KeyboardButton2", "GamepadButton1",
                                         "GamepadButton2", "MouseButton"};
    std::string actionName;
    std::array<std::optional<Binding>, controls.size()> inputEvents;
    Signal<KeyBinding*, size_t> requestChange; // the row and the index of the slot

    void init(const std::string& actionName, const std::string& title);
    void apply(size_t slot, const Binding& binding);
    static bool takes(size_t slot, const Binding& binding);

private:
    Button* button(size_t slot) const;
};

// Waits for the key or button that the player wants to bind, then lets the player confirm it.
class BindKeyInputProcessor : public PopupInput {
    NODE(BindKeyInputProcessor, PopupInput)
public:
    std::optional<Binding> capturedEvent;
    Signal<> captured;
    bool handle(const InputEvent& event) override;
};

// Covers the panel while it waits for a key, so that clicks can be bound and don't press other buttons.
class MouseRebind : public PanelBox {
    NODE(MouseRebind, PanelBox)
public:
    bool passesOn = false;

protected:
    void onInput(InputEvent& event) override;
};

class KeyBindingsPanel : public PanelBox, public PanelWithChanges {
    NODE(KeyBindingsPanel, PanelBox)
public:
    int deviceId = ANY_DEVICE; // the device of the player who opened it
    Signal<> quit;
    // The name to show; for some inputs of a pad the key of a text instead.
    static std::string nameOf(const Binding& binding, int deviceId = ANY_DEVICE);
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
