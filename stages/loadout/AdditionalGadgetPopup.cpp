/*
 * Builds the list of gadgets when the popup is ready and emits the id of the one whose button is
 * pressed. The row without a gadget comes first, then the possible gadgets by title.
 */
#include "stages/loadout/AdditionalGadgetPopup.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(AdditionalGadgetPopup, c) {}

static std::string titleOf(const std::string& id) { return translated("upgrades." + id + ".title"); }

void AdditionalGadgetPopup::onReady() {
    child<ColourRect>("Overlay")->colour = Style->OVERLAY_COLOR_IN;
    auto possible = GameWorld->getPossibleAdditionalGadgets(place, "team1",
                                                            GameWorld->unlocks->getAssignmentUpgradeLimits());
    descendant<Control>("LabelUnlock")->setVisible(possible.isMissingGadgets);
    // Sorts by the translated title in lower case, so the order follows the language in use and
    // not the ids.
    std::ranges::sort(possible.gadgets, {}, [](auto& id) { return lowerCase(titleOf(id)); });
    addRow("", true);
    // A gadget that is possible but not available still gets its row, with the button disabled.
    for (auto& id : possible.gadgets) addRow(id, holds(possible.availableGadgets, id));
    Style->init(this);
    // A row adds picture, name and button in this order, so child 2 is the button of the first
    // row, which is enabled in every case.
    InputSystem->grabFocus(as<Button>(descendant("Gadgets")->children()[2].get()));
}

void AdditionalGadgetPopup::addRow(const std::string& id, bool isAvailable) {
    auto rows = descendant("Gadgets");
    auto picture = rows->add(make<Picture>());
    if (!id.empty()) picture->setPicture(Data->loadIconOrFallback("content/icons/" + id));
    auto name = rows->add(make<Label>());
    name->setText(id.empty() ? "level.gameover.keepgadget.none" : "upgrades." + id + ".title");
    name->setExpand({1, 0});
    auto take = rows->add(make<Button>());
    take->setText("loadout.select");
    take->setDisabled(!isAvailable);
    // The id is captured as a copy, because the list it refers to ends with onReady.
    take->pressed.connect(this, [this, id] {
        Audio->sound("gui_confirm");
        selected(id);
    });
}
