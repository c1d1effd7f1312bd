/*
 * Shows one conversion as an option of the popup, with its amounts, icons and rounded time, and
 * lets the player select it only if the converter is free and the team can pay.
 */
#include "content/gadgets/converter/ConversionOption.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include <cmath>

REGISTER(ConversionOption, c) {}

static constexpr const char* UNAFFORDABLE_COLOUR = "#ff7a5a";

void ConversionOption::fill(const Conversion& conversion, const std::string& teamId, bool isFree) {
    bool isAffordable = conversion.enoughResources(teamId);
    auto side = [this](const std::string& name, int amount, const std::string& resource) {
        descendant<Label>(name + "Label")->setText(std::to_string(amount));
        descendant<Picture>(name + "Icon")->setPicture(Texture::load("content/icons/icon_" + resource));
    };
    side("In", conversion.resourcesIn, conversion.from);
    side("Out", conversion.resourcesOut, conversion.to);
    auto price = descendant<Label>("InLabel");
    // The colour marks a lack of resources, and only while the converter is free. Clearing it
    // matters when an option is filled again after the team's stock has changed.
    isAffordable || !isFree ? price->clearLook("colour")
                            : price->setLook("colour", Value(UNAFFORDABLE_COLOUR));
    descendant<Label>("TimeLabel")
        ->setText(filled(translated("level.converter.popup.conversion.time"),
                         {{"time", int(std::lround(conversion.seconds(teamId)))}}));
    setOpacity(isAffordable || !isFree ? 1 : 0.6);
    setSelectable(isAffordable && isFree);
}
