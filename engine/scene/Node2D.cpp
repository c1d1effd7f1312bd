/*
 * Keeps position, rotation and scale relative to the parent and works out global transforms on
 * demand by climbing through above2D. The climb ends at a node that stands alone or whose parent
 * has no place. Global setters convert into the parent's terms and then use the local setters,
 * which end in onPlaced. Visibility is likewise found by walking up, while changes to it are
 * announced downwards.
 */
#include "engine/scene/Node2D.h"

REGISTER(Node2D, c) {
    // Global fields come first: when a node is copied, the local ones are set after them and count.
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
        .field("drawReach", &Node2D::drawReach, &Node2D::setDrawReach)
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
// Only rotation and scale are kept besides the position, so a skew in the transform is lost.
void Node2D::setTransform(const Transform& transform) {
    at = transform.position;
    angle = transform.rotation();
    size = transform.scale();
    onPlaced();
}

Transform Node2D::transform() const { // called for each node each frame: quick if it isn't rotated
    if (angle == 0) return {{size.x, 0}, {0, size.y}, at};
    if (facingAngle != angle) facing = Vec2::fromAngle(facingAngle = angle); // reused until the angle changes
    // The second axis is the first turned by a right angle. Turned by 90 degrees with scale (2,
    // 3), the axes are (0, 2) and (-3, 0).
    return {facing * size.x, Vec2(-facing.y, facing.x) * size.y, at};
}

// A parent that is no Node2D has no place: then the position is relative to the world.
Node2D* Node2D::above2D() const { return alone || !parent() ? nullptr : parent()->as2D(); }

// An upright node still moves around its turning parent and takes on its scale; only the rotation
// is its own.
Transform Node2D::placeIn(const Transform& outer, const Transform& own) const {
    if (!upright) return outer * own;
    return Transform(outer.toOuter(own.position), angle, outer.scale() * size);
}

// Nothing is cached, so each call costs a climb through all the parents that count.
Transform Node2D::globalTransform() const {
    Node2D* above = above2D();
    return above ? placeIn(above->globalTransform(), transform()) : transform();
}
Transform Node2D::shownGlobalTransform(double share) const {
    Node2D* above = above2D();
    return above ? placeIn(above->shownGlobalTransform(share), shownTransform(share)) : shownTransform(share);
}

void Node2D::setGlobalPosition(Vec2 position) {
    Node2D* above = above2D();
    setPosition(above ? above->toLocal(position) : position);
}
// With the parent at 0.5, a wanted 2 is stored as 1.5. An upright node stores 2, as placeIn
// doesn't add the parent's rotation.
void Node2D::setGlobalRotation(double rotation) {
    Node2D* above = above2D();
    setRotation(above && !upright ? rotation - above->globalRotation() : rotation);
}
void Node2D::setGlobalTransform(const Transform& transform) {
    Node2D* above = above2D();
    setTransform(above ? above->globalTransform().inverse() * transform : transform);
}

void Node2D::giveTo(Node* parent) {
    // Read before the move, since afterwards it would be worked out from the new parent.
    Transform kept = globalTransform();
    Super::giveTo(parent);
    setGlobalTransform(kept);
}

// The stored numbers stay and are only read differently: position (5, 0) below an unturned,
// unscaled parent at (10, 0) was 15 across in the world and is now 5.
void Node2D::setStandsAlone(bool value) {
    alone = value;
    onPlaced();
}

// ---- look ----

bool Node2D::isVisibleInTree() const {
    if (!visible || !isInTree()) return false;
    for (Node* node = parent(); node && node->pictureRole() != PictureRole::View; node = node->parent())
        if (auto item = node->as2D(); item && !item->visible) return false;
    return true;
}

void Node2D::setVisible(bool value) {
    if (visible == value) return;
    // Compared before and after, because below a hidden parent the switch changes nothing that can
    // be seen: onVisibleSet runs, but no signal is sent.
    bool shown = isVisibleInTree();
    visible = value;
    onVisibleSet();
    if (shown != isVisibleInTree()) tellVisibility();
}

void Node2D::tellVisibility() {
    visibilityChanged();
    auto tell = [](auto& tell, Node* node) -> void {
        // By index, since a handler may change the children. A child that is switched off was
        // hidden before and stays so, so its branch isn't told.
        for (size_t i = 0; i < node->children().size(); ++i) {
            Node* child = node->children()[i].get();
            auto item = child->as2D();
            if (item && item->visible) item->tellVisibility();
            if (!item && child->pictureRole() != PictureRole::View) tell(tell, child);
        }
    };
    tell(tell, this);
}
