// The offers for a find, side by side: one direction, one press.
#pragma once
#include "gui/popup/SlidingPanel.h"
#include "systems/data/Upgrade.h"

class Button;
class GadgetChoice;
class GridBox;

inline const std::string SHRED = "shredgadgettocobalt"; // always the last offer: sand in place of the find
inline constexpr int SAND = 2;                          // pieces

// What the host has drawn for a player.
struct OfferSet {
    std::string type; // of the find
    Ids ids;
    bool canReroll = false;
    int freeRerolls = 0; // without any it costs water
};

class GadgetChoicePopup : public SlidingPanel {
    NODE(GadgetChoicePopup, SlidingPanel)
public:
    std::string teamId;         // set before it comes into the tree
    Signal<std::string> chosen; // an id; nothing else can be chosen until the host has answered
    Signal<> rerolled;

    void onOffersGenerated(const OfferSet& offers);
    void disableChoicesForSlots(const Ids& available); // a teammate has taken something
    void chooseAgain() { isWaiting = false; }          // the host could not give what was asked for
    void choose();                                     // what has the focus
    void focus();
    void moveIn();
    void moveOut(bool forGood = true);

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

protected:
    Vec2 shownPlace() const override;

private:
    void select(GadgetChoice* panel);
    void reroll();
    void showReroll();
    void linkNeighbours(); // whatever else is open in this view, arrows stay here
    void settle(double seconds);
    bool isSmall() const; // one of several views
    void deal();          // a panel for each offer
    void explain(const GadgetChoice* panel);
    GadgetChoice* focused() const;

    OfferSet shown;
    std::vector<GadgetChoice*> panels;
    bool animationDone = false; // presses count; one that was meant for something else must not
    bool isWaiting = false;     // for the host
    bool isBrief = false;       // the cards: the chosen one is described below them
    GridBox* grid = nullptr;
    Button* rerollButton = nullptr;
    Weak<Control> lastFocus;
};
