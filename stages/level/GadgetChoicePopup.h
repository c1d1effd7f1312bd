// Shows the offers for a find side by side, and lets the player choose one.
#pragma once
#include "engine/net/Questions.h"
#include "gui/popup/SlidingPanel.h"
#include "systems/data/Upgrade.h"

class Button;
class GadgetChoice;
class GridBox;

inline const std::string SAND_OFFER = "shredgadgettocobalt"; // the last offer: sand instead of the find
inline constexpr int SAND_OFFER_PIECES = 2;

// The offers that the host has chosen for a player.
struct OfferSet {
    std::string type; // type of the find
    Ids ids;
    bool canReroll = false;
    int freeRerolls = 0; // rerolls cost water once these are used up
};

class GadgetChoicePopup : public SlidingPanel {
    NODE(GadgetChoicePopup, SlidingPanel)
public:
    std::string teamId;         // must be set before the popup enters the tree
    Signal<std::string> chosen; // with the id of the offer
    Signal<> rerolled;

    void onOffersGenerated(const OfferSet& offers);
    void disableChoicesForSlots(const Ids& available); // called when a teammate has taken a slot
    void chooseAgain() { choice.end(); }               // called when the host has refused the choice
    void choose();                                     // takes the focused offer, or rerolls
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
    void linkNeighbours(); // keeps the focus inside this popup
    void settle(double seconds);
    bool isSmall() const; // true if several views share the screen
    void deal();          // makes a panel for each offer
    void explain(const GadgetChoice* panel);
    GadgetChoice* focused() const;

    OfferSet shown;
    Questions<> choice; // the offer that was chosen, or the reroll, until the host answers
    std::vector<GadgetChoice*> panels;
    bool animationDone = false; // false: input is ignored, so that nobody chooses by accident
    bool isBrief = false;       // small panels: only the focused one is described, below them
    GridBox* grid = nullptr;
    Button* rerollButton = nullptr;
    Weak<Control> lastFocus;
};
