// Finds colliders quickly by their bounding boxes. Each set of layers has a search tree of its own, so that a
// search for monsters needn't look at all the ore around them.
#pragma once
#include "engine/math/Rect.h"
#include <memory>
#include <vector>

struct Presence;
class b2DynamicTree;

class Index {
public:
    Index();
    ~Index();
    struct Entry {
        int tree = -1, proxy = -1;
        explicit operator bool() const { return tree >= 0; }
    };
    Entry add(const Rect& box, uint32_t layers, Presence& of);
    void move(Entry entry, const Rect& box, Vec2 by);
    void remove(Entry entry);

    template <class Call> void within(const Rect& box, uint32_t mask, Call call) const {
        visit(box, mask, [](void* to, Presence& found) { (*static_cast<Call*>(to))(found); }, &call);
    }
    // Runs `call` for each box on the way. `call` returns up to which share of the way the search goes on.
    template <class Call> void along(Vec2 from, Vec2 to, uint32_t mask, double share, Call call) const {
        visit(
            from, to, mask, share,
            [](void* to, Presence& found) { return double((*static_cast<Call*>(to))(found)); }, &call);
    }

private:
    struct Tree {
        uint32_t layers;
        std::unique_ptr<b2DynamicTree> boxes;
    };
    void visit(const Rect& box, uint32_t mask, void (*call)(void*, Presence&), void* to) const;
    void visit(Vec2 from, Vec2 to, uint32_t mask, double share, double (*call)(void*, Presence&),
               void* taker) const;
    std::vector<Tree> trees;
};
