/*
 * Lets the player replace the inputs bound to the game's actions. fill copies the bindings from
 * input() into the rows, which then serve as a draft until apply writes them back. Pressing a slot
 * runs ask, which starts a BindKeyInputProcessor; once that has captured an input, showCaptured
 * judges it and takeCaptured puts it into the row. The members capture, changing and changingSlot
 * carry the state between these steps.
 */
#include "systems/options/KeyBindingsPanel.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/Separator.h"
#include "engine/ui/Surface.h"
#include "engine/ui/Translations.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Upgrade.h"
#include "systems/input/InputSystem.h"
#include "systems/options/KeyNames.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(KeyBinding, c) {}
REGISTER(BindKeyInputProcessor, c) {}
REGISTER(MouseRebind, c) {}
REGISTER(KeyBindingsPanel, c) {}

namespace {
// Slots are indices into KeyBinding::controls: 0 and 1 hold keys, 2 and 3 pad inputs, 4 a mouse
// button. Another order there would break the comparisons with these limits and the division by 2
// in showCaptured.
constexpr size_t FIRST_PAD_SLOT = 2, MOUSE_SLOT = 4;
} // namespace

std::string KeyBindingsPanel::nameOf(const Binding& binding, int deviceId) {
    using enum Binding::Kind;
    switch (binding.kind) {
    // A physical binding means a place on the keyboard, so it is first turned into the key that
    // the present layout has there.
    case Physical: return nameOfKey(input().inLayout(::Key(binding.code)));
    case Key: return nameOfKey(::Key(binding.code));
    case PadButton: return Options->getGamepadTranslations(std::to_string(binding.code), deviceId);
    case PadAxis: return Options->getGamepadTranslations("axis" + std::to_string(binding.code), deviceId);
    case MouseButton: return translated(OptionsService::getMouseTranslations(binding.code));
    }
    return "";
}

// ---- KeyBinding: a row of the list ----

bool KeyBinding::takes(size_t slot, const Binding& binding) {
    return slot < FIRST_PAD_SLOT ? binding.isKey()
           : slot < MOUSE_SLOT   ? binding.isPad()
                                 : !binding.isKey() && !binding.isPad();
}
Button* KeyBinding::button(size_t slot) const { return child<Button>(controls[slot]); }

// Needs the Title label that OptionRow::onBuilt makes, which is why fill adds the row to the list
// before calling this.
void KeyBinding::init(const std::string& actionName, const std::string& title) {
    this->actionName = actionName;
    auto label = child<Label>("Title");
    label->setText(title);
    label->setWraps(true);
    for (size_t slot = 0; slot < controls.size(); ++slot) {
        auto made = add(make<Button>());
        made->setName(controls[slot]);
        // For a pad input nameOf may return the key of a text, so the two pad columns translate
        // what they show. Names of keys and mouse buttons arrive ready to read.
        made->setTranslates(slot >= FIRST_PAD_SLOT && slot < MOUSE_SLOT);
        made->setMinSize({look(slot < FIRST_PAD_SLOT ? "keyWidth"
                               : slot < MOUSE_SLOT   ? "padWidth"
                                                     : "mouseWidth")
                              .number(),
                          0});
        made->setWraps(true); // a long name may not push the next columns aside
        made->setLook("font", Value("gui/fontsettings/SmallFontSettings"));
        made->pressed.connect(this, [this, slot] { requestChange(this, slot); });
    }
    // Each binding goes to the first free slot that takes it: with two keys and a pad button, the
    // keys land in slots 0 and 1 and the button in slot 2. A third key would find no slot.
    for (auto& binding : input().bindings(actionName))
        for (size_t slot = 0; slot < controls.size(); ++slot)
            if (takes(slot, binding) && !inputEvents[slot]) {
                apply(slot, binding);
                break;
            }
    // The limits below are for the ui_ actions other than ui_select and ui_cancel.
    if (!actionName.starts_with("ui_") || actionName == "ui_select" || actionName == "ui_cancel") return;
    button(MOUSE_SLOT)->setDisabled(true); // directions can't be on the mouse, and stay on the stick
    for (size_t slot : {FIRST_PAD_SLOT, FIRST_PAD_SLOT + 1})
        if (inputEvents[slot] && inputEvents[slot]->kind == Binding::Kind::PadAxis)
            button(slot)->setDisabled(true);
}

// Changes the row's copy and its caption; input() learns of it in KeyBindingsPanel::apply.
void KeyBinding::apply(size_t slot, const Binding& binding) {
    inputEvents[slot] = binding;
    button(slot)->setText(KeyBindingsPanel::nameOf(binding));
}

// ---- waiting for a key ----

bool BindKeyInputProcessor::handle(const InputEvent& event) {
    constexpr double JOY_DETECTION_THRESHOLD = 0.4;
    using Kind = InputEvent::Kind;
    bool isRightStick =
        event.kind == Kind::PadAxis && (event.axis == AXIS_RIGHT_X || event.axis == AXIS_RIGHT_Y);
    // A captured input stays until startCapture resets it. Meanwhile the right stick counts as
    // handled and the base class gets everything else.
    if (capturedEvent) return isRightStick || Super::handle(event); // the player is asked whether to take it
    // An axis counts at the moment it crosses the threshold: from 0.3 to 0.5 is new, from 0.5 to
    // 0.7 isn't. So a stick that was already held over isn't captured.
    bool isNew = event.kind == Kind::PadAxis ? std::abs(event.value) >= JOY_DETECTION_THRESHOLD &&
                                                   std::abs(event.before) < JOY_DETECTION_THRESHOLD
                                             : event.pressed && !event.repeat;
    // A mouse button without a name couldn't be shown in the row, so the wait goes on.
    if (event.kind == Kind::MouseButton) isNew &= !OptionsService::getMouseTranslations(event.button).empty();
    if (isNew) capturedEvent = OptionsService::bindingOf(event);
    if (capturedEvent) captured();
    return true;
}

void MouseRebind::onInput(InputEvent& event) {
    // While a capture waits, the overlay hands the clicks it receives to InputSystem; other events
    // are not passed on.
    if (passesOn && event.kind == InputEvent::Kind::MouseButton) InputSystem->handleEvent(event);
}

// ---- the list ----

void KeyBindingsPanel::onBuilt() {
    overlay = child<MouseRebind>("CaptureOverlay");
    auto on = [this](std::string_view name, const char* sound, auto act) {
        descendant<Button>(name)->pressed.connect(this, [=, this] {
            Audio->sound(sound);
            (this->*act)();
        });
    };
    on("ButtonApply", "gui_apply", &KeyBindingsPanel::apply);
    on("ResetButton", "gui_select", &KeyBindingsPanel::reset);
    on("CaptureButton", "gui_select", &KeyBindingsPanel::startCapture);
    on("ApplyInputButton", "gui_apply", &KeyBindingsPanel::takeCaptured);
    descendant<Button>("CancelButton")->pressed.connect(this, [] { Audio->sound("gui_cancel"); });
    descendant<Button>("CancelInputButton")->pressed.connect(this, [this] {
        Audio->sound("gui_cancel");
        if (capture) capture->close();
    });
}
void KeyBindingsPanel::onReady() {
    fill();
    // The rows are new, so they need the style after each fill; reset does the same.
    Style->init(this);
    InputSystem->grabFocus(descendant<Button>("ButtonApply"));
}

void KeyBindingsPanel::fill() {
    // Hiding these columns changes only what is seen: the rows still hold the key and mouse
    // bindings, and apply writes them back.
    bool byPadAlone = bool(BuildCustomization->hasFeature("disable_pc_options"));
    for (auto head : {"Keyboard", "Mouse"}) descendant<Control>(head)->setVisible(!byPadAlone);
    Node* list = descendant("List");
    while (!list->children().empty()) list->children()[0]->freeNow();
    // These are plain pointers to the rows just freed, so they must go too. The empty list also
    // tells the loop that the first group needs no separator above it.
    rows.clear();
    for (auto& [group, title, actions] : OptionsService::inputGroups()) {
        if (holds(Options->excludedInputGroups, group)) continue;
        if (!rows.empty()) list->add(make<Separator>());
        auto heading = list->add(make<Label>());
        heading->setText(title);
        heading->setLook("font", Value("gui/fontsettings/LargeFontSettings"));
        for (auto& [action, actionTitle] : actions) {
            auto row = list->add(make<KeyBinding>());
            row->init(action, actionTitle);
            row->requestChange.connect(this, &KeyBindingsPanel::ask);
            for (auto slot : {"KeyboardButton1", "KeyboardButton2", "MouseButton"})
                row->child<Control>(slot)->setVisible(!byPadAlone);
            rows.push_back(row);
        }
    }
    for (auto& control : rows.front()->children()) // at the first row, scrolls up to the heading above it
        if (auto button = as<Button>(control.get()))
            button->gotFocus.connect(this,
                                     [this] { descendant<ScrollBox>("ScrollContainer")->setScroll({}); });
}

// Shows the default keys. The player's own ones stay in force until the panel is applied.
void KeyBindingsPanel::reset() {
    hasChanges = true;
    // The rows copy what input() holds during fill, so the defaults must be set before it and the
    // stored keys loaded after it.
    input().resetActions();
    fill();
    Style->init(this);
    Options->loadKeyBindings();
}

void KeyBindingsPanel::apply() {
    for (auto row : rows) {
        // Without this, a replaced key would go on working beside the new one. An action whose
        // slots are all empty ends up without a binding.
        input().clearBindings(row->actionName);
        for (auto& binding : row->inputEvents)
            if (binding) input().bind(row->actionName, *binding);
    }
    // Saving must come before loading, which would otherwise bring back the old keys. The
    // listeners follow once the bindings are final.
    Options->saveKeybindings();
    Options->loadKeyBindings();
    tree().each<KeybindingListener>("keybindingListeners",
                                    [](auto& listener) { listener.onKeyBindingChanged(); });
    quit();
}

// ---- changing a key ----

void KeyBindingsPanel::ask(KeyBinding* row, size_t slot) {
    Audio->sound("gui_select");
    changing = row, changingSlot = slot;
    descendant<Label>("RebindingTitleLabel")
        ->setText(translated("options.keybindings.rebinding") + " \"" +
                  translated(row->child<Label>("Title")->text()) + "\"");
    auto keys = make<BindKeyInputProcessor>();
    // Set before integrate, because startCapture does nothing while capture is empty.
    capture = keys;
    keys->deviceId = deviceId;
    keys->popup = overlay;
    keys->globalInput = true;
    keys->captured.connect(this, &KeyBindingsPanel::showCaptured);
    keys->onStart.connect(this, &KeyBindingsPanel::startCapture);
    keys->stopping.connect(this, [this] {
        overlay->hide();
        // The row may be gone by now, for example after another fill; then no button takes the
        // focus.
        if (changing) InputSystem->grabFocus(changing->child<Button>(KeyBinding::controls[changingSlot]));
    });
    keys->integrate(parent());
}

void KeyBindingsPanel::startCapture() {
    if (!capture) return;
    // CaptureButton leads here again for another try, and handle listens for a new input only
    // while this is empty.
    capture->capturedEvent.reset();
    if (auto focused = Surface::of(this).focused())
        focused->releaseFocus(); // a focused button would react to the key that is to be bound
    overlay->passesOn = true;
    overlay->show();
    descendant<Label>("NewKeyLabel")->setText("options.keybindings.rebinding.inputprocessor");
    descendant<Control>("CaptureKeyControls")->hide();
    descendant<Control>("ErrorMessageLabel")->hide();
}

void KeyBindingsPanel::showCaptured() {
    constexpr const char* ERRORS[] = {"options.keybindings.rebinding.error.keyboard",
                                      "options.keybindings.rebinding.error.gamepad",
                                      "options.keybindings.rebinding.error.mouse"};
    // The input is in, so clicks are no longer handed on as something to bind.
    overlay->passesOn = false;
    bool fits = KeyBinding::takes(changingSlot, *capture->capturedEvent);
    descendant<Label>("NewKeyLabel")->setText(nameOf(*capture->capturedEvent, deviceId));
    descendant<Control>("CaptureKeyControls")->show();
    auto error = descendant<Label>("ErrorMessageLabel");
    // Slots 0 and 1 give index 0, slots 2 and 3 give 1, and slot 4 gives 2.
    error->setText(ERRORS[changingSlot / 2]);
    error->setVisible(!fits);
    auto take = descendant<Button>("ApplyInputButton");
    take->setDisabled(!fits);
    // With an input that doesn't fit, ApplyInputButton is disabled, so the focus goes to the
    // button for another try.
    InputSystem->grabFocus(fits ? take : descendant<Button>("CaptureButton"));
}

void KeyBindingsPanel::takeCaptured() {
    if (!capture || !capture->capturedEvent || !changing) return;
    changing->apply(changingSlot, *capture->capturedEvent);
    hasChanges = true;
    capture->close();
}
