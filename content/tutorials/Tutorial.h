// A hint that shows when it becomes useful. It never comes again once it has been shown for its whole time or
// the player has done what it teaches.
//   bool Tarrow1PickupTutorial::processTrigger(double) {
//       return driller(*this) && !driller(*this)->carryables.empty();
//   }
//
// Most slide in at the lower edge of their player's view and leave by themselves. A full-screen hint pauses
// the game, except over a network, and stays until it is confirmed.
#pragma once
#include "engine/math/Easing.h"
#include "engine/ui/PanelBox.h"
#include "game/Listeners.h"
#include "systems/data/Data.h"
#include "systems/options/Options.h"

class InputProcessor;
class Tarrow;

class Tutorial : public PanelBox, public PropertyListener, public PauseListener, public LocaleListener {
    NODE(Tutorial, PanelBox)
public:
    static constexpr double moveTime = 0.3;

    // ---- settings of the scene ----
    bool isFullscreen = false, showOnSummaryPopup = true, triggerDuringWave = false;
    std::string summaryCategory;
    double moveOutAfter = 30, moveInDelay = 2, listeningDelay = 0, minTimeToWave = 20; // seconds

    // ---- set by the manager ----
    std::string id;
    Weak<Node> tutorialParent; // the thing that it explains
    Weak<Tarrow> tarrow;       // the Tarrow of the player who sees it

    virtual bool processTrigger(double /*dt*/) { return triggered; } // true if it should appear now
    virtual void processConfirm(double /*dt*/) {} // calls `confirm` once the player has done what it teaches
    virtual void beforeMoveIn() {}
    virtual void onMovedIn() {}
    virtual void onMoveOut() {}
    void propertyChanged(const std::string&, const Value&, const Value&) override {}
    void trigger() { triggered = true; }
    void confirm() { confirmed = true; }
    bool triggered = false, confirmed = false;

    void moveIn();
    void moveOut(); // moves out and frees itself
    // `true` hides the hint for something urgent; `false` shows it again for the rest of its time.
    void standAside(bool aside);
    bool isIn = false, isOut = false;

    void onEnter() override;
    void pauseChanged() override;
    void onLocaleChanged() override;

protected:
    void haltGame(bool halt);
    std::string teamId() const; // team of the player who sees it
    // Splits a text such as "Press|to pick up" into the labels before and after a key's picture.
    void splitTutorialText(const std::string& textId, const std::string& label1, const std::string& label2);
    void listen(const std::string& key, bool immediateCallback = false) {
        Data->listen(this, key, immediateCallback);
    }
    void unlisten(const std::string& key) { Data->unlisten(this, key); }
    Weak<InputProcessor> popupInput; // only for full-screen hints

private:
    // For each text that is split, the labels that show its two parts.
    std::map<std::string, std::pair<std::string, std::string>> splitTexts;
    void showSplitText(const std::string& textId);
    double lowerEdge() const; // lower edge of its area
    double below() const;     // the y at which it is out of view
    double shownHeight() const;
    Tween& slideTo(double y, Way way, double delay = 0);
    Weak<Tween> sliding;
    bool isAside = false, wasVisible = false;
};
