/*
 * Connects the developer buttons to sound and window settings and polls two keys each frame. The
 * interface is hidden by opacity, with the present state kept in isInterfaceShown, while muting
 * and the window mode are worked out afresh from the toggles and the window.
 */
#include "stages/level/DeveloperBox.h"
#include "content/shared/LightLineOfSight.h"
#include "content/view/PlayerCanvas.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/ui/Toggle.h"
#include "game/GameWorld.h"
#include "systems/audio/Audio.h"
#include "systems/options/Options.h"

REGISTER(DeveloperBox, c) {}

void DeveloperBox::onBuilt() {
    setVisible(GameWorld->devMode);
    for (auto name : {"MuteAmbienceButton", "MuteAllButton"})
        child<Toggle>(name)->changed.connect(this, &DeveloperBox::mute);
    child<Button>("SwitchModeButton")->pressed.connect(this, &DeveloperBox::switchMode);
}

void DeveloperBox::frame(double) {
    if (input().justPressed("f5"))
        tree().each<LightLineOfSight>("LightLineOfSight",
                                      [](auto& lamp) { lamp.setLightActive(!lamp.isLightActive()); });
    if (GameWorld->devMode && input().justPressed("hide_hud")) showInterface(!isInterfaceShown);
}

// Menus and popups stay visible, as they have the input.
void DeveloperBox::showInterface(bool shown) {
    isInterfaceShown = shown;
    auto show = [shown](Node* canvas, std::initializer_list<const char*> parts) {
        // A part that isn't in the canvas is skipped. Opacity becomes 1 or 0 and leaves visibility
        // alone, so a part hidden for another reason doesn't appear when the interface returns.
        for (auto part : parts)
            if (auto item = canvas->descendant<Node2D>(part)) item->setOpacity(shown);
    };
    show(parent(), {"FpsLabel", "TimeLabel", "GamepadLabel", "DeveloperBox"});
    tree().each<PlayerCanvas>("player-canvas", [&](PlayerCanvas& canvas) {
        show(&canvas, {"Hud", "ActionHintPopup", "SeatHint", "EventLabel", "TutorialManager"});
    });
}

// Both toggles lead here, and the volumes are rebuilt from their states: if all sound is unmuted
// while the ambience toggle is still on, only the ambience falls silent again.
void DeveloperBox::mute() {
    constexpr double SILENT_DECIBELS = -80;
    Options->updateAudioBusses(); // restores the player's volumes
    if (child<Toggle>("MuteAmbienceButton")->isOn()) Audio->setBusVolume("Ambience", SILENT_DECIBELS);
    if (child<Toggle>("MuteAllButton")->isOn()) Audio->setBusVolume("Master", SILENT_DECIBELS);
}

void DeveloperBox::switchMode() {
    using enum Window::Mode;
    auto& window = Program::current->room<Window>();
    // Both kinds of full screen count as full, so one press leads to a window from either.
    bool isFull = window.mode() == FullScreen || window.mode() == ExclusiveFullScreen;
    window.setMode(isFull ? Windowed : ExclusiveFullScreen);
    // The text names the mode that the next press brings, not the present one.
    child<Button>("SwitchModeButton")->setText(isFull ? "fullscreen" : "windowed");
}
