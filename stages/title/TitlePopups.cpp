// Popups over the menus of the title.
#include "content/shared/Overlay.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "stages/title/KeybindingResetPopup.h"
#include "stages/title/TitleMessagePopup.h"
#include "stages/title/TitleStage.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/options/Options.h"
#include "systems/telemetry/Backend.h"
#include "systems/telemetry/TelemetryPopup.h"

// True while the panel for hosting or joining a game is open.
static bool hasPanel(const Node* canvas) {
    // Looks among the canvas's direct children by node name, so a panel counts as open for as long
    // as its node exists.
    return canvas->child("HostSessionPanel") || canvas->child("JoinSessionPanel");
}

// Shared start of the popups here: overlay first, then an input object for the popup, whose
// stopping signal closes it. With a null opener no closing is connected, and the caller has to see
// to that with the returned keys.
PopupInput* TitleStage::openPopup(Control* popup, Control* opener, bool frees) {
    overlay->showOverlay();
    auto keys = PopupInput::makeFor(popup);
    if (opener) keys->stopping.connect(this, [=, this] { closePopup(popup, opener, frees); });
    keys->integrate(this);
    return keys;
}

void TitleStage::closePopup(Control* popup, Control* focusAfterwards, bool frees, bool hidesOverlay) {
    Audio->sound("gui_select");
    frees ? popup->freeNow() : popup->hide();
    // Checked after the popup is freed or hidden, so the control for the focus must not belong to
    // a popup that is freed.
    bool isThere = focusAfterwards->isVisibleInTree(); // false if it stands in a menu that is closed by now
    InputSystem->grabFocus(isThere ? focusAfterwards : button("NewGameButton"));
    if (hidesOverlay) overlay->hideOverlay();
    // Has an effect only if the menu hasn't come in yet, as after a message shown at the start.
    moveMenuIn(0.4);
}

PopupInput* TitleStage::openMessagePopup(const std::string& message, const std::string& additional,
                                         Control* focusAfterwards, bool hidesOverlay) {
    auto popup = makeScene<TitleMessagePopup>("stages/title/TitleMessagePopup");
    popup->setMessage(message, additional);
    canvas->add(popup);
    // The null opener keeps openPopup() from connecting a closePopup() of its own, which would
    // free the popup twice.
    auto keys = openPopup(popup, nullptr, true);
    keys->stopping.connect(this, [=, this] { closePopup(popup, focusAfterwards, true, hidesOverlay); });
    return keys;
}

void TitleStage::openPanel(std::string_view name, Button* opener) {
    auto panel = canvas->child<Control>(name);
    panel->show();
    InputSystem->grabFocus(panel->descendant<Button>("CancelButton"));
    // Not freed: this panel belongs to the canvas and is shown again next time.
    openPopup(panel, opener, false);
}
void TitleStage::openScene(const std::string& scene, Button* opener) {
    auto panel = makeScene<Control>(scene);
    panel->setName(panel->classInfo().name);
    canvas->add(panel);
    openPopup(panel, opener, true);
}

// ---- questions that must be answered ----

PopupInput* TitleStage::openTelemetryPopup() {
    auto popup = makeScene<TelemetryPopup>("systems/telemetry/TelemetryPopup");
    canvas->add(popup);
    auto keys = openPopup(popup, nullptr, false);
    keys->canClose = false;
    keys->stopping.connect(popup, &TelemetryPopup::moveOut);
    // Both answers share this handler. The weak pointer covers keys that are gone by then, and
    // desintegrating covers a second press while they are stopping.
    auto answer = [this, keys = Weak<PopupInput>(keys)](bool allowed) {
        if (!keys || keys->desintegrating) return; // answered already
        keys->desintegrate();
        decideAboutOnline(allowed);
    };
    popup->enableOnline.connect(this, [answer] { answer(true); });
    popup->disableOnline.connect(this, [answer] { answer(false); });
    return keys;
}

void TitleStage::decideAboutOnline(bool allowed) {
    Audio->sound("gui_select");
    Options->onlineMultiplayerDecided = true;
    Options->allowOnlineMultiplayer = allowed;
    Options->saveOptions();
    Backend->updateEnableTracking();
    if (!allowed) GameWorld->lastViewedOptionsCategory = "Game";
    // With the start mode JOIN the panel for joining opens over this question and still needs the
    // overlay after the answer.
    if (!hasPanel(canvas)) overlay->hideOverlay();
    moveMenuIn(0.3);
}

void TitleStage::openKeybindingPopup() {
    // Cleared before the popup opens, so the next visit to the title doesn't bring this notice
    // again.
    GameWorld->notifyKeybindingsReset = false;
    auto popup = makeScene<KeybindingResetPopup>("stages/title/KeybindingResetPopup");
    canvas->add(popup);
    auto keys = openPopup(popup, nullptr, false);
    keys->canClose = false;
    popup->confirmed.connect(this, [this, popup, keys = Weak<PopupInput>(keys)] {
        if (!keys || keys->desintegrating) return;
        keys->desintegrate();
        popup->moveOut();
        Audio->sound("gui_select");
        Options->resetKeyBindingsToDefault();
        moveMenuIn(0.3);
        overlay->hideOverlay();
    });
}
