// A hint that shows when it becomes useful, and never again once the player has done what it teaches.
//   bool Tarrow1PickupTutorial::process_trigger(double) { return !driller()->carryables.empty(); }
#pragma once
#include "engine/ui/Container.h"

class Tarrow;

class Tutorial : public Container {
    NODE(Tutorial, Container)
public:
    // ---- settings of the scene ----
    bool isFullscreen = false, showOnSummaryPopup = true, triggerDuringWave = false;
    std::string summaryCategory;
    double moveOutAfter = 30, moveInDelay = 2, listeningDelay = 0, minTimeToWave = 20; // seconds

    // ---- told by whoever shows it ----
    std::string id;
    Weak<Node> tutorialParent; // what it talks about
    Weak<Tarrow> tarrow;       // of the player who sees it

    virtual bool process_trigger(double /*dt*/) { return triggered; } // should it show now?
    virtual void process_confirm(double /*dt*/) {} // confirms if it has nothing left to teach
    virtual void beforeMoveIn() {}
    virtual void onMovedIn() {}
    virtual void onMoveOut() {}
    void trigger() { triggered = true; }
    void confirm() { confirmed = true; }
    bool triggered = false, confirmed = false;

protected:
    // Of a text "Press|to pick up": the two sides of a key's picture.
    void splitTutorialText(std::string_view textId, std::string_view label1, std::string_view label2);
};
