// Shows a part of its children, which may be larger than the box. The mouse wheel, bars and code scroll them.
#pragma once
#include "engine/ui/Container.h"

class ScrollBox : public Container {
    NODE(ScrollBox, Container)
public:
    ScrollBox() { mouse = Mouse::Pass; }
    bool sideways = false, upright = true; // the directions in which it scrolls
    bool followsFocus = true;
    double longest = 0; // the box grows with its children up to this height; 0: it never grows

    Vec2 scroll() const { return shifted; } // pixels that are hidden on the left and at the top
    void setScroll(Vec2 scroll);            // stops at the end of the content
    Vec2 furthest() const { return rest; }
    void reveal(const Control* child, double margin = 0); // scrolls just as far as needed to show the child
    Signal<> scrolled;

    std::optional<Rect> clipsBelow() const override { return window.grown(FOCUS_EDGE); }
    void draw(Canvas& canvas) const override;

protected:
    Vec2 childrenSize(double width) const override;
    void arrange(const Rect& inside) override;
    void onInput(InputEvent& event) override;

private:
    static constexpr double FOCUS_EDGE = 4; // pixels that the look "focus" reaches beyond a button
    Rect bar(bool across) const; // the movable part of a scroll bar; empty if everything is visible
    Rect window;                 // the part that shows children, without the bars
    Vec2 shifted, rest;
    int dragged = -1; // the bar being dragged: 0 below, 1 at the side; -1: none
};
