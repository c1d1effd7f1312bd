// Shows a part of its children, which may be larger than it is. The wheel, the bars and code move them.
#pragma once
#include "engine/ui/Container.h"

class ScrollBox : public Container {
    NODE(ScrollBox, Container)
public:
    ScrollBox() { mouse = Mouse::Pass; }
    bool sideways = false, upright = true; // which ways may its children be longer?
    bool followsFocus = true;
    double longest = 0; // so tall it grows with its children before they scroll

    Vec2 scroll() const {
        return shifted;
    } // how far they are moved to the left and up: `scroll:y` is for tweens
    void setScroll(Vec2 scroll); // never beyond their end
    Vec2 furthest() const { return rest; }
    void reveal(const Control* child, double margin = 0); // moves them as little as it takes to show it
    Signal<> scrolled;

    std::optional<Rect> clipsBelow() const override { return window.grown(FOCUS_EDGE); }
    void draw(Canvas& canvas) const override;

protected:
    Vec2 childrenSize(double width) const override;
    void arrange(const Rect& inside) override;
    void onInput(InputEvent& event) override;

private:
    static constexpr double FOCUS_EDGE = 4; // what it adds around a button
    Rect bar(bool across) const;            // its thumb; empty if all is to be seen
    Rect window;                            // the part of it that shows children
    Vec2 shifted, rest;
    int dragged = -1; // 0: the bar below, 1: the one at the side
};
