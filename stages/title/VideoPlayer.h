// For exhibitions: plays short films of the game while nobody plays. The first input ends them and has no
// other effect.
#pragma once
#include "engine/ui/Control.h"
#include "systems/input/PopupInput.h"

class Film;

class VideoPlayer : public Control, public PopupWithKeys {
    NODE(VideoPlayer, Control)
public:
    double baseCountdown = 45; // seconds without input until the films start
    void start();
    void stop();
    PopupInput* makeKeys(int deviceId) override;

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;
    void onInput(InputEvent& event) override;

private:
    void show(size_t number);
    std::vector<Film*> films;
    size_t present = 0;
    double waited = 0; // seconds since the last input, or since the present film began
    Weak<PopupInput> keys;
};
