#include "engine/scene/Node2D.h"

REGISTER(Node2D, c) {
    // The global ones come first, so that in a copy those within the parent have the last word.
    c.field("globalPosition", &Node2D::globalPosition, &Node2D::setGlobalPosition)
        .field("globalRotation", &Node2D::globalRotation, &Node2D::setGlobalRotation)
        .field("position", &Node2D::position, &Node2D::setPosition)
        .field("rotation", &Node2D::rotation, &Node2D::setRotation)
        .field("scale", &Node2D::scale, &Node2D::setScale)
        .field("standsAlone", &Node2D::standsAlone, &Node2D::setStandsAlone)
        .field("keepsUpright", &Node2D::keepsUpright, &Node2D::setKeepsUpright)
        .field("visible", &Node2D::isVisible, &Node2D::setVisible)
        .field("tint", &Node2D::tint, &Node2D::setTint)
        .field("selfTint", &Node2D::selfTint, &Node2D::setSelfTint)
        .field("opacity", &Node2D::opacity, &Node2D::setOpacity)
        .field("drawOrder", &Node2D::drawOrder, &Node2D::setDrawOrder)
        .field("drawOrderRelative", &Node2D::isDrawOrderRelative, &Node2D::setDrawOrderRelative)
        .field("behindParent", &Node2D::drawsBehindParent, &Node2D::setDrawsBehindParent)
        .field("viewBits", &Node2D::viewBits, &Node2D::setViewBits);
}

// ---- place ----

void Node2D::setPosition(Vec2 position) {
    at = position;
    onPlaced();
}
void Node2D::setRotation(double rotation) {
    angle = rotation;
    onPlaced();
}
void Node2D::setScale(Vec2 scale) {
    size = scale;
    onPlaced();
}
void Node2D::setTransform(const Transform& transform) {
    at = transform.position;
    angle = transform.rotation();
    size = transform.scale();
    onPlaced();
}

Transform Node2D::transform() const { return Transform(at, angle, size); }

// A plain node between two of these has no place and breaks the chain, as layers do.
Node2D* Node2D::above2D() const { return alone || !parent() ? nullptr : parent()->as2D(); }

Transform Node2D::globalTransform() const {
    Transform own = transform();
    Node2D* above = above2D();
    if (!above) return own;
    Transform outer = above->globalTransform();
    if (!upright) return outer * own;
    return Transform(outer.toOuter(own.position), angle, outer.scale() * size);
}

void Node2D::setGlobalPosition(Vec2 position) {
    Node2D* above = above2D();
    setPosition(above ? above->toLocal(position) : position);
}
void Node2D::setGlobalRotation(double rotation) {
    Node2D* above = above2D();
    setRotation(above && !upright ? rotation - above->globalRotation() : rotation);
}
void Node2D::setGlobalTransform(const Transform& transform) {
    Node2D* above = above2D();
    setTransform(above ? above->globalTransform().inverse() * transform : transform);
}

void Node2D::giveTo(Node* parent) {
    Transform kept = globalTransform();
    Super::giveTo(parent);
    setGlobalTransform(kept);
}

void Node2D::setStandsAlone(bool value) {
    alone = value;
    onPlaced();
}

// ---- look ----

bool Node2D::isVisibleInTree() const {
    if (!visible || !isInTree()) return false;
    for (auto node = const_cast<Node2D*>(this)->parent(); node; node = node->parent())
        if (auto item = node->as2D(); item && !item->visible) return false;
    return true;
}

void Node2D::setVisible(bool value) {
    if (std::exchange(visible, value) == value || !isInTree()) return;
    auto above = ancestor<Node2D>();
    if (!above || above->isVisibleInTree()) tellVisibility();
}

void Node2D::tellVisibility() {
    visibilityChanged();
    auto tell = [](auto& tell, Node* node) -> void {
        for (size_t i = 0; i < node->children().size(); ++i) {
            auto item = node->children()[i]->as2D();
            if (!item)
                tell(tell, node->children()[i].get());
            else if (item->visible)
                item->tellVisibility();
        }
    };
    tell(tell, this);
}
