#include "content/gadgets/converter/ConverterPopup.h"
#include "content/gadgets/converter/ConversionOption.h"
#include "content/gadgets/converter/Converter.h"
#include "content/shared/Overlay.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(ConverterPopup, c) {}

namespace {
constexpr double SLIDE_IN = 0.6, SLIDE_OUT = 0.3; // seconds

void dim(const Tarrow* tarrow, bool on) {
    auto view = Level->viewports && tarrow ? Level->viewports->getViewportContainer(tarrow) : nullptr;
    if (!view || !view->getPlayerUICanvas()) return;
    Overlay* overlay = view->getPlayerUICanvas()->overlay;
    on ? overlay->showOverlay() : overlay->hideOverlay();
}
} // namespace

bool ConverterPopup::open(Converter* converter, Tarrow* tarrow) {
    auto view = Level->viewports ? Level->viewports->getViewportContainer(tarrow) : nullptr;
    if (!view || !view->getPlayerUICanvas()) return false;
    auto popup = makeScene<ConverterPopup>("content/gadgets/converter/ConverterPopup");
    popup->converter = converter, popup->tarrow = tarrow;
    view->getPlayerUICanvas()->add_popup(popup);

    auto keys = make<SelectionPopupInputProcessor>();
    keys->deviceId = tarrow->deviceId;
    keys->popup = popup;
    keys->blockAllKeys = keys->blockStickMove = true;
    for (auto option : popup->options)
        option->mouse_selected.connect(keys, [=] { keys->trySelectOption(option); });
    keys->option_selected.connect(popup, [popup](SelectableOption* option) {
        popup->chosen = static_cast<ConversionOption*>(option)->type;
    });
    keys->onStart.connect(popup, &ConverterPopup::moveIn);
    keys->onStop.connect(popup, &ConverterPopup::closed);
    keys->integrate(Level->stage);
    return true;
}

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
    queue->setOnSilently(bool(Data->ofOr(teamId, ".converter.queueselected", false)));
    update();
    Style->init(this);
    setPosition({shownPlace().x, outerSize().y});
}

SelectableOption* ConverterPopup::getFocussedOption() const {
    auto found = std::ranges::find_if(options, [](auto option) { return option->hasFocus(); });
    return found == options.end() ? nullptr : *found;
}

// Others play on meanwhile: the stock changes, and somebody else may have been quicker.
void ConverterPopup::frame(double) {
    if (isIn) update();
}
void ConverterPopup::update() {
    if (!converter) return;
    bool isFree = converter->state == Converter::State::IDLE;
    for (auto option : options) {
        Conversion conversion = Conversion::of(option->type, converter->teamId);
        option->setVisible(isFree ? conversion.isOffered() : option->type == converter->lastConversion);
        if (option->isVisible())
            option->fill(conversion, conversion.enoughResources(converter->teamId), isFree);
    }
    descendant("LabelPick")->as2D()->setVisible(isFree);
    auto progress = descendant<Label>("LabelInProgress");
    progress->setVisible(!isFree);
    progress->setText(filled(translated("level.converter.popup.queue.block"),
                             {{"time", int(std::ceil(converter->processingCountdown))}}));
}

void ConverterPopup::moveIn() {
    isIn = true;
    if ((halts = GameWorld->can_pause_game())) GameWorld->pause();
    dim(tarrow, true);
    slideTo(shownPlace(), SLIDE_IN, Way::Out);
    InputSystem->grabFocus(descendant<Button>("CancelButton"));
}
void ConverterPopup::moveOut() {
    isIn = false;
    dim(tarrow, false);
    if (Control* focused = as<Control>(getFocussedOption())) focused->releaseFocus();
    slideTo({position().x, outerSize().y}, SLIDE_OUT, Way::In).call([this] { free(); });
}

void ConverterPopup::closed() {
    if (halts) GameWorld->unpause(); // though others may have come since
    moveOut();
    if (!converter || !tarrow) return;
    if (queueSelected) converter->use(tarrow, *queueSelected ? Converter::QUEUE_ON : Converter::QUEUE_OFF);
    if (chosen != ConversionType::NONE) converter->use(tarrow, int(chosen));
}
