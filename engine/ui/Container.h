// A control that arranges its children. A plain Container gives each child its whole inside; derived classes
// arrange them in rows, grids and so on. Mouse events pass through it.
#pragma once
#include "engine/ui/Control.h"

class Container : public Control {
    NODE(Container, Control)
public:
    Sides padding() const { return hasPadding ? inner : usualPadding(); } // space between edge and children
    void setPadding(const Sides& padding);
    Signal<> childrenPlaced;

protected:
    std::vector<Control*> shownChildren() const;
    Rect inside() const { return within(area(), padding()); }
    void put(Control* child, const Rect& cell); // places the child by its align and margins
    // The least size that a child needs, including its margins.
    static Vec2 leastCell(const Control* child, double width = 0);

    // childrenSize measures the children, and arrange places them. Both leave out the padding.
    virtual Vec2 childrenSize(double width) const;
    virtual void arrange(const Rect& inside);
    virtual Sides usualPadding() const { return {}; }
    virtual Align usualAlign() const { return Align::Fill; }

    // Divides a length. Parts without a share get their `least`. The others divide the rest by their shares,
    // but none gets less than its `least`.
    struct Part {
        double least = 0, share = 0, length = 0, start = 0;
    };
    static void shareOut(std::vector<Part>& parts, double length, double gap);

    Vec2 contentSize(double width) const final;
    void onChildrenChanged() override {
        hasListedControls = false;
        contentChanged();
    }

private:
    friend class Control;
    void arrangeAll();
    Value paddingValue() const { return hasPadding ? inner.toValue() : Value(); }
    void setPaddingValue(const Value& value) {
        if (!value.isNone()) setPadding(Sides::fromValue(value));
    }

    Sides inner;
    bool hasPadding = false;
    // The children that are controls. Casting each child anew would take half the time of a layout.
    mutable std::vector<Control*> controls;
    mutable bool hasListedControls = false;
};

// A container that centres its children.
class CentreBox : public Container {
    NODE(CentreBox, Container)
protected:
    Align usualAlign() const override { return Align::Centre; }
};
