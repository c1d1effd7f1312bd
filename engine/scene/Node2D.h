// A node with a place and a look: sprites, bodies, controls and cameras. Any of them may be the parent of any
// other. Without a parent, the "global" place is the local one.
#pragma once
#include "engine/math/Transform.h"
#include "engine/scene/Node.h"

class Node2D : public Node {
    NODE(Node2D, Node)
public:
    Node2D* as2D() override { return this; }
    PictureRole pictureRole() const override { return PictureRole::Place; }

    // ---- place ----
    Vec2 position() const { return at; }
    double rotation() const { return angle; }
    Vec2 scale() const { return size; }
    void setPosition(Vec2 position);
    void setRotation(double rotation);
    void setScale(Vec2 scale);
    void setTransform(const Transform& transform); // relative to the parent
    virtual Transform transform() const;
    // The transform to draw with, after a share of the time between two steps (0 to 1). Bodies override it to
    // move smoothly at any frame rate.
    virtual Transform shownTransform(double) const { return transform(); }

    Vec2 globalPosition() const { return globalTransform().position; }
    double globalRotation() const { return globalTransform().rotation(); }
    Vec2 globalScale() const { return globalTransform().scale(); }
    void setGlobalPosition(Vec2 position);
    void setGlobalRotation(double rotation);
    void setGlobalTransform(const Transform& transform);
    Transform globalTransform() const;
    Transform shownGlobalTransform(double share) const;
    // Combines the parent's global transform with the node's own; heeds `keepsUpright`.
    Transform placeIn(const Transform& outer, const Transform& own) const;
    Vec2 toGlobal(Vec2 own) const { return globalTransform().toOuter(own); }
    Vec2 toLocal(Vec2 global) const { return globalTransform().toInner(global); }
    void lookAt(Vec2 global) { setGlobalRotation((global - globalPosition()).angle()); }
    void giveTo(Node* parent) override; // keeps its place in the world

    bool standsAlone() const { return alone; }
    void setStandsAlone(bool alone); // true: parents no longer move it
    bool keepsUpright() const { return upright; }
    // True: the node keeps its rotation in the world when its parent turns.
    void setKeepsUpright(bool upright) { this->upright = upright; }

    // ---- look ----
    bool isVisible() const { return visible; } // its own switch only; hidden nodes keep running
    bool isVisibleInTree() const;              // it and all nodes above, up to a view, are visible
    void setVisible(bool visible);
    void show() { setVisible(true); }
    void hide() { setVisible(false); }
    Signal<> visibilityChanged; // also when a node above it was shown or hidden

    Colour tint() const { return allTint; }     // also colours all nodes below
    Colour selfTint() const { return ownTint; } // colours only this node
    void setTint(Colour tint) { allTint = tint; }
    void setSelfTint(Colour tint) { ownTint = tint; }
    double opacity() const { return allTint.a; }
    void setOpacity(double opacity) { allTint.a = float(opacity); }

    int drawOrder() const { return order; } // higher is drawn later; equal ones in tree order
    void setDrawOrder(int order) { this->order = order; }
    bool isDrawOrderRelative() const { return relativeOrder; }
    void setDrawOrderRelative(bool relative) { relativeOrder = relative; }
    bool drawsBehindParent() const { return behind; }
    void setDrawsBehindParent(bool behind) { this->behind = behind; }

    // A view draws the node if the node and each of its ancestors share a bit with the view's own `viewBits`.
    uint32_t viewBits() const { return bits; }
    void setViewBits(uint32_t bits) { this->bits = bits; }
    void setViewBit(int bit, bool on) { bits = on ? bits | 1u << bit : bits & ~(1u << bit); }

    // Distance within which the node and all nodes below it draw. Views that are farther away skip them all,
    // so anything drawn beyond this distance vanishes too early. 0: unknown, nothing is skipped.
    double drawReach() const { return reach; }
    void setDrawReach(double reach) { this->reach = reach; }

protected:
    // Called after any operation that sets the node's own place; bodies then move in the physics too.
    virtual void onPlaced() {}
    // For bodies that the physics moved: sets the place without calling onPlaced.
    void settle(Vec2 position, double rotation) { at = position, angle = rotation; }
    virtual void onVisibleSet() {} // called when `visible` has changed, also outside the tree
    Node2D* above2D() const;       // the parent to which its position is relative, if any

private:
    void tellVisibility();

    Vec2 at, size = Vec2::ONE;
    double angle = 0;
    mutable double facingAngle = 0; // the angle for which `facing` was worked out
    mutable Vec2 facing{1, 0};
    Colour allTint, ownTint;
    double reach = 0;
    int order = 0;
    uint32_t bits = 1;
    bool visible = true, alone = false, upright = false, relativeOrder = true, behind = false;
};
