// One upgrade in the tree: its icon, its price, and whether it can be bought, is bought or is locked.
#pragma once
#include "engine/ui/Picture.h"
#include "systems/data/Upgrade.h"
#include <map>

class Label;
class TechTrack;
class Timeline;

class TechPanel : public Picture {
    NODE(TechPanel, Picture)
public:
    enum State { NONE = -1, UNAVAILABLE, AVAILABLE, BOUGHT, LOCKED, INITIAL }; // INITIAL: first in its row
    static constexpr double RECT_SCALE_ON_HOVER = 1.3;

    State state = NONE;
    std::string techId, visualTechId; // visualTechId: id of the upgrade whose picture and texts it shows
    std::string teamId, playerId;     // set before `build`
    Weak<TechTrack> track;
    std::string title() const, explanationBb() const; // as shown to the player
    std::map<std::string, Label*> costLabels;
    int focusCounter = 0; // clicks since it got the focus

    void build(const std::string& id, int tier = -1); // tier: its column, counted from 1
    void updateState();
    void updatePrice();   // red if the stock is too small; a shine if the team can pay
    void showLockGroup(); // warns that buying the focussed upgrade would lock this one
    void hideLockGroup();
    void upgrade(); // shows that it was bought
    void error();   // shows that the purchase was refused
    bool isLocked() const { return state == LOCKED; }
    void setAnalytics(int count); // shows a number in place of the price

    void onBuilt() override;

private:
    const Upgrade* record() const;
    std::string fieldOr(const char* name, const std::string& otherwise) const; // a field of its record
    bool isBought() const;
    State currentState() const;
    std::string pictureName(const Upgrade* record) const;
    void wearColour();
    void showCosts(const Upgrade& record);
    void showAs(const std::string& name, const std::string& focusName);
    double repairOf() const;
    void endWarning();
    void focusEntered();
    void focusLost();

    Picture *icon = nullptr, *selected = nullptr, *lockIcon = nullptr, *iconUnlock = nullptr,
            *shine = nullptr;
    Control* costs = nullptr;
    Label* repetitions = nullptr;
    Timeline* animation = nullptr;
    Weak<Tween> growth, shake;
    Vec2 restingPosition;
    std::string shownName;
};
