// A node with a place and a look. Sprites, bodies, controls and cameras stand in one chain of these,
// any below any. Outside the tree a "global" place is the local one.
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
    void setTransform(const Transform& transform); // within the parent
    virtual Transform transform() const;
    // Where it is shown, a share of a step after the last one: bodies glide between their steps.
    virtual Transform shownTransform(double) const { return transform(); }

    Vec2 globalPosition() const { return globalTransform().position; }
    double globalRotation() const { return globalTransform().rotation(); }
    Vec2 globalScale() const { return globalTransform().scale(); }
    void setGlobalPosition(Vec2 position);
    void setGlobalRotation(double rotation);
    void setGlobalTransform(const Transform& transform);
    Transform globalTransform() const;
    Transform shownGlobalTransform(double share) const;
    // Its own place in the frame above it, as it turns along with that or stays upright.
    Transform placeIn(const Transform& outer, const Transform& own) const;
    Vec2 toGlobal(Vec2 own) const { return globalTransform().toOuter(own); }
    Vec2 toLocal(Vec2 global) const { return globalTransform().toInner(global); }
    void lookAt(Vec2 global) { setGlobalRotation((global - globalPosition()).angle()); }
    void giveTo(Node* parent) override; // keeps its place in the world

    bool standsAlone() const { return alone; }
    void setStandsAlone(bool alone); // ignores the place of what is above it
    bool keepsUpright() const { return upright; }
    void setKeepsUpright(bool upright) {
        this->upright = upright;
    } // keeps its rotation in the world under a turning parent

    // ---- look ----
    bool isVisible() const { return visible; } // itself; hidden nodes run on
    bool isVisibleInTree() const;              // and all above it
    void setVisible(bool visible);
    void show() { setVisible(true); }
    void hide() { setVisible(false); }
    Signal<> visibilityChanged; // in the tree

    Colour tint() const { return allTint; }     // of itself and all below
    Colour selfTint() const { return ownTint; } // of itself alone
    void setTint(Colour tint) { allTint = tint; }
    void setSelfTint(Colour tint) { ownTint = tint; }
    double opacity() const { return allTint.a; }
    void setOpacity(double opacity) { allTint.a = float(opacity); }

    int drawOrder() const { return order; } // relative to the parent's unless set otherwise, then tree order
    void setDrawOrder(int order) { this->order = order; }
    bool isDrawOrderRelative() const { return relativeOrder; }
    void setDrawOrderRelative(bool relative) { relativeOrder = relative; }
    bool drawsBehindParent() const { return behind; }
    void setDrawsBehindParent(bool behind) { this->behind = behind; }

    // Drawn in those views with which it and each of its ancestors share a bit.
    uint32_t viewBits() const { return bits; }
    void setViewBits(uint32_t bits) { this->bits = bits; }
    void setViewBit(int bit, bool on) { bits = on ? bits | 1u << bit : bits & ~(1u << bit); }

protected:
    // Its own place was set, by whatever operation; bodies move at once.
    virtual void onPlaced() {}
    // For what moves by itself: takes its new place without onPlaced.
    void settle(Vec2 position, double rotation) { at = position, angle = rotation; }
    virtual void onVisibleSet() {} // itself, wherever it stands
    Node2D* above2D() const;       // whose frame it stands in

private:
    void tellVisibility();

    Vec2 at, size = Vec2::ONE;
    double angle = 0;
    mutable double facingAngle = 0; // for which this holds:
    mutable Vec2 facing{1, 0};
    Colour allTint, ownTint;
    int order = 0;
    uint32_t bits = 1;
    bool visible = true, alone = false, upright = false, relativeOrder = true, behind = false;
};
