#include "gui/panels/numpad_panel/NumpadPanel.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "systems/input/InputSystem.h"

REGISTER(NumpadPanel, c) {
    c.field("target_text_input", &NumpadPanel::targetTextInput)
        .field("focus_on_close", &NumpadPanel::focusOnClose)
        .field("focus_on_accept", &NumpadPanel::focusOnAccept);
}

namespace {
constexpr Vec2 POPUP_SIZE{300, 300};
constexpr double POPUP_POSITION_MARGIN = 70; // pixels below the top of the field
constexpr int COLUMNS = 3;
const std::string BTN_DIGIT_NAME_PREFIX = "BtnDigit", CANCEL = "Button_cancel", ACCEPT = "Button_accept";
} // namespace

// Keeps the focus inside the pad, and stops all other input, as the panel behind the pad may not react.
void NumpadPanel::onBuilt() {
    for (auto& child : descendant("Grid")->children()) buttons.push_back(as<Button>(child.get()));
    int last = int(buttons.size()) - 1;
    for (int i = 0; i <= last; ++i) {
        Button* button = buttons[size_t(i)];
        auto at = [&](int index) { return buttons[size_t(index < 0 || index > last ? i : index)]; };
        button->focusUp = at(i - COLUMNS), button->focusDown = at(i + COLUMNS);
        button->focusLeft = at(i % COLUMNS > 0 ? i - 1 : i);
        button->focusRight = at(i % COLUMNS < COLUMNS - 1 ? i + 1 : i);
        button->received.connect(this, &NumpadPanel::keyed);
        button->pressed.connect(this, [this, button] { use(button); });
    }
    closed.connect(this, &NumpadPanel::hidden);
}
void NumpadPanel::onReady() {
    targetTextInput->gotFocus.connect(this, [this] { later([this] { pop(); }); });
}
// The field moves when something above it appears, such as a game that was found.
void NumpadPanel::frame(double) {
    if (isOpen()) place();
}

void NumpadPanel::pop() {
    if (isOpen()) return;
    targetTextInput->focusable = false;
    targetTextInput->looksFocused = true;
    open();
    place();
    InputSystem->grabFocus(buttons.front());
}
void NumpadPanel::place() {
    setSize(POPUP_SIZE);
    setGlobalPosition({(View::of(this).logicalSize().x - size().x) / 2,
                       targetTextInput->shownArea().position.y + POPUP_POSITION_MARGIN});
}
void NumpadPanel::hidden() {
    targetTextInput->focusable = true;
    targetTextInput->looksFocused = false;
    for (Button* button : buttons) button->looksPressed = false;
    InputSystem->grabFocus(focusOnClose);
}

// ---- buttons and keys ----

Button* NumpadPanel::buttonFor(const InputEvent& event) const {
    if (event.kind == InputEvent::Kind::PadButton)
        return input().belongs(event, "ui_cancel") ? descendant<Button>(CANCEL) : nullptr;
    if (event.kind != InputEvent::Kind::Key) return nullptr;
    int key = int(event.physical), keypad = key - int(Key::Keypad1) + 1;
    if (key == int(Key::Keypad0)) keypad = 0;
    int digit = key >= '0' && key <= '9' ? key - '0' : keypad;
    if (digit >= 0 && digit <= 9) return descendant<Button>(BTN_DIGIT_NAME_PREFIX + std::to_string(digit));
    if (key == int(Key::Enter) || key == int(Key::KeypadEnter)) return descendant<Button>(ACCEPT);
    return key == int(Key::Backspace) ? descendant<Button>(CANCEL) : nullptr;
}

void NumpadPanel::keyed(InputEvent& event) {
    if (event.isMouse()) return;
    if (Button* button = buttonFor(event)) {
        event.handled = true;
        button->looksPressed = event.pressed;
        if (event.pressed) use(button, event.repeat);
        return;
    }
    bool isKey = event.kind == InputEvent::Kind::Key && event.pressed;
    if (input().begins(event, "escape"))
        close();
    else if (isKey && event.command && event.key == Key('v'))
        paste();
    else // the controls get the keys that move the focus or press a button
        for (auto action : {"ui_up", "ui_left", "ui_down", "ui_right", "ui_accept"})
            if (input().belongs(event, action)) return;
    event.handled = true;
}

void NumpadPanel::use(Button* button, bool again) {
    InputSystem->grabFocus(button);
    bool isEmpty = targetTextInput->text().empty();
    if (button->name() == ACCEPT) {
        close();
        InputSystem->grabFocus(focusOnAccept);
        if (!isEmpty) later([this] { accepted(); });
    } else if (button->name() != CANCEL)
        targetTextInput->insert(button->text());
    else if (!isEmpty)
        targetTextInput->eraseBefore();
    else if (!again)
        close();
}

void NumpadPanel::paste() {
    std::string digits = input().clipboard();
    std::erase_if(digits, [](char sign) { return sign < '0' || sign > '9'; });
    targetTextInput->insert(digits);
}
