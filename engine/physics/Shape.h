// A part of the form of its parent, a body or area. It has a place of its own and can be switched off.
//   HitboxWalk: { class: Shape, rect: [20, 12], position: [0, -12] }
//   Blast:      { class: Shape, circle: 40, off: true }
//   Pill:       { class: Shape, form: { capsule: [4, 20] } }       radius and height
// Shapes may change at any time; the physics follows with the next step.
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/scene/Node2D.h"

// Many shapes share one Form, so it may never be changed: the setters of Shape make a new one.
struct Form {
    enum class Kind : uint8_t { None, Circle, Rectangle, Polygon, Capsule, Segment };

    static Form circle(double radius);
    static Form rectangle(Vec2 halfSize);
    static Form polygon(std::vector<Vec2> points);     // its sides may not cross
    static Form capsule(double radius, double height); // upright; `height` includes the round ends
    static Form segment(Vec2 from, Vec2 to);
    static Form fromValue(const Value& value);

    Kind kind = Kind::None;
    double radius = 0;        // circle, capsule
    Vec2 halfSize;            // rectangle, capsule
    std::vector<Vec2> points; // polygon, segment

    // Only for polygons: the corners around the polygon, and the convex parts into which it is cut.
    std::vector<Vec2> outline{};
    std::vector<std::vector<Vec2>> pieces{};
};

class Shape : public Node2D {
    NODE(Shape, Node2D)
public:
    const Form& form() const;
    void setForm(Form form);
    const Shared<Form>& sharedForm() const { return shared; }
    void setSharedForm(Shared<Form> form);

    double radius() const { return form().radius; }
    void setCircle(double radius);
    Vec2 halfSize() const { return form().halfSize; }
    void setHalfSize(Vec2 halfSize); // for rectangles
    Vec2 size() const { return halfSize() * 2; }
    void setSize(Vec2 size) { setHalfSize(size / 2); }
    const std::vector<Vec2>& polygon() const { return form().points; }
    void setPolygon(std::vector<Vec2> points);

    bool isOff() const { return off; }
    bool isOn() const { return !off && isInTree() && !isAway(); }
    void setOff(bool off);

protected:
    void onPlaced() override;
    void onPresence() override;

private:
    void tellOwner();
    Shared<Form> shared;
    bool off = false;
};
