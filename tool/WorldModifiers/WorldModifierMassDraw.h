// Draws three run modifiers again and again, as runs do, and shows how often each comes.
#pragma once
#include "systems/data/Upgrade.h"
#include "tool/shared/Tool.h"

class WorldModifierMassDraw : public Tool {
    NODE(WorldModifierMassDraw, Tool)
public:
    struct Modifier {
        std::string id, kind;
        int rating = 0;
    };
    // All modifiers that have a class, except for those that only assignments use.
    static std::vector<Modifier> known();

    // Draws three modifiers of different classes whose ratings nearly cancel out, and returns their indices.
    // Returns fewer if ten attempts fail.
    static std::vector<size_t> generateModifiers(const std::vector<Modifier>& all);

    using Counts = std::vector<std::pair<std::string, int>>; // in order of first appearance
    Counts kinds, ids;
    void draw();

    void onBuilt() override;
    void onReady() override;

private:
    void show(const std::string& title, const Counts& counts);
};
