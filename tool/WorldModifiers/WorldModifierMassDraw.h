// Draws three run modifiers again and again, and shows how often each comes.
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
    // All modifiers that have a class. Those that only assignments use have none.
    static std::vector<Modifier> known();

    // Draws three modifiers of different classes whose ratings nearly cancel out, and returns their indices.
    // If ten attempts fail, returns the last one, which may have fewer.
    static std::vector<size_t> generateModifiers(const std::vector<Modifier>& all);

    using Counts = std::vector<std::pair<std::string, int>>; // in order of first appearance
    Counts kinds, ids;
    void draw();

    void onBuilt() override;
    void onReady() override;

private:
    void show(const std::string& title, const Counts& counts);
};
