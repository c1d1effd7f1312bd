/*
 * Sorts the upgrades of a team and a player into tracks, shows them as panels and handles focus,
 * scrolling and purchases. `calculateTracks` decides which ids stand in which column, and `build`
 * makes a scene for each track. A new layout merely marks the tracks as dirty; `frame` then renews
 * the lines and the neighbours, which depend on the final positions. Purchases go to GameWorld,
 * and the panels react to its signals in the `onUpgrade...` methods. `focussedTechPanel` links
 * these parts: buying, errors and scrolling act on it.
 */
#include "content/techtree/TechTree.h"
#include "content/techtree/TechPanel.h"
#include "content/techtree/TrackColumns.h"
#include "engine/input/InputEvent.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/ScrollBox.h"
#include "game/GameWorld.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(TechTree, c) {}

namespace {
// The tree scrolls if the focussed panel, or its whole track, is farther from the middle of the view than
// SCROLL_TOLERANCE.
constexpr double SCROLL_TOLERANCE = 30, SCROLL_SECONDS = 0.2;
constexpr int LAST_TIER = 3;
} // namespace

void TechTree::onBuilt() {
    rows = child<TrackColumns>("Tracks");
    // New places make lines and neighbours stale. The tracks are just marked here, so several
    // layouts before the next frame cost one recalculation.
    rows->childrenPlaced.connect(this, [this] {
        for (auto track : tracks()) track->dirty = true;
    });
}
void TechTree::onEnter() {
    GameWorld->upgradeBought.connect(this, &TechTree::onUpgradeBought);
    GameWorld->upgradeAdded.connect(this, &TechTree::onUpgradeAdded);
    GameWorld->upgradeError.connect(this, &TechTree::onUpgradeError);
}

// ---- building ----

void TechTree::build(const std::string& team, const std::string& player, const Ids& ignored) {
    // The tracks are added to `rows` without clearing it, so a second call would show them twice;
    // later changes go through `rebuild`.
    teamId = team, playerId = player, rootsToIgnore = ignored;
    focussedTechPanel = nullptr;
    trackIds = calculateTracks();
    for (auto& columns : trackIds) {
        auto track = makeScene<TechTrack>("content/techtree/techtrack/TechTrack");
        track->playerId = playerId;
        track->build(columns, this);
        rows->add(track);
    }
}

std::vector<TechTrack::Columns> TechTree::calculateTracks() const {
    std::vector<UpgradeRecord> pool;
    // The order of the keys becomes the order of the tracks and of the panels in a column. If both
    // owners have a record for a key, the team's is taken.
    for (auto& key : Data->orderedUpgradeKeys)
        for (auto& owner : {teamId, playerId})
            if (auto found = GameWorld->upgrades.find(owner + ".", key)) {
                pool.push_back(*found);
                break;
            }

    std::vector<TechTrack::Columns> found;
    // Bought roots leave the pool even if they are ignored; an ignored one just starts no track.
    std::erase_if(pool, [&](auto& record) {
        bool isRoot = record->tier == 0 && holds(GameWorld->boughtUpgrades, record->id) &&
                      !GameWorld->isUpgradeLimited(*record);
        if (isRoot && !holds(rootsToIgnore, record->id)) found.push_back({{record->id}});
        return isRoot;
    });
    // Grows each track by one column per round. With only the root there, `columns.size()` is 1,
    // so upgrades of tier 1 that follow the root are sought, then those of tier 2 that follow
    // these, until a round finds none. What is taken leaves the pool, so an upgrade that fits two
    // tracks goes to the earlier one. `previous` refers into `columns` and is invalid after
    // `push_back`, which therefore has to end the round.
    for (auto& columns : found)
        while (true) {
            auto& previous = columns.back();
            auto follows = [&](const UpgradeRecord& record) {
                auto isThere = [&](auto& before) { return holds(previous, before); };
                auto& all = record->predecessors;
                // An empty list must be ruled out here, as `all_of` is true for it.
                return record->tier == int(columns.size()) && !all.empty() &&
                       (record->predecessorsany ? std::ranges::any_of(all, isThere)
                                                : std::ranges::all_of(all, isThere)) &&
                       !holds(GameWorld->lockedUpgrades, record->id) && !GameWorld->isUpgradeLimited(*record);
            };
            Ids next;
            for (auto& record : pool)
                if (follows(record)) next.push_back(record->id);
            if (next.empty()) break;
            std::erase_if(pool, [&](auto& record) { return holds(next, record->id); });
            columns.push_back(next);
        }
    return found;
}

std::vector<TechTrack*> TechTree::tracks() const {
    std::vector<TechTrack*> all;
    for (auto& child : rows->children()) all.push_back(as<TechTrack>(child.get()));
    return all;
}
TechTrack* TechTree::trackOf(const std::string& id) const {
    for (auto track : tracks())
        if (track->techPanels.contains(id)) return track;
    return nullptr;
}

// ---- neighbours for keys and gamepads ----

void TechTree::frame(double) {
    constexpr double WIDTH_FOR_TWO_COLUMNS = 1500, SCROLL_BAR_WIDTH = 24;
    double room = as<Control>(parent())->size().x - SCROLL_BAR_WIDTH;
    // This runs in each frame; `setCount` does nothing if the count is unchanged. A parent 1530
    // wide leaves 1506 and gets two columns, one of 1520 leaves 1496 and gets one.
    rows->setCount(room > WIDTH_FOR_TWO_COLUMNS ? 2 : 1);
    if (!isTight && room > 0 && leastSize().x > room) { // in the first frame the parent has no size yet
        isTight = true;
        for (auto track : tracks()) track->tighten();
    }
    auto isDirty = [](auto& child) { return as<TechTrack>(child.get())->dirty; };
    if (std::ranges::none_of(rows->children(), isDirty)) return;
    // Has to come before the neighbours are cleared: it also empties the notes of `leadBack`,
    // which would otherwise put outdated neighbours back later. `setFocusNeighbours` must come
    // last, as it fills left and right just where they are still empty.
    restoreNeighbours();
    for (auto track : tracks()) {
        track->dirty = false;
        for (auto& [id, panel] : track->techPanels) panel->focusLeft = panel->focusRight = nullptr;
        track->updateLines();
    }
    setFocusNeighbours();
}

// Sets the neighbours for the four directions. Left and right follow the lines; without a line, and for up
// and down, it is the nearest panel.
void TechTree::setFocusNeighbours() {
    for (auto track : tracks())
        for (auto& [id, panel] : track->techPanels) {
            panel->focusUp = nearest(panel, Vec2::UP);
            panel->focusDown = nearest(panel, Vec2::DOWN);
            if (!panel->focusLeft) panel->focusLeft = nearest(panel, Vec2::LEFT);
            if (!panel->focusRight) panel->focusRight = nearest(panel, Vec2::RIGHT);
        }
}

// The nearest panel in a direction; panels straight ahead are preferred. Up and down lead through a tier and
// then to the next track in the same column; left and right stay in the same track or lead to the other
// column. Returns `from` if there is none.
TechPanel* TechTree::nearest(const TechPanel* from, Vec2 direction) const {
    constexpr double LEAST_DISTANCE_AHEAD = 10;     // panels less far ahead count as beside this one
    const double weight = direction.x == 0 ? 3 : 2; // weight of the sideways distance
    Vec2 here = from->shownArea().centre();
    double column = from->track->position().x, best = INFINITY;
    auto found = const_cast<TechPanel*>(from);
    for (auto track : tracks())
        for (auto& [id, panel] : track->techPanels) {
            Vec2 way = panel->shownArea().centre() - here;
            // The dot product is the distance ahead, the cross product the distance to the side.
            // To the right, where the weight is 2, a panel 100 ahead and 40 aside counts as 180
            // and loses to one 150 straight ahead.
            double ahead = way.dot(direction), aside = std::abs(way.cross(direction));
            bool isUpright = direction.x == 0, isBelow = track->position().x == column;
            // Another track is considered for up and down if it is in the same column, and for
            // left and right if it is in the other one. This relies on the tracks of a column
            // having exactly the same x.
            if (ahead <= LEAST_DISTANCE_AHEAD || (track != from->track && isUpright != isBelow)) continue;
            if (track == from->track && isUpright && track->tierOf(id) != track->tierOf(from->techId))
                continue;
            if (double far = ahead + weight * aside; far < best) best = far, found = panel;
        }
    return found;
}

// Several lines may meet in a panel: stepping back returns to where the player came from.
void TechTree::leadBack(TechPanel* from, TechPanel* to) {
    auto putBack = [](auto& former, TechPanel* panel, Weak<Control>& neighbour) {
        if (auto known = former.find(panel); known != former.end()) {
            neighbour = known->second;
            former.erase(known);
        }
    };
    double way = to->shownArea().centre().x - from->shownArea().centre().x;
    auto found = GameWorld->upgrades.find(to->techId);
    // After a step to the left, right leads back to `from`; after a step to the right along a
    // line, left does. `try_emplace` keeps the first note, so the neighbour from before all
    // detours survives repeated steps. If an upgrade has two predecessors and the player comes
    // from the lower one, left returns there, whichever was set before. Other steps to the left,
    // or straight up and down, put the former left neighbour back.
    if (way < 0) {
        formerRight.try_emplace(to, to->focusRight);
        to->focusRight = from;
    } else
        putBack(formerRight, to, to->focusRight);
    if (way <= 0)
        putBack(formerLeft, to, to->focusLeft);
    else if (found && holds((*found)->predecessors, from->techId)) {
        formerLeft.try_emplace(to, to->focusLeft);
        to->focusLeft = from;
    }
}
void TechTree::restoreNeighbours() {
    // `exchange` leaves the maps empty. Their keys are plain pointers, so this must run before
    // panels are replaced, as in `rebuild`.
    for (auto& [panel, neighbour] : std::exchange(formerLeft, {})) panel->focusLeft = neighbour;
    for (auto& [panel, neighbour] : std::exchange(formerRight, {})) panel->focusRight = neighbour;
}

// ---- the focus ----

void TechTree::focus() {
    auto all = tracks();
    if (!focussedTechPanel && !all.empty()) focussedTechPanel = all[0]->panelsByTier[0][0];
    if (!focussedTechPanel) return;
    InputSystem->grabFocus(focussedTechPanel);
    after(0.05, [this] { // the position is known only after the layout
        if (focussedTechPanel) scrollTo(focussedTechPanel);
    });
}

void TechTree::technologyFocussed(TechPanel* panel) {
    TechPanel* former = focussedTechPanel;
    // Must happen while the former panel is still known. Steps between tracks leave the neighbours
    // as they are.
    if (former && former != panel && former->track == panel->track) leadBack(former, panel);
    if (former != panel) panel->focusCounter = 0;
    focussedTechPanel = panel;
    if (!panel->isHovered()) scrollTo(panel); // else another one would come under the pointer
    techFocussed(panel);
}

void TechTree::scrollTo(const TechPanel* panel) {
    auto box = as<ScrollBox>(parent());
    if (!box) return;
    auto inBox = [&](const Control* control) {
        return box->globalTransform().toInner(control->shownArea().centre());
    };
    // Scrolls up or down to the middle of the track if that fits into the view, else to the panel.
    bool isTall = panel->track->size().y > box->size().y;
    Vec2 middle(inBox(panel).x, isTall ? inBox(panel).y : inBox(panel->track).y);
    // Each axis is judged alone and then moved by the whole distance: 25 off in x and 80 off in y
    // scrolls by 80 in y and not at all in x.
    Vec2 off = middle - box->size() / 2;
    Vec2 goal = box->scroll();
    if (std::abs(off.x) > SCROLL_TOLERANCE) goal.x += off.x;
    if (std::abs(off.y) > SCROLL_TOLERANCE) goal.y += off.y;
    // The running scroll is stopped even if there is no new goal, else it would carry the panel
    // away again.
    if (scrolling) scrolling->kill();
    if (goal == box->scroll()) return;
    scrolling =
        &tween()
             .feed<Vec2>(box->scroll(), goal, SCROLL_SECONDS, [box](Vec2 scroll) { box->setScroll(scroll); })
             .ease(Easing::Quad);
}

// ---- buying ----

void TechTree::updatePrices() {
    for (auto track : tracks())
        for (auto& [id, panel] : track->techPanels) panel->updatePrice();
}

void TechTree::buyCurrentUpgrade() {
    if (focussedTechPanel && focussedTechPanel->state == TechPanel::AVAILABLE)
        GameWorld->buyUpgrade(focussedTechPanel->techId, teamId, playerId);
}

// The first click selects an upgrade; the next ones buy it.
void TechTree::techInput(InputEvent& event, TechPanel* panel) {
    if (event.kind != InputEvent::Kind::MouseButton || !event.pressed || event.button != MOUSE_LEFT) return;
    event.handled = true;
    // A click on a panel without the focus isn't counted. The count starts at 0 when the focus
    // changes, so the first counted click makes it 1 and the second one buys.
    if (panel == focussedTechPanel && ++panel->focusCounter > 1) buyCurrentUpgrade();
}

// The buyer isn't compared, so a teammate's purchase of the focussed upgrade is shown here as
// well.
void TechTree::onUpgradeBought(std::string id, std::string team, std::string) {
    if (team != teamId || !focussedTechPanel || focussedTechPanel->techId != id) return;
    focussedTechPanel->upgrade();
    techFocussed(focussedTechPanel);
    auto found = GameWorld->upgrades.find(id);
    // An unlimited upgrade has -1 repetitions left, not 0, and so keeps the usual sound.
    bool isLast = found && (((*found)->tier >= LAST_TIER && (*found)->successors.empty()) ||
                            (!(*found)->repeatable.empty() && repetitionsLeft(**found) == 0));
    Audio->sound(isLast ? "tech_maxed" : "upgrade");
}

void TechTree::onUpgradeAdded(std::string id, std::string team) {
    TechTrack* track = team == teamId ? trackOf(id) : nullptr;
    if (!track) return;
    auto found = GameWorld->upgrades.find(id);
    if (found && bool((*found)->more.get("rebuildtechtree"))) return rebuild(track);
    track->updateState();
    track->updateLineColors();
    track->updateLines();
    setFocusNeighbours();
}

void TechTree::rebuild(TechTrack* track) {
    // The track is noted instead of the panel, as the panel may not survive the build. All tracks
    // are calculated anew, but only the one with the same root is built again; without a match it
    // stays as it was. The focus then goes to the root of the track that had it, even if another
    // track was rebuilt. If nothing had the focus, none is taken.
    TechTrack* focussed = focussedTechPanel ? focussedTechPanel->track.get() : nullptr;
    restoreNeighbours();
    trackIds = calculateTracks();
    for (auto& columns : trackIds)
        if (columns[0][0] == track->rootTechId) {
            track->build(columns, this);
            break;
        }
    if (!focussed) return;
    focussedTechPanel = focussed->techPanels[focussed->rootTechId];
    focus();
}

void TechTree::onUpgradeError(std::string, std::string team, std::string player) {
    if (team != teamId || player != playerId || !focussedTechPanel) return;
    focussedTechPanel->error();
    refused(focussedTechPanel);
}
