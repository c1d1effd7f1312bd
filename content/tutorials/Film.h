// A short silent scene that shows what words would have to explain: sprites of the game in a view of 160 x 90
// pixels, three times as large, moved by a timeline whose clip is called "film".
//   scene: content/tutorials/Film
//   children: { View: { children: { Grenade: ..., Timeline: { class: Timeline, clips: { film: ... } } } } }
#pragma once
#include "engine/ui/Control.h"

class View;

class Film : public Control {
    NODE(Film, Control)
public:
    void play(); // from its beginning, again and again
    void pause();
    bool isPlaying() const;
    void onBuilt() override;

private:
    View* view = nullptr;
};
