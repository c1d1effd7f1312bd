/*
 * Turns columns of upgrade ids into a row of panels joined by curved lines. The work has two
 * phases: build() records the upgrades, finds the groups that lock each other and creates the
 * panels, while updateLines() draws the curves from the places the panels have by then. Between
 * them stands the dirty flag, which is set whenever panels are built, placed or resized. The maps
 * keyed by upgrade id tie the phases together, and their pointers are valid only until the next
 * build(). playerId must be set before build(), which uses it to find the Tarrow and to name the
 * group of the panels.
 */
#include "content/techtree/techtrack/TechTrack.h"
#include "content/tarrow/Tarrow.h"
#include "content/techtree/TechPanel.h"
#include "content/techtree/TechTree.h"
#include "engine/render/Line.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/LineBox.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/style/Style.h"

REGISTER(TechTrack, c) {}

namespace {
const std::string COMMON = "content/techtree/common/", PANELS = "content/techtree/panels/";
constexpr double SEPARATION = 8, TIGHT_SEPARATION = 5, LINE_WIDTH = 4, LINE_STEP = 5;
constexpr int UNLINKED = 999;

// Takes the first child until none is left, as the list shrinks with each one. This relies on
// freeNow() removing the child at once; a delayed removal would make the loop endless.
void freeChildren(Node* node) {
    while (!node->children().empty()) node->children()[0]->freeNow();
}
ColumnBox* makeColumn() {
    auto column = make<ColumnBox>();
    column->setLook("separation", Value(SEPARATION));
    return column;
}
} // namespace

void TechTrack::onBuilt() {
    tiers = descendant<Control>("Tiers");
    lines = child("Lines");
    hintBox = descendant<Control>("TarrowSpecificHintBox");
    hint = descendant<Label>("TarrowSpecificHintLabel");
    as<Container>(tiers)->childrenPlaced.connect(this, [this] { dirty = true; });
}

void TechTrack::tighten() { tiers->setLook("separation", Value(TIGHT_SEPARATION)); }

// ---- building ----

void TechTrack::build(const Columns& columns, TechTree* tree) {
    clear();
    record(columns);
    showHint();
    for (auto& column : columns) findLockGroups(column);
    Ids previous;
    for (size_t i = 0; i < columns.size(); ++i) {
        // The first column keeps its given order. Each later one is sorted by the order in which
        // the column before it is shown, which is why previous holds the sorted ids and not the
        // given ones.
        Ids column = i == 0 ? columns[0] : sorted(columns[i], previous);
        buildColumn(column, i + 1, previous.size(), tree);
        // Only predecessors in the column directly before get a line; one that lies two columns
        // back gets none.
        for (auto& id : i > 0 ? columns[i] : Ids())
            for (auto& before : techs[id].predecessors)
                if (holds(previous, before)) edges.emplace_back(before, id);
        previous = column;
    }
    Style->init(this);
    for (auto& column : tiers->children()) Style->init(column.get());
    dirty = true;
}

// The maps and lists hold plain pointers to the freed nodes, so they must be emptied together with
// them.
void TechTrack::clear() {
    freeChildren(tiers);
    freeChildren(lines);
    techs.clear(), techPanels.clear(), panelsByTier.clear();
    edges.clear(), linesByTech.clear(), lockGroupBoxes.clear();
    largest = 1;
}

// Needs a first column with at least one id, and ids that are all in GameWorld->upgrades, as
// neither is checked.
void TechTrack::record(const Columns& columns) {
    rootTechId = columns[0][0];
    for (size_t tier = 0; tier < columns.size(); ++tier) {
        int slot = 0;
        for (auto& id : columns[tier]) {
            auto& upgrade = **GameWorld->upgrades.find(id);
            // Counts only predecessors recorded so far, so the columns must come in the order of
            // their tiers.
            auto known = int(std::ranges::count_if(upgrade.predecessors,
                                                   [&](auto& before) { return techs.contains(before); }));
            // An upgrade that joins several predecessors moves down to leave room for them. If the
            // first one in a column has one known predecessor it gets index 0; a second one with
            // three gets 1 + 2 = 3.
            if (!upgrade.predecessors.empty()) slot += known - 1;
            techs[id] = {id, int(tier), slot++, {}, upgrade.locks, upgrade.predecessors, {}};
        }
        largest = std::max(largest, columns[tier].size());
    }
    // A second pass, because every upgrade must be in the map before children can be entered.
    // Predecessors outside this track are skipped.
    for (auto& column : columns)
        for (auto& id : column)
            for (auto& before : techs[id].predecessors)
                if (auto found = techs.find(before); found != techs.end())
                    found->second.children.push_back(id);
}

// If the team has several players, tells whom the upgrades of a player's track serve: only this Tarrow, or
// all who carry the gadget.
void TechTrack::showHint() {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    bool isShared =
        rootTechId.starts_with("player") && tarrow && Tarrows->getAllOfTeam(tarrow->teamId).size() > 1;
    hintBox->setVisible(isShared);
    bool isGadget = (*GameWorld->upgrades.find(rootTechId))->type == "gadget";
    hint->setText(isGadget ? "multiplayer.techtree.tarrowsharedupgrades"
                           : "multiplayer.techtree.tarrowexclusiveupgrades");
}

// Takes the first open id and pulls out the ids of this column that it locks. If a locks b in {a,
// b, c}, the group is {b, a} and c stays alone. Locks of b itself are not followed, so the id that
// comes first must name the whole group.
void TechTrack::findLockGroups(const Ids& column) {
    Ids open = column;
    while (!open.empty()) {
        std::string id = open.front();
        open.erase(open.begin());
        Ids group;
        for (auto& locked : techs[id].locks)
            if (dropOne(open, locked)) group.push_back(locked);
        if (group.empty()) continue;
        group.push_back(id);
        // Every member gets the same list in the same order, since its first id is the key of the
        // group's box.
        for (auto& member : group) techs[member].lockGroup = group;
    }
}

// Sorts a column by the places of its predecessors, so that lines seldom cross.
Ids TechTrack::sorted(const Ids& column, const Ids& previous) const {
    // The rank is the place of the uppermost predecessor. After {p, q}, an upgrade that needs only
    // q has rank 1, and one that needs q and p has rank 0 and goes above it. Without a predecessor
    // there it gets UNLINKED and goes last.
    auto rank = [&](const std::string& id) {
        int best = UNLINKED;
        for (auto& before : techs.at(id).predecessors)
            if (auto found = std::ranges::find(previous, before); found != previous.end())
                best = std::min(best, int(found - previous.begin()));
        return best;
    };
    Ids ids = column;
    // The sort is stable, so upgrades of equal rank keep the order in which the column lists them.
    std::ranges::stable_sort(ids, {}, rank);
    return ids;
}

void TechTrack::buildColumn(const Ids& ids, size_t number, size_t previousSize, TechTree* tree) {
    auto column = makeColumn();
    auto knownBefore = [&](const std::string& id) {
        return size_t(std::ranges::count_if(techs[id].predecessors,
                                            [&](auto& before) { return techs.contains(before); }));
    };
    // A lone upgrade is centred if it has as many recorded predecessors as the previous column has
    // panels, for example three after a column of three. Only the numbers are compared, not the
    // ids.
    bool joinsAll = ids.size() == 1 && knownBefore(ids[0]) > 1 && knownBefore(ids[0]) == previousSize;
    column->setGathered(number <= 2 || joinsAll ? Control::Align::Centre : Control::Align::Begin);

    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    auto& panels = panelsByTier.emplace_back();
    int position = 0;
    for (auto& id : ids) {
        Tech& tech = techs[id];
        Control* box = tech.lockGroup.empty() ? column : lockGroupBox(tech.lockGroup, column);
        auto before = tech.predecessors.empty() ? techs.end() : techs.find(tech.predecessors[0]);
        // Moves a panel down to the height of its first predecessor. With that one at index 2 and
        // position 0, two empty places go in first. The largest column is never padded, so that it
        // does not grow.
        if (number > 2 && before != techs.end() && before->second.index > position && ids.size() < largest) {
            // position also counts panels inside lock group boxes, while the column counts such a
            // box as one child. The insertion place is therefore limited to the number of
            // children.
            while (position < before->second.index)
                column->insert(std::min(size_t(position++), column->children().size()),
                               makeScene("content/techtree/EmptyTech"));
            // The next column reads this index, so it must hold the place after padding and not
            // the one from record().
            tech.index = before->second.index;
        }
        auto panel = makeScene<TechPanel>("content/techtree/Tech2");
        panel->join(playerId + "-techpanel");
        panel->track = this;
        panel->teamId = tarrow ? tarrow->teamId : tree->teamId;
        panel->playerId = playerId;
        panel->build(id, int(number));
        panel->gotFocus.connect(tree, [tree, panel] { tree->technologyFocussed(panel); });
        panel->gotFocus.connect(this, [this, panel] { techFocussed(panel); });
        panel->received.connect(tree, [tree, panel](InputEvent& event) { tree->techInput(event, panel); });
        panel->resized.connect(this, [this] { dirty = true; });
        techPanels[id] = panel;
        panels.push_back(panel);
        box->add(panel);
        ++position;
    }
    tiers->add(column);
}

// The first call for a group creates its box in the column, and later calls find it by the group's
// first id. The result is the column inside the box, so the members stand below each other.
Control* TechTrack::lockGroupBox(const Ids& group, ColumnBox* column) {
    auto& box = lockGroupBoxes[group[0]];
    if (!box) {
        box = column->add(make<PanelBox>());
        box->setAlign(Align::Centre, Align::Auto);
        box->setLook("panel", Value(PANELS + "panel_lockgroup_open"));
        box->setPadding({8, 8, 8, 8});
        box->add(makeColumn())->setGathered(Align::Centre);
    }
    return box->child<ColumnBox>();
}

// ---- lines ----

// The corner of a panel at its normal size, without the animation of the focus.
Vec2 TechTrack::cornerOf(const TechPanel* panel) const {
    return globalTransform().toInner(panel->parent()->as2D()->globalTransform().toOuter(panel->position()));
}

// Rebuilds all lines from the present places of the panels, so the layout must be settled before
// the call.
void TechTrack::updateLines() {
    freeChildren(lines);
    linesByTech.clear();
    for (auto& [from, to] : edges) {
        TechPanel *before = techPanels[from], *next = techPanels[to];
        Vec2 left = cornerOf(before), right = cornerOf(next);
        // The first edge that reaches a panel decides where the focus goes to the left; later ones
        // do not replace it.
        if (!next->focusLeft) next->focusLeft = before;
        auto known = as<TechPanel>(before->focusRight.get());
        // To the right, the panel nearest in height wins. From y 100, a neighbour at 90 replaces
        // one at 40.
        if (!known || std::abs(right.y - left.y) < std::abs(cornerOf(known).y - left.y))
            before->focusRight = next;

        // Both ends lie 6 inside their panels, so no gap shows between line and panel.
        Vec2 start = left + Vec2(before->size().x - 6, before->size().y / 2);
        Vec2 end = right + Vec2(6, next->size().y / 2);
        auto line = make<Line>();
        // A distance of 80 gives 16 steps and 17 points. At least two steps remain for panels that
        // are very close.
        int count = std::max(2, int(start.distanceTo(end) / LINE_STEP));
        for (int i = 0; i <= count; ++i) {
            double t = double(i) / count, u = 1 - t;
            // A cubic Bézier curve. Its inner control points lie 24 to the right of the start and
            // 24 to the left of the end, so the line leaves and arrives horizontally.
            line->points.push_back(start * (u * u * u) + (start + vOut) * (3 * u * u * t) +
                                   (end + vIn) * (3 * u * t * t) + end * (t * t * t));
        }
        line->width = LINE_WIDTH;
        line->cap = Line::Cap::Round;
        line->joint = Line::Joint::Round;
        line->fill = Line::Fill::Repeat;
        line->setMaterial(Material::load(COMMON + "marching-ants-material"));
        lines->add(line);
        linesByTech.push_back({from, to, line});
    }
    updateLineColors();
    for (auto& line : linesByTech) Style->init(line.line);
}

// Reads the states stored in the panels, so these must be up to date. A lock at either end
// outranks everything else. "line-bought" only asks that neither end is UNAVAILABLE, and a line
// whose start is UNAVAILABLE looks unavailable whatever its end is.
void TechTrack::updateLineColors() {
    for (auto& [from, to, line] : linesByTech) {
        bool isLocked = holds(GameWorld->lockedUpgrades, from) || holds(GameWorld->lockedUpgrades, to);
        bool isReached = techPanels[from]->state != TechPanel::UNAVAILABLE;
        bool isOpen = techPanels[to]->state != TechPanel::UNAVAILABLE;
        line->texture = Texture::load(COMMON + (isLocked              ? "line-locked"
                                                : isReached && isOpen ? "line-bought"
                                                : isReached           ? "line-available"
                                                                      : "line-unavailable"));
    }
}

// ---- states ----

void TechTrack::updateState() {
    for (auto& [id, panel] : techPanels) {
        panel->updateState();
        // One locked member is enough to close the whole box. It opens again only when build()
        // makes a new one.
        if (auto& group = techs[id].lockGroup; panel->isLocked() && !group.empty())
            lockGroupBoxes[group[0]]->setLook("panel", Value(PANELS + "panel_lockgroup_closed"));
    }
}

void TechTrack::techFocussed(TechPanel* focussed) {
    // Hiding comes first, as it would otherwise undo the marks set below. It goes through the
    // player's panel group and so also reaches panels outside this track.
    tree().each<TechPanel>(playerId + "-techpanel", [](TechPanel& panel) {
        if (!panel.isLocked()) panel.hideLockGroup();
    });
    auto& group = techs[focussed->techId].lockGroup;
    // Once a member of the group has been bought the choice is made, and there is nothing left to
    // warn of.
    bool isDecided =
        std::ranges::any_of(group, [](auto& id) { return holds(GameWorld->boughtUpgrades, id); });
    for (auto& id : group)
        if (!isDecided && techPanels[id] != focussed) techPanels[id]->showLockGroup();
}
