// A control that gives its children their places: all of them its whole inside, unless a kind of container
// knows better. It takes no mouse events itself.
#pragma once
#include "engine/ui/Control.h"

class Container : public Control {
    NODE(Container, Control)
public:
    Sides padding() const { return hasPadding ? inner : usualPadding(); } // between its edge and its children
    void setPadding(const Sides& padding);
    Signal<> childrenPlaced;

protected:
    std::vector<Control*> shownChildren() const;
    Rect inside() const { return within(area(), padding()); }
    void put(Control* child, const Rect& cell); // as the child wants to stand in it
    // A child and its margins.
    static Vec2 leastCell(const Control* child, double width = 0);

    // Both without the padding.
    virtual Vec2 childrenSize(double width) const;
    virtual void arrange(const Rect& inside);
    virtual Sides usualPadding() const { return {}; }
    virtual Align usualAlign() const { return Align::Fill; }

    // Lengths for parts that need at least so much each; what is left goes to those that take a share.
    struct Part {
        double least = 0, share = 0, length = 0, start = 0;
    };
    static void shareOut(std::vector<Part>& parts, double length, double gap);

    Vec2 contentSize(double width) const final;
    void onChildrenChanged() override { contentChanged(); }

private:
    friend class Control;
    void arrangeAll();
    Value paddingValue() const { return hasPadding ? inner.toValue() : Value(); }
    void setPaddingValue(const Value& value) {
        if (!value.isNone()) setPadding(Sides::fromValue(value));
    }

    Sides inner;
    bool hasPadding = false;
};

// Children stand in its middle.
class CentreBox : public Container {
    NODE(CentreBox, Container)
protected:
    Align usualAlign() const override { return Align::Centre; }
};
