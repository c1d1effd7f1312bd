// A list of nodes in tree order; some lists are sorted by priority first. Nodes may be added and removed
// during a pass: removed nodes are skipped, new nodes wait for the next pass.
#pragma once
#include <cstddef>
#include <vector>

class Node;

class TreeList {
public:
    explicit TreeList(bool byPriority = false) : byPriority(byPriority) {}

    void add(Node* node) { fresh.push_back(node); }
    void remove(Node* node);
    void reorder() { moved = true; } // members changed their places

    // All members, in order. Not for use during a pass: new members would be missing, removed ones null.
    const std::vector<Node*>& sorted();
    template <class Call> void pass(Call call) {
        sorted();
        ++passes;
        for (size_t i = 0; i < nodes.size(); ++i)
            if (Node* node = nodes[i]) call(node);
        if (--passes == 0 && holes) sweep();
    }
    bool empty() const { return nodes.empty() && fresh.empty(); }

private:
    bool before(const Node* a, const Node* b) const;
    void sweep();

    std::vector<Node*> nodes, fresh;
    bool byPriority, moved = false, holes = false;
    int passes = 0;
};
