#include "content/pause/HelpCard.h"
#include "engine/input/Input.h"
#include "engine/ui/Picture.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Kinds.h"
#include "systems/options/Options.h"
#include "systems/options/TarrowInputSettings.h"

REGISTER(HelpCard, c) {}
REGISTER(TarrowLabel, c) { c.field("action", &TarrowLabel::action); }

void HelpCard::fill(int deviceId) {
    auto show = [this](std::string_view name, bool shown) { descendant<Control>(name)->setVisible(shown); };
    bool withPad = Options->useGamepad(deviceId);
    Tarrow* knownPlayer = Tarrows->getLocalTarrowByDeviceId(deviceId);
    std::string kind = knownPlayer ? knownPlayer->techId : "";
    bool walks = bool(traitOf(kind, "stands"));
    descendant("Move")->child<Label>("Label")->setText(walks ? "pause.help.walk" : "pause.help.dig");
    for (auto [row, deed] : {std::pair{"Jump", "_jump"}, {"Rope", "_rope"}}) {
        bool has = input().hasAction(kind + deed);
        show(row, has);
        if (has) descendant(row)->child<Action>("Action")->setAction(kind + deed);
    }
    bool withMouse = !withPad && (Options->useMouseKolvGameplay ||
                                  (knownPlayer && Options->getInputSettingsForDevice(deviceId)->use_mouse));
    show("Gamepad", withPad);
    show("Mouse", withMouse);
    show("Keyboard", !withPad && !withMouse);
    tree().each<Control>("hide_for_gamepad", [=](Control& each) { each.setVisible(!withPad); });
    if (!withPad) return;
    bool newer = bool(BuildCustomization->has_feature("force_ps5_controller_layout"));
    std::string picture = Options->getGamepadName(deviceId) != "playstation" ? "gui/gamepad_controller"
                          : newer                                            ? "gui/gamepad_controller_ps5"
                                                                             : "gui/gamepad_controller_ps4";
    descendant<Picture>("PadPicture")->setPicture(Texture::load(picture));
}

void TarrowLabel::onEnter() {
    Tarrow* first = Tarrows->first();
    if (!first) return;
    std::string own = Action::actionOf(first->techId, action), kind = first->techId + "_";
    setText("options.keybindings.action.tarrow." + // one that all have, as "ui_select", says nothing of it
            (own.starts_with(kind) ? own.substr(kind.size()) : action));
}
