// A short silent film that explains something: sprites of the game in a view of 160 x 90 pixels, shown three
// times as large. A timeline moves them; its clip is called "film".
//   scene: content/tutorials/Film
//   children: { View: { children: { Grenade: ..., Timeline: { class: Timeline, clips: { film: ... } } } } }
#pragma once
#include "engine/ui/Control.h"

class View;

class Film : public Control {
    NODE(Film, Control)
public:
    void play(); // plays from the beginning, in a loop
    void pause();
    bool isPlaying() const;
    void onBuilt() override;

private:
    View* view = nullptr;
};
