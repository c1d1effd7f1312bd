// Draws three run modifiers again and again, as runs would, and shows how evenly they come up.
#pragma once
#include "systems/data/Upgrade.h"
#include "tool/shared/Tool.h"

class WorldModifierMassDraw : public Tool {
    NODE(WorldModifierMassDraw, Tool)
public:
    // Those of the store that have a class; assignments choose theirs themselves.
    struct Modifier {
        std::string id, kind;
        int rating = 0;
    };
    static std::vector<Modifier> known();

    // Three of different classes whose ratings nearly cancel out: by their places in the list. Fewer if no
    // ten attempts can do it.
    static std::vector<size_t> generateModifiers(const std::vector<Modifier>& all);

    using Counts = std::vector<std::pair<std::string, int>>; // in order of first appearance
    Counts kinds, ids;
    void draw();

    void onBuilt() override;
    void onReady() override;

private:
    void show(const std::string& title, const Counts& counts);
};
