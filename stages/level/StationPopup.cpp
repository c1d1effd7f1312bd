/*
 * Shows key hints in a panel that slides up from the lower edge of its parent. The labels are
 * filled from the current bindings when the panel is ready and again when the input method
 * changes. outside gives the hidden place, and both slides are worked out from it, so they follow
 * the parent's present size.
 */
#include "stages/level/StationPopup.h"
#include "engine/input/Input.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "systems/style/Style.h"

REGISTER(StationPopup, c) {}

namespace {
constexpr double SLIDE = 0.3, WAIT = 0.3, GONE = 0.5; // seconds

std::string keyOf(std::string_view action, bool pad) {
    constexpr std::string_view BUTTONS[] = {"A", "B", "X", "Y"};
    // The first binding that fits the device wins. Pad buttons with a code above 3 have no letter
    // here and are passed over, so an action bound only to those shows "?".
    for (auto& binding : input().bindings(action)) {
        bool hasLetter = binding.kind == Binding::Kind::PadButton && binding.code < int(std::size(BUTTONS));
        if (pad && hasLetter) return std::string(BUTTONS[binding.code]);
        // A physical binding means a place on the keyboard, so it is turned into the key of the
        // player's layout before it is named.
        if (!pad && binding.isKey())
            return input().keyName(binding.kind == Binding::Kind::Physical ? input().inLayout(Key(binding.code))
                                                                           : Key(binding.code));
    }
    return "?";
}
} // namespace

void StationPopup::onReady() {
    Style->init(this);
    onInputMethodChanged();
    setPosition(outside());
}

// Each label that names a key bears the name of its action.
void StationPopup::onInputMethodChanged() {
    for (auto action : {"kolv_battle", "kolv_upgrades", "ui_cancel"})
        descendant<Label>(action)->setText("[" + keyOf(action, Options->useGamepad(deviceId)) + "]");
}

Vec2 StationPopup::outside() const {
    Vec2 room = as<Control>(parent())->size();
    // The parent must be a Control. Rounded down to a whole x: a room 801 wide and a panel 300
    // wide give 250, not 250.5.
    return {std::floor((room.x - size().x) / 2), room.y};
}
void StationPopup::slideTo(Vec2 goal, Way way, double delay) {
    if (sliding) sliding->kill();
    sliding = &tween().to(this, "position", goal, SLIDE).ease(Easing::Cubic, way).delay(delay);
}

void StationPopup::moveIn(bool delay) {
    if (std::exchange(isIn, true)) return;
    // In a room 600 high, a panel 80 high goes from y 600 to 520.
    slideTo(outside() - Vec2(0, size().y), Way::Out, delay ? WAIT : 0);
}
// During a battle it is out already when its player has to leave the seat.
void StationPopup::moveOut(bool freeOnMovedOut) {
    if (std::exchange(isIn, false)) slideTo(outside(), Way::In);
    // Outside the check of isIn, so that a panel already out is deleted too. GONE outlasts SLIDE,
    // which lets a running slide finish.
    if (freeOnMovedOut) after(GONE, [this] { free(); });
}
