// What an exhibition shows while nobody plays: short films of the game, one after the other. The first touch
// ends them and chooses nothing.
#pragma once
#include "engine/ui/Control.h"
#include "systems/input/PopupInput.h"

class Film;

class VideoPlayer : public Control, public PopupWithKeys {
    NODE(VideoPlayer, Control)
public:
    double baseCountdown = 45; // seconds in which nobody touches anything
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
    double waited = 0; // since the last touch; while it plays, since the present film began
    Weak<PopupInput> keys;
};
