#include "content/pause/HelpCard.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/actionhint/ActionHintEntry.h"
#include "engine/scene/Scene.h"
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
    Tarrow* player = Tarrows->getLocalTarrowByDeviceId(deviceId);
    if (!player) player = Tarrows->first();
    bool withPad = Options->useGamepad(deviceId);
    auto settings = player ? Options->getInputSettingsForTarrow(*player, !withPad) : nullptr;
    bool withMouse = !withPad && (Options->useMouseKolvGameplay || (settings && settings->useMouse));
    show("Gamepad", withPad);
    show("Mouse", withMouse);
    show("Keyboard", !withPad && !withMouse);
    tree().each<Control>("hide_for_gamepad", [=](Control& each) { each.setVisible(!withPad); });
    if (player) listKeys(player->techId);
    show("Aim", player && player->hasMouseGameplay);
    show("BattleMouse", withMouse && !Options->useMouseKolvGameplay); // tells of the option until it is on
    descendant("Aim")->child<Label>()->setText(settings ? settings->aimText(withPad) : "");
    if (!withPad) return;
    bool newer = bool(BuildCustomization->hasFeature("force_ps5_controller_layout"));
    std::string picture = Options->getGamepadName(deviceId) != "playstation" ? "gui/gamepad_controller"
                          : newer                                            ? "gui/gamepad_controller_ps5"
                                                                             : "gui/gamepad_controller_ps4";
    descendant<Picture>("PadPicture")->setPicture(Texture::load(picture));
}

// Lists the keys of a kind of Tarrow. All kinds can move, pick up and drop. Further keys are named in the
// kind's record.
void HelpCard::listKeys(const std::string& kind) {
    descendant("Move")->child<Label>("Label")->setText("pause.help.move." + kind);
    Ids listed;
    for (auto row : {"Pickup", "Drop"}) {
        auto words = descendant(row)->child<TarrowLabel>("Label");
        words->showFor(kind);
        listed.push_back(words->text());
    }
    auto others = descendant("Others");
    for (auto& row : others->children()) row->free();
    Value keys = traitOf(kind, "keys");
    if (keys.isNone()) return;
    for (auto& [key, title] : keys.dict()) {
        if (holds(listed, title.text())) continue;
        auto row = makeScene<ActionHintEntry>("content/view/actionhint/action_hint_entry");
        row->setup(kind + "_" + key.text(), title.text());
        others->add(row);
    }
}

void TarrowLabel::showFor(const std::string& kind) {
    std::string own = Action::actionOf(kind, action);
    // Some kinds of Tarrow use a common key for `action`, such as that of "ui_select", instead of one of
    // their own. They get the text for `action`.
    setText("options.keybindings.action.tarrow." +
            (own.starts_with(kind + "_") ? own.substr(kind.size() + 1) : action));
}
