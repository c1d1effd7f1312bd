/*
 * Writes the name of the bound key or pad button in brackets, such as "[A]". concreteAction()
 * turns a general Kolv action into a bound one, and updateGlyphs() then takes the first binding of
 * it that suits the device. This is repeated on entering and on a change of input method.
 */
#include "gui/action/Action.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"

REGISTER(Action, c) {
    c.field("action", &Action::action)
        .field("mode", &Action::mode)
        .field("forceMode", &Action::forceMode)
        .field("kolvId", &Action::kolvId);
}

void Action::onBuilt() {
    join("gamepadListeners");
    setTranslates(false);
}

std::string Action::concreteAction() const {
    std::string kolv = kolvId.empty() ? "kolv1" : kolvId;
    if (action == "kolv_fire") return kolv + "_fire";
    // Only kolv2 and kolv3 get a "_special" action; for another, such as kolv1, the fire action is
    // named instead.
    if (action == "kolv_special") return kolv + (kolv == "kolv2" || kolv == "kolv3" ? "_special" : "_fire");
    return action;
}

void Action::updateGlyphs() {
    // Unless it is forced, the mode is replaced by the view's mark on each update.
    if (!forceMode) {
        std::string device = View::of(this).mark("deviceType").text();
        mode = device.empty() ? "adaptive" : device;
    }
    bool pad = mode == "gamepad" || (mode == "adaptive" && Options->singleplayerUseGamepad);
    // Stays when no binding suits the device.
    std::string name = "?";
    for (auto& binding : input().bindings(concreteAction())) {
        if (binding.isPad() != pad || binding.kind == Binding::Kind::MouseButton) continue;
        constexpr std::string_view BUTTONS[] = {"A", "B",  "X",  "Y", "Back", "Home", "Start", "L",
                                                "R", "LB", "RB", "^", "v",    "<",    ">"};
        constexpr std::string_view AXES[] = {"L", "L", "R", "R", "LT", "RT"};
        // The remainder keeps an unexpected code inside the table.
        if (binding.kind == Binding::Kind::PadButton)
            name = BUTTONS[size_t(binding.code) % std::size(BUTTONS)];
        else if (binding.kind == Binding::Kind::PadAxis)
            name = AXES[size_t(binding.code) % std::size(AXES)];
        else
            name =
                input().keyName(binding.kind == Binding::Kind::Physical ? input().inLayout(Key(binding.code))
                                                                        : Key(binding.code));
        break;
    }
    setText("[" + name + "]");
}
