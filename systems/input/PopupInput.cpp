/*
 * Keeps focus and keys inside an open popup. At the start it remembers the focused control and
 * makes those behind the popup unfocusable; at the stop it undoes this, emits `stopping` and gives
 * the focus back. Popups can lie over each other and end in any order, so the processors find each
 * other through the group "popupInputs" and correct each other's lists.
 */
#include "systems/input/PopupInput.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/Surface.h"
#include "systems/audio/Audio.h"
#include "systems/input/ControllerScrollInputProcessor.h"
#include "systems/input/InputSystem.h"
#include <algorithm>

REGISTER(PopupInput, c) {}

static PopupInput* scrollingKeys(const Control* popup) {
    auto keys = make<ControllerScrollInputProcessor>();
    keys->scrollTarget = popup->descendant<ScrollBox>("*ScrollContainer");
    return keys;
}
PopupInput* PopupInput::makeFor(Control* popup, int deviceId) {
    auto own = as<PopupWithKeys>(popup);
    PopupInput* keys = own ? own->makeKeys(deviceId) : scrollingKeys(popup);
    // Set after makeKeys(), so these values replace whatever a popup's own processor has chosen
    // for them.
    keys->popup = popup;
    keys->deviceId = deviceId;
    keys->globalInput = keys->blockAllKeys = true;
    return keys;
}

void PopupInput::handleStart() {
    if (!popup) return;
    if (auto button = popup->descendant<Button>("CancelButton"))
        button->pressed.connect(this, &PopupInput::cancel);
    Control* focused = Surface::of(tree().root()).focused();
    // A control inside the popup is no place to return to, as it goes away with the popup.
    if (focused && !popup->isAbove(focused)) focusBefore = focused;
    // Another popup opened in this frame and made our controls unfocusable, as if it covered them: undo that.
    Weak<Node> twin;
    tree().each<PopupInput>("popupInputs", [&](PopupInput& other) {
        auto isOwn = [this](auto& control) { return control && popup->isAbove(control); };
        for (auto& control : other.covered)
            if (isOwn(control)) control->focusable = true;
        if (std::erase_if(other.covered, isOwn) > 0) twin = other.popup;
    });
    join("popupInputs");
    cover(tree().root());
    // If no focus was found to return to, the first visible control of the other new popup gets it
    // later, so that the keys work there once this one closes.
    auto isNext = [&](auto& control) { return twin && twin->isAbove(control) && control->isVisibleInTree(); };
    auto next = std::ranges::find_if(covered, isNext);
    if (!focusBefore && next != covered.end()) focusBefore = *next;
}
void PopupInput::handleStop() {
    // If a popup over this one stays open, it now also covers the controls that this one covered.
    PopupInput* above = nullptr;
    auto isOwn = [this](auto& control) { return popup && control && popup->isAbove(control); };
    tree().each<PopupInput>("popupInputs", [&](PopupInput& other) {
        if (std::ranges::any_of(other.covered, isOwn)) above = &other;
    });
    // If A covers five controls and B, over A, covers two of A's, B holds all seven once A ends.
    // They become focusable again only when B ends too.
    for (auto& control : std::exchange(covered, {}))
        if (above)
            above->covered.push_back(control);
        else if (control)
            control->focusable = true;
    // The popup above would return the focus into this one, which is closing, so it takes over our
    // older target.
    if (above && isOwn(above->focusBefore)) above->focusBefore = focusBefore;
    stopping();
    // Asked only after `stopping`, as a listener may have moved the focus or freed the popup. A
    // focus outside the popup is left alone.
    Control* focused = Surface::of(tree().root()).focused();
    if (focusBefore && (!focused || (popup && popup->isAbove(focused)))) InputSystem->grabFocus(focusBefore);
}

void PopupInput::cover(const Node* below) {
    for (auto& child : below->children()) {
        if (child.get() == popup || child->pictureRole() == PictureRole::View)
            continue; // views have a focus of their own
        auto control = as<Control>(child.get());
        // Controls that were unfocusable before aren't recorded, or handleStop() would wrongly
        // make them focusable.
        if (control && control->focusable) {
            control->focusable = false;
            covered.emplace_back(control);
        }
        cover(child.get());
    }
}

void PopupInput::becameLeaf() {
    if (focusControlOnLeaf) InputSystem->grabFocus(focusControlOnLeaf);
    Super::becameLeaf();
}

// Moves the choice to "Cancel", which then says that it discards the changes. The next press does so.
bool PopupInput::asksFirst() const {
    auto panel = as<PanelWithChanges>(popup.get());
    // Clearing `hasChanges` lets the next press close the popup. A click on the button itself goes
    // to cancel(), which doesn't ask.
    if (!panel || !std::exchange(panel->hasChanges, false)) return false;
    auto button = popup->descendant<Button>("CancelButton");
    button->setText("options.discard");
    Audio->sound("gui_quit_ask");
    InputSystem->grabFocus(button);
    return true;
}

bool PopupInput::buttonEvent(const InputEvent& event) {
    if (canClose && (justPressed(event, "ui_cancel") || justPressed(event, "escape"))) {
        if (!asksFirst()) close();
        return true;
    }
    if (justPressed(event, "ui_select")) {
        confirmed();
        return true;
    }
    // With `blockAllKeys`, releases and unknown keys are used up too, and so is cancel while
    // `canClose` is false.
    return blockAllKeys && !justPressed(event, "cheats");
}
