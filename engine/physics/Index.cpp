/*
 * Keeps one Box2D tree for each distinct set of layers and searches only the trees that share a
 * bit with the mask. An entry holds the tree's place in `trees` and the box's number in that tree.
 * The trees know only boxes with a margin, so a search can also find colliders that are merely
 * near, and the caller has to test the real shapes.
 */
#include "engine/physics/Index.h"
#include <algorithm>
#include <box2d/b2_dynamic_tree.h>

namespace {
// Box2D's search tree adds a margin of 0.1 units to each box, so that small moves change nothing. With this
// scale the margin is about 3 pixels.
constexpr double PIXELS_PER_UNIT = 32;
b2Vec2 units(Vec2 v) { return {float(v.x / PIXELS_PER_UNIT), float(v.y / PIXELS_PER_UNIT)}; }
b2AABB units(const Rect& box) { return {units(box.position), units(box.end())}; }
} // namespace

Index::Index() = default;
// Defined here because the header only declares b2DynamicTree, which the unique_ptrs must be able
// to delete.
Index::~Index() = default;

Index::Entry Index::add(const Rect& box, uint32_t layers, Presence& of) {
    auto tree = std::ranges::find(trees, layers, &Tree::layers);
    // New trees go to the end and none is removed, so the numbers in older entries stay valid.
    if (tree == trees.end()) tree = trees.insert(tree, {layers, std::make_unique<b2DynamicTree>()});
    return {int(tree - trees.begin()), tree->boxes->CreateProxy(units(box), &of)};
}
// The entry stays in its tree: for other layers it has to be removed and added again.
void Index::move(Entry entry, const Rect& box, Vec2 by) {
    trees[size_t(entry.tree)].boxes->MoveProxy(entry.proxy, units(box), units(by));
}
void Index::remove(Entry entry) { trees[size_t(entry.tree)].boxes->DestroyProxy(entry.proxy); }

void Index::visit(const Rect& box, uint32_t mask, void (*call)(void*, Presence&), void* to) const {
    struct Visitor {
        const b2DynamicTree& tree;
        void (*call)(void*, Presence&);
        void* to;
        bool QueryCallback(int32 entry) {
            call(to, *static_cast<Presence*>(tree.GetUserData(entry)));
            return true;
        }
    };
    // `call` mustn't add entries: a new tree could move `trees` in memory during this loop.
    for (auto& [layers, boxes] : trees) {
        if (!(layers & mask)) continue;
        Visitor visitor{*boxes, call, to};
        boxes->Query(&visitor, units(box));
    }
}

void Index::visit(Vec2 from, Vec2 to, uint32_t mask, double share, double (*call)(void*, Presence&),
                  void* taker) const {
    struct Visitor {
        const b2DynamicTree& tree;
        double (*call)(void*, Presence&);
        void* taker;
        double share;
        float RayCastCallback(const b2RayCastInput&, int32 entry) {
            share = call(taker, *static_cast<Presence*>(tree.GetUserData(entry)));
            return float(share);
        }
    };
    b2RayCastInput input{units(from), units(to), float(share)};
    // Box2D's ray search needs a ray with some length, so one without finds nothing.
    if ((input.p2 - input.p1).LengthSquared() <= 0) return;
    for (auto& [layers, boxes] : trees) {
        if (!(layers & mask)) continue;
        Visitor visitor{*boxes, call, taker, input.maxFraction};
        boxes->RayCast(&visitor, input);
        // The limit carries over to the next tree: after a hit at 0.4, the others are searched
        // only up to there. A tree without hits leaves it as it was.
        input.maxFraction = float(visitor.share);
    }
}
