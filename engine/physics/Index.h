// Finds who may stand somewhere, quickly and roughly.
#pragma once
#include "engine/math/Rect.h"
#include <memory>

struct Presence;
class b2DynamicTree;

class Index {
public:
    Index();
    ~Index();
    int add(const Rect& box, Presence& of);
    void move(int entry, const Rect& box, Vec2 by);
    void remove(int entry);

    template <class Call> void within(const Rect& box, Call call) const {
        visit(box, [](void* to, Presence& found) { (*static_cast<Call*>(to))(found); }, &call);
    }
    // The call returns which share of the way still matters.
    template <class Call> void along(Vec2 from, Vec2 to, double share, Call call) const {
        visit(
            from, to, share,
            [](void* to, Presence& found) { return double((*static_cast<Call*>(to))(found)); }, &call);
    }

private:
    void visit(const Rect& box, void (*call)(void*, Presence&), void* to) const;
    void visit(Vec2 from, Vec2 to, double share, double (*call)(void*, Presence&), void* taker) const;
    std::unique_ptr<b2DynamicTree> tree;
};
