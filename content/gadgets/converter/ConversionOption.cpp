#include "content/gadgets/converter/ConversionOption.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"

REGISTER(ConversionOption, c) {}

static constexpr const char* TOO_MUCH = "#ff7a5a";

void ConversionOption::onBuilt() {
    gotFocus.connect(this, [this] {
        Audio->sound("gui_hover");
        wear();
    });
    lostFocus.connect(this, &ConversionOption::wear);
    pointerEntered.connect(this, [this] {
        if (!hasFocus()) InputSystem->grabFocus(this);
    });
}

void ConversionOption::fill(const Conversion& conversion, bool isAffordable, bool isFree) {
    selectable = isAffordable && isFree;
    auto side = [this](const std::string& name, int amount, const std::string& resource) {
        descendant<Label>(name + "Label")->setText(std::to_string(amount));
        descendant<Picture>(name + "Icon")->setPicture(Texture::load("content/icons/icon_" + resource));
    };
    side("In", conversion.resourcesIn, conversion.from);
    side("Out", conversion.resourcesOut, conversion.to);
    auto price = descendant<Label>("InLabel");
    isAffordable || !isFree ? price->clearLook("colour") : price->setLook("colour", Value(TOO_MUCH));
    descendant<Label>("TimeLabel")
        ->setText(filled(translated("level.converter.popup.conversion.time"),
                         {{"time", formatted("%.2f", conversion.time)}}));
    setOpacity(selectable || !isFree ? 1 : 0.6);
    wear();
}

void ConversionOption::wear() {
    const char* state = hasFocus() ? "hover" : selectable ? "normal" : "disabled";
    setLook("panel", Value("gui/buttons/button_" + std::string(state)));
}

void ConversionOption::onInput(InputEvent& event) {
    if (event.kind != InputEvent::Kind::MouseButton || event.button != MOUSE_LEFT) return;
    event.handled = true;
    if (event.pressed) mouse_selected();
}
