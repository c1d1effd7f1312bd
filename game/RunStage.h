// The stage of a run, as the rules of that run know it: `Level->stage` has this ability.
#pragma once
#include "engine/core/Signal.h"
#include <string>
#include <vector>

class Node;
struct InputEvent;

// The panel that ends a run, each mode's own. It is a Control.
struct EndingPanel {
    virtual ~EndingPanel() = default;
    virtual void moveIn() = 0;
    virtual void updateFocus() = 0;         // something over it has closed
    virtual void focusMineViewButton() = 0; // the players come back from there
};

struct RunStage {
    virtual ~RunStage() = default;
    bool is_level_built = false;
    Signal<> level_built;
    std::vector<std::string> presentPlayerIds; // whose Tarrows have been there already
    bool blockMusic = false;                   // the mode plays music of its own
    virtual void stopTarrowInput() = 0;
    virtual double playGameLostAnimation() = 0; // seconds until all cameras are home
    virtual void showEndingPanel(EndingPanel* panel) = 0;
    virtual void startMineView(const InputEvent* input = nullptr) = 0; // that asked for it
    virtual void openOverAll(Node* popup) = 0;
};
