/*
 * Runs a popup from opening to removal. open puts the panel on its player's canvas and hands the
 * choosing to an input processor, whose start and stop signals drive moveIn and moveOut. Keys and
 * mouse share one highlight, the focus, from which each option derives its look. The popup frees
 * itself, either at once when there is no canvas or after it has slid out.
 */
#include "content/gadgets/GadgetPopup.h"
#include "content/shared/Overlay.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(PopupOption, c) {}
REGISTER(GadgetPopup, c) {}

static constexpr double SLIDE_IN_SECONDS = 0.6, SLIDE_OUT_SECONDS = 0.3;

// ---- one thing to choose ----

void PopupOption::onBuilt() {
    gotFocus.connect(this, [this] {
        Audio->sound("gui_hover");
        wear();
    });
    lostFocus.connect(this, &PopupOption::wear);
    // The mouse only moves the focus; the handler of gotFocus then plays the sound and changes the
    // look.
    pointerEntered.connect(this, [this] {
        if (!hasFocus()) InputSystem->grabFocus(this);
    });
}
void PopupOption::setSelectable(bool may) {
    selectable = may;
    wear();
}
void PopupOption::wear() {
    // Focus goes first, so even an option that can't be chosen is lit while it has the focus.
    const char* state = hasFocus() ? "hover" : selectable ? "normal" : "disabled";
    setLook("panel", Value("gui/buttons/button_" + std::string(state)));
}
void PopupOption::onInput(InputEvent& event) {
    if (event.kind != InputEvent::Kind::MouseButton || event.button != MOUSE_LEFT) return;
    // The release is consumed as well, so that neither half of a click is left for other nodes.
    event.handled = true;
    if (event.pressed) mouseSelected();
}

// ---- opening and closing the popup ----

static PlayerCanvas* canvasOf(const Tarrow* tarrow) {
    auto view = Level->viewports && tarrow ? Level->viewports->getViewportContainer(tarrow) : nullptr;
    return view ? view->getPlayerUICanvas() : nullptr;
}

bool GadgetPopup::open(Tarrow* user, Ways ways) {
    PlayerCanvas* canvas = canvasOf(user);
    if (!canvas) return free(), false;
    tarrow = user;
    canvas->addPopup(this);
    Tarrow* pointing = Tarrows->getLocalMouseUser();
    if (pointing && pointing->teamId != user->teamId) // a player of the other team uses the mouse
        for (auto option : options) option->mouse = Mouse::Ignore;

    auto keys = make<SelectionPopupInputProcessor>();
    keys->deviceId = user->deviceId;
    keys->popup = this;
    keys->blockAllKeys = keys->blockStickMove = true;
    keys->endAfterSelection = !ways.staysOpen;
    // Options have to be in the list by now: one that is added later gets no connection for
    // clicks.
    for (auto option : options) option->mouseSelected.connect(keys, [=] { keys->trySelectOption(option); });
    keys->optionSelected.connect(this, [this](SelectableOption* option) { chose(*as<PopupOption>(option)); });
    keys->onStart.connect(this, &GadgetPopup::moveIn);
    keys->onStop.connect(this, &GadgetPopup::moveOut);
    // This comes last, so that the handlers above are connected before the processor can start.
    keys->integrate(Level->stage);
    return true;
}

void GadgetPopup::onReady() {
    Style->init(this);
    setPosition(outside());
}

SelectableOption* GadgetPopup::getFocussedOption() const {
    auto found = std::ranges::find_if(options, [](auto option) { return option->hasFocus(); });
    return found == options.end() ? nullptr : *found;
}

void GadgetPopup::moveIn() {
    isIn = true;
    // The answer is kept for moveOut, so that a popup which didn't pause the game doesn't end a
    // pause either.
    if ((halts = GameWorld->canPauseGame())) GameWorld->pause();
    dim(true);
    slideTo(shownPlace(), SLIDE_IN_SECONDS, Way::Out);
    InputSystem->grabFocus(descendant<Button>("CancelButton"));
}
void GadgetPopup::moveOut() {
    if (halts) GameWorld->unpause(); // ends the pause even if other players have joined since it began
    isIn = false;
    dim(false);
    if (Control* focused = as<Control>(getFocussedOption())) focused->releaseFocus();
    // The panel keeps its x and leaves downwards. It is freed only after the slide, so closed()
    // below still runs on a living popup.
    slideTo({position().x, outerSize().y}, SLIDE_OUT_SECONDS, Way::In).call([this] { free(); });
    closed();
}
void GadgetPopup::dim(bool on) const {
    // The canvas is looked up anew each time, as the player's view may have gone since the popup
    // opened; then nothing is dimmed.
    PlayerCanvas* canvas = canvasOf(tarrow);
    if (canvas) on ? canvas->overlay->showOverlay() : canvas->overlay->hideOverlay();
}
