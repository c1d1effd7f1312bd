/*
 * Keeps nodes sorted lazily: new ones gather in `fresh` and removed ones leave a null in `nodes`,
 * until sorted() merges and sweeps outside a pass. This keeps the positions in `nodes` fixed while
 * a pass walks them by index.
 */
#include "engine/scene/TreeList.h"
#include "engine/scene/Node.h"
#include <algorithm>

bool TreeList::before(const Node* a, const Node* b) const {
    if (byPriority && a->priority() != b->priority()) return a->priority() < b->priority();
    return a->isBefore(b);
}

void TreeList::remove(Node* node) {
    // A node still in `fresh` can be erased directly, as a pass doesn't walk that list.
    if (auto found = std::ranges::find(nodes, node); found != nodes.end()) {
        *found = nullptr;
        holes = true;
    } else
        std::erase(fresh, node);
}

void TreeList::sweep() {
    std::erase(nodes, nullptr);
    holes = false;
}

const std::vector<Node*>& TreeList::sorted() {
    if (passes) return nodes;
    if (holes) sweep();
    if (fresh.empty() && !moved) return nodes;

    auto order = [this](Node* a, Node* b) { return before(a, b); };
    constexpr size_t FEW = 8; // up to so many new nodes are inserted one by one, which is faster
    // Inserting by binary search needs `nodes` to be in order already, so moved members force the
    // full sort. With 9 new nodes and none moved, only those 9 are sorted and then merged in.
    if (fresh.size() <= FEW && !moved) {
        for (Node* node : fresh) nodes.insert(std::ranges::upper_bound(nodes, node, order), node);
    } else {
        if (moved) std::ranges::stable_sort(nodes, order);
        std::ranges::stable_sort(fresh, order);
        auto middle = nodes.insert(nodes.end(), fresh.begin(), fresh.end());
        std::inplace_merge(nodes.begin(), middle, nodes.end(), order);
    }
    fresh.clear();
    moved = false;
    return nodes;
}
