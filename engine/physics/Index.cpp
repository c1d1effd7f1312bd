#include "engine/physics/Index.h"
#include <box2d/b2_dynamic_tree.h>

namespace {
// The tree leaves a tenth of its unit around each box, so that small moves cost nothing.
constexpr double UNIT = 32;
b2Vec2 units(Vec2 v) { return {float(v.x / UNIT), float(v.y / UNIT)}; }
b2AABB units(const Rect& box) { return {units(box.position), units(box.end())}; }
} // namespace

Index::Index() : tree(std::make_unique<b2DynamicTree>()) {}
Index::~Index() = default;

int Index::add(const Rect& box, Presence& of) { return tree->CreateProxy(units(box), &of); }
void Index::move(int entry, const Rect& box, Vec2 by) { tree->MoveProxy(entry, units(box), units(by)); }
void Index::remove(int entry) { tree->DestroyProxy(entry); }

void Index::visit(const Rect& box, void (*call)(void*, Presence&), void* to) const {
    struct {
        const b2DynamicTree& tree;
        void (*call)(void*, Presence&);
        void* to;
        bool QueryCallback(int32 entry) {
            call(to, *static_cast<Presence*>(tree.GetUserData(entry)));
            return true;
        }
    } visitor{*tree, call, to};
    tree->Query(&visitor, units(box));
}

void Index::visit(Vec2 from, Vec2 to, double share, double (*call)(void*, Presence&), void* taker) const {
    struct {
        const b2DynamicTree& tree;
        double (*call)(void*, Presence&);
        void* taker;
        float RayCastCallback(const b2RayCastInput&, int32 entry) {
            return float(call(taker, *static_cast<Presence*>(tree.GetUserData(entry))));
        }
    } visitor{*tree, call, taker};
    b2RayCastInput input{units(from), units(to), float(share)};
    if ((input.p2 - input.p1).LengthSquared() > 0) tree->RayCast(&visitor, input);
}
