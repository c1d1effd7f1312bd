// A row of the upgrade tree: a root that the players have, followed by columns with its upgrades.
#pragma once
#include "content/techtree/TechTexts.h"
#include "engine/ui/PanelBox.h"

class ColumnBox;
class Label;
class Line;
class TechPanel;
class TechTree;

class TechTrack : public PanelBox {
    NODE(TechTrack, PanelBox)
public:
    using Columns = std::vector<Ids>;
    std::string playerId;
    std::string rootTechId;
    Techs techs;
    std::map<std::string, TechPanel*, std::less<>> techPanels;
    std::vector<std::vector<TechPanel*>> panelsByTier;
    bool dirty = false; // true: panels have moved, so lines and focus neighbours must be updated

    void build(const Columns& columns, TechTree* tree);
    void updateState();
    void updateLines(); // also sets which panels the focus reaches to the left and right
    void updateLineColors();
    void techFocussed(TechPanel* panel); // shows which upgrades this one would lock
    int tierOf(const std::string& id) const { return techs.at(id).tier; }
    void tighten(); // makes the lines shorter, so that all columns are visible

    void onBuilt() override;

private:
    static constexpr Vec2 vIn{-24, 0}, vOut{24, 0}; // directions in which lines arrive and leave
    void clear();
    void record(const Columns& columns);
    void findLockGroups(const Ids& column);
    void showHint();
    Ids sorted(const Ids& column, const Ids& previous) const;
    void buildColumn(const Ids& ids, size_t number, size_t previousSize, TechTree* tree);
    Control* lockGroupBox(const Ids& group, ColumnBox* column);
    Vec2 cornerOf(const TechPanel* panel) const;

    struct TechLine {
        std::string from, to;
        Line* line;
    };
    std::vector<std::pair<std::string, std::string>> edges;
    std::vector<TechLine> linesByTech;
    std::map<std::string, PanelBox*> lockGroupBoxes; // by the first member of each group
    size_t largest = 1;                              // number of panels in the largest column
    Control *tiers = nullptr, *hintBox = nullptr;
    Label* hint = nullptr;
    Node* lines = nullptr;
};
