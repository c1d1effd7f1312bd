/*
 * Writes into a text field that gives up the focus while the pad is open. pop() hands the focus to
 * the first button, whose signals bring input here: presses go straight to use(), other events
 * through keyed(), which finds the matching button and calls use() as well. That inserts, erases
 * or closes, and hidden() gives the field back its focusability. The list of buttons must be
 * filled by onBuilt() before pop() runs.
 */
#include "gui/panels/numpad_panel/NumpadPanel.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/TextField.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(NumpadPanel, c) {
    c.field("target_text_input", &NumpadPanel::targetTextInput)
        .field("focus_on_close", &NumpadPanel::focusOnClose)
        .field("focus_on_accept", &NumpadPanel::focusOnAccept)
        .field("letters", &NumpadPanel::letters);
}

namespace {
constexpr Vec2 POPUP_SIZE{300, 300};
constexpr double POPUP_POSITION_MARGIN = 70; // pixels below the top of the field
constexpr double GAP_TO_FIELD = 8;           // of a panel with letters
const std::string BTN_DIGIT_NAME_PREFIX = "BtnDigit", CANCEL = "Button_cancel", ACCEPT = "Button_accept";
} // namespace

void NumpadPanel::openFor(TextField& field) {
    auto panel = makeScene<NumpadPanel>("gui/panels/numpad_panel/letter_panel");
    panel->targetTextInput = &field;
    panel->focusOnClose = panel->focusOnAccept = &field;
    panel->accepted.connect(&field, [&field] { field.confirmed(field.text()); });
    field.parent()->add(panel);
    Style->init(panel);
    panel->pop();
    // After close(), use() still moves the focus and sends accepted by way of later(), so the
    // panel has to outlive its closing for a moment.
    panel->closed.connect(panel, [panel] { panel->after(0.1, [panel] { panel->free(); }); });
}

void NumpadPanel::addLetters() {
    for (size_t i = 0; i < letters.size(); ++i) {
        // Inserting at i keeps the order of the text: "abc" takes places 0, 1 and 2, and the keys
        // of the scene move behind them.
        auto button = descendant("Grid")->insert(i, make<Button>());
        button->setTranslates(false);
        button->setText(letters.substr(i, 1));
        button->setMinSize({80, 0});
        button->setExpand({1, 1});
    }
}

// Keeps the focus inside the pad, and stops all other input, as the panel behind the pad may not react.
void NumpadPanel::onBuilt() {
    // The letters must be in the grid before the list is made, as a button's index there gives its
    // row and column.
    addLetters();
    for (auto& child : descendant("Grid")->children()) buttons.push_back(as<Button>(child.get()));
    int last = int(buttons.size()) - 1, columns = descendant<GridBox>("Grid")->columns();
    for (int i = 0; i <= last; ++i) {
        Button* button = buttons[size_t(i)];
        // An index outside the list gives the button itself, so the focus stays put. With 12
        // buttons in 3 columns, up from 1 asks for -2 and stays at 1, and right from 5 stays too,
        // as 5 % 3 is the last column.
        auto at = [&](int index) { return buttons[size_t(index < 0 || index > last ? i : index)]; };
        button->focusUp = at(i - columns), button->focusDown = at(i + columns);
        button->focusLeft = at(i % columns > 0 ? i - 1 : i);
        button->focusRight = at(i % columns < columns - 1 ? i + 1 : i);
        button->received.connect(this, &NumpadPanel::keyed);
        button->pressed.connect(this, [this, button] { use(button); });
    }
    closed.connect(this, &NumpadPanel::hidden);
}
void NumpadPanel::onReady() {
    // A pad with letters is opened by openFor() instead. pop() moves the focus itself, so it is
    // put off rather than run inside the field's own focus signal.
    if (letters.empty()) targetTextInput->gotFocus.connect(this, [this] { later([this] { pop(); }); });
}
// The field moves when something above it appears, such as a game that was found.
void NumpadPanel::frame(double) {
    if (isOpen()) place();
}

void NumpadPanel::pop() {
    if (isOpen()) return;
    // The buttons need the real focus to receive keys, so the field only looks focused and still
    // shows where the text goes.
    targetTextInput->focusable = false;
    targetTextInput->looksFocused = true;
    open();
    place();
    InputSystem->grabFocus(buttons.front());
}
void NumpadPanel::place() {
    setSize(POPUP_SIZE);
    Vec2 view = View::of(this).logicalSize();
    Rect field = targetTextInput->shownArea();
    double top = letters.empty() ? field.position.y + POPUP_POSITION_MARGIN : field.end().y + GAP_TO_FIELD;
    // Without room below, the pad goes above the field. With a field at 600, a pad 300 high and a
    // view of 720, both kinds of pad would end too low, so the top becomes 600 - 300 - 8 = 292.
    if (top + size().y > view.y) top = field.position.y - size().y - GAP_TO_FIELD;
    setGlobalPosition({(view.x - size().x) / 2, top});
}
void NumpadPanel::hidden() {
    // This must come before the focus is moved, as focusOnClose is the field itself in panels made
    // by openFor().
    targetTextInput->focusable = true;
    targetTextInput->looksFocused = false;
    // A key can close the pad while it is still held down, and its button would otherwise keep the
    // pressed look.
    for (Button* button : buttons) button->looksPressed = false;
    InputSystem->grabFocus(focusOnClose);
}

// ---- buttons and keys ----

Button* NumpadPanel::buttonFor(const InputEvent& event) const {
    if (event.kind == InputEvent::Kind::PadButton)
        return input().belongs(event, "ui_cancel") ? descendant<Button>(CANCEL) : nullptr;
    if (event.kind != InputEvent::Kind::Key) return nullptr;
    if (event.key == Key::Backspace) return descendant<Button>(CANCEL);
    if (event.key == Key::Enter || event.key == Key::KeypadEnter) return descendant<Button>(ACCEPT);
    if (!letters.empty()) return nullptr; // typed letters arrive as text
    // Keypad keys are counted from Keypad1, so the key four after it gives 5, while Keypad0 is set
    // apart. Keys that are no digits fall outside 0 to 9 and find no button.
    int key = int(event.physical), keypad = key - int(Key::Keypad1) + 1;
    if (key == int(Key::Keypad0)) keypad = 0;
    int digit = key >= '0' && key <= '9' ? key - '0' : keypad;
    return digit >= 0 && digit <= 9 ? descendant<Button>(BTN_DIGIT_NAME_PREFIX + std::to_string(digit))
                                    : nullptr;
}

void NumpadPanel::keyed(InputEvent& event) {
    if (event.isMouse()) return;
    if (Button* button = buttonFor(event)) {
        event.handled = true;
        // Press and release both come here: the look follows both, but only the press acts.
        button->looksPressed = event.pressed;
        if (event.pressed) use(button, event.repeat);
        return;
    }
    bool isKey = event.kind == InputEvent::Kind::Key && event.pressed;
    // With letters, a printed key arrives twice, as a key and as text. The key is swallowed here,
    // or one that is also bound to an action such as ui_accept would press a button besides
    // writing.
    bool writes = !letters.empty() && event.kind == InputEvent::Kind::Key && event.key < Key(UNPRINTED);
    if (input().begins(event, "escape"))
        close();
    else if (isKey && event.command && event.key == Key('v'))
        targetTextInput->insert(input().clipboard());
    else if (event.kind == InputEvent::Kind::Text && !letters.empty())
        targetTextInput->insert(event.text);
    else if (!writes) // the controls get the keys that move the focus or press a button
        for (auto action : {"ui_up", "ui_left", "ui_down", "ui_right", "ui_accept"})
            if (input().belongs(event, action)) return;
    event.handled = true;
}

// Cancel erases one letter and closes the pad only when the field is already empty. A held key
// never closes it: with "12" in the field, holding Backspace empties it, and a new press is needed
// to close.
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
