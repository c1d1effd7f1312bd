// All that a player can buy in this run. Each thing that the team or the player has, such as a Kolv, a Tarrow
// or a gadget, has a track: a row with its upgrades. The tree is built once; a purchase updates only its own
// track.
#pragma once
#include "content/techtree/techtrack/TechTrack.h"

class ScrollBox;
class TechPanel;
class TrackColumns;
struct InputEvent;

class TechTree : public Container {
    NODE(TechTree, Container)
public:
    std::string teamId, playerId;
    Ids rootsToIgnore;
    std::vector<TechTrack::Columns> trackIds;
    Weak<TechPanel> focussedTechPanel;
    Signal<TechPanel*> techFocussed; // also emitted when the focussed one is bought
    Signal<TechPanel*> refused;      // emitted when a purchase has failed, usually as the team can't pay

    void build(const std::string& teamId, const std::string& playerId, const Ids& rootsToIgnore);
    void focus();
    void updatePrices(); // call this when the stock has changed
    void buyCurrentUpgrade();
    void technologyFocussed(TechPanel* panel);
    void techInput(InputEvent& event, TechPanel* panel);

    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;

private:
    std::vector<TechTrack::Columns> calculateTracks() const;
    std::vector<TechTrack*> tracks() const;
    TechTrack* trackOf(const std::string& id) const;
    void rebuild(TechTrack* track);
    void setFocusNeighbours();
    TechPanel* nearest(const TechPanel* from, Vec2 direction) const;
    void leadBack(TechPanel* from, TechPanel* to);
    void restoreNeighbours();
    void scrollTo(const TechPanel* panel);

    void onUpgradeBought(std::string id, std::string teamId, std::string playerId);
    void onUpgradeAdded(std::string id, std::string teamId);
    void onUpgradeError(std::string id, std::string teamId, std::string playerId);

    // The neighbours that panels had before `leadBack` changed them.
    std::map<TechPanel*, Weak<Control>> formerLeft, formerRight;
    TrackColumns* rows = nullptr;
    bool isTight = false;
    Weak<Tween> scrolling;
};
