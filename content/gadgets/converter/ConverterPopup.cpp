/*
 * Builds one option for each offered conversion, then shows either those that the team may start
 * or the one that is running. The options are made once in `onBuilt`; `update` only hides, shows
 * and fills them, first in `onReady` and then in each frame while the popup is in. Choices are
 * merely noted in `chosen` and `queueSelected`, and `closed` hands them to the converter.
 */
#include "content/gadgets/converter/ConverterPopup.h"
#include "content/gadgets/converter/ConversionOption.h"
#include "content/gadgets/converter/Converter.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "systems/data/Data.h"

REGISTER(ConverterPopup, c) {}

bool ConverterPopup::open(Converter* converter, Tarrow* tarrow) {
    auto popup = makeScene<ConverterPopup>("content/gadgets/converter/ConverterPopup");
    // Must be set before the popup gets ready, because `onReady` reads the converter's team
    // without a check.
    popup->converter = converter;
    return popup->GadgetPopup::open(tarrow, {});
}
void ConverterPopup::chose(PopupOption& option) { chosen = as<ConversionOption>(&option)->type; }

void ConverterPopup::onBuilt() {
    auto list = descendant("Conversions");
    for (auto type : OFFERED_CONVERSIONS) {
        auto option = makeScene<ConversionOption>("content/gadgets/converter/ConversionOption");
        option->type = type;
        options.push_back(option);
        list->add(option);
    }
    descendant<Toggle>("ButtonQueue")->changed.connect(this, [this](bool on) { queueSelected = on; });
}
void ConverterPopup::onReady() {
    const std::string& teamId = converter->teamId;
    auto queue = descendant<Toggle>("ButtonQueue");
    queue->setVisible(bool(Data->ofOr(teamId, ".converter.queue", false)));
    // Silent, so that showing the stored setting doesn't pass for a switch by the player and fill
    // `queueSelected`.
    queue->setOnSilently(bool(Data->ofOr(teamId, ".converter.queueselected", false)));
    update();
    Super::onReady();
}

// Other players go on while the popup is open: the stock may change, or another player may start a conversion
// first.
void ConverterPopup::frame(double) {
    if (isIn) update();
}
void ConverterPopup::update() {
    if (!converter) return;
    bool isFree = converter->state == Converter::State::IDLE;
    for (auto each : options) {
        auto option = as<ConversionOption>(each);
        Conversion conversion = Conversion::of(option->type, converter->teamId);
        // A busy converter leaves just its current conversion visible, even if that is no longer
        // offered.
        option->setVisible(isFree ? conversion.isOffered() : option->type == converter->lastConversion);
        if (option->isVisible()) option->fill(conversion, converter->teamId, isFree);
    }
    descendant("LabelPick")->as2D()->setVisible(isFree);
    auto progress = descendant<Label>("LabelInProgress");
    progress->setVisible(!isFree);
    // Rounded up: 0.2 seconds left still read as 1.
    progress->setText(filled(translated("level.converter.popup.queue.block"),
                             {{"time", int(std::ceil(converter->processingCountdown))}}));
}

void ConverterPopup::closed() {
    if (!converter || !tarrow) return;
    // Unset means untouched and sends nothing, while a set `false` is sent as QUEUE_OFF. One
    // closing can send both this and a conversion.
    if (queueSelected) converter->use(tarrow, *queueSelected ? Converter::QUEUE_ON : Converter::QUEUE_OFF);
    if (chosen != ConversionType::NONE) converter->use(tarrow, int(chosen));
}
