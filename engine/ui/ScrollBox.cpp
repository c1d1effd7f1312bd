/*
 * Lays out the children at full size and shows the part of them inside `window`, moved by
 * `shifted`. arrange finds `window` and `rest`, the size by which the content exceeds it;
 * scrolling and the bars rely on both. The wheel, dragging and reveal go through setScroll, which
 * limits the position, places the children again and sends `scrolled`.
 */
#include "engine/ui/ScrollBox.h"

REGISTER(ScrollBox, c) {
    c.field("sideways", &ScrollBox::sideways)
        .field("upright", &ScrollBox::upright)
        .field("followsFocus", &ScrollBox::followsFocus)
        .field("longest", &ScrollBox::longest)
        .field("scroll", &ScrollBox::scroll, &ScrollBox::setScroll);
}

constexpr double WHEEL_STEP_PIXELS = 60;

Vec2 ScrollBox::childrenSize(double width) const {
    if (upright && longest <= 0 && width > 0) return {}; // no least size, as the children can be scrolled
    Vec2 least = Super::childrenSize(sideways ? 0 : width);
    // With `longest` 200, children 150 high ask for 150 and children 900 high for 200; the
    // remainder is scrolled.
    return {sideways ? 0 : least.x, upright ? std::min(least.y, float(longest)) : least.y};
}

void ScrollBox::arrange(const Rect& inside) {
    auto sizeIn = [&](Vec2 room) {
        Vec2 whole = room;
        for (auto child : shownChildren()) whole = whole.max(leastCell(child, sideways ? 0 : room.x));
        return Vec2(sideways ? whole.x : room.x, upright ? whole.y : room.y);
    };
    double bar = look("bar").number() + look("separation").number();
    window = inside;
    // First assume that the scroll bar is needed, which saves measuring long lists twice. A box with
    // `longest` has grown to fit its children, so assume that it needs none.
    Vec2 tried(window.size.x - (longest > 0 ? 0 : bar), window.size.y);
    bool hasUpright = upright && sizeIn(tried).y > window.size.y;
    // The width above was only a trial. The window gives up the space only if the bar is needed.
    if (hasUpright) window.size.x -= float(bar);
    if (sideways && sizeIn(window.size).x > window.size.x) {
        window.size.y -= float(bar);
        // The lower bar takes some height, so now the upright bar may be needed too.
        if (upright && !hasUpright && sizeIn(window.size).y > window.size.y) window.size.x -= float(bar);
    }
    Vec2 whole = sizeIn(window.size);
    rest = whole - window.size;
    // Content that has shrunk pulls the position back: 500 pixels in a window of 300 leave a
    // `rest` of 200, so 250 becomes 200.
    shifted = shifted.min(rest).max({});
    for (auto child : shownChildren()) put(child, {(window.position - shifted).round(), whole});
}

void ScrollBox::setScroll(Vec2 scroll) {
    // Outside the tree `rest` may not fit the content yet, so the value is stored uncut and
    // arrange limits it later.
    Vec2 wanted = isInTree() ? scroll.min(rest).max({}) : scroll;
    if (std::exchange(shifted, wanted) == wanted) return;
    if (isInTree()) arrange(inside());
    scrolled();
}

void ScrollBox::reveal(const Control* child, double margin) {
    Transform place = globalTransform().inverse() * child->globalTransform();
    Rect its = place.toOuter(child->area()).grown(margin);
    // With a window from 0 to 300 and a child from 350 to 400, `behind` is 100 and the box scrolls
    // by 100. A child from 350 to 750 would need 450, but is limited to 350, which puts its
    // beginning at the top.
    Vec2 before = (window.position - its.position).max({}), behind = (its.end() - window.end()).max({});
    // If the child is larger than the visible part, shows its beginning.
    setScroll(shifted + behind.min((its.position - window.position).max({})) - before);
}

void ScrollBox::onInput(InputEvent& event) {
    if (event.kind == InputEvent::Kind::MouseButton && event.pressed && event.button != MOUSE_LEFT) {
        Vec2 way = event.button == WHEEL_UP      ? Vec2::UP
                   : event.button == WHEEL_DOWN  ? Vec2::DOWN
                   : event.button == WHEEL_LEFT  ? Vec2::LEFT
                   : event.button == WHEEL_RIGHT ? Vec2::RIGHT
                                                 : Vec2();
        if (!upright) way = {way.x + way.y, 0}; // the normal wheel also scrolls boxes that only go sideways
        Vec2 before = shifted;
        setScroll(shifted + way * WHEEL_STEP_PIXELS);
        // At the end of the content nothing moves, so the wheel event stays free for a scrolled
        // box further out.
        event.handled = shifted != before;
    } else if (event.kind == InputEvent::Kind::MouseButton && event.button == MOUSE_LEFT) {
        // A release also comes here and ends the drag.
        dragged = -1;
        for (int side : {0, 1})
            if (event.pressed && bar(side == 0).contains(event.position))
                dragged = side, event.handled = true;
    } else if (event.kind == InputEvent::Kind::MouseMotion && dragged >= 0) {
        Rect thumb = bar(dragged == 0);
        Vec2 way = dragged == 0 ? Vec2(event.motion.x, 0) : Vec2(0, event.motion.y);
        // Converts thumb pixels to content pixels: a thumb of 180 in a box of 300 has 120 free, so
        // with a `rest` of 200 a motion of 12 scrolls by 20. The least value of 1 prevents a
        // division by zero.
        Vec2 free = (size() - thumb.size).max({1, 1});
        setScroll(shifted + way * rest / free);
        event.handled = true;
    }
}

Rect ScrollBox::bar(bool across) const {
    Vec2 own = size(), whole = window.size + rest;
    double thickness = look("bar").number();
    if ((across ? rest.x : rest.y) <= 0) return {};
    // A box and window of 300 showing content of 500, scrolled by 100, give a thumb that starts at
    // 60 and is 180 long.
    Vec2 start = own * shifted / whole, length = own * window.size / whole;
    return across ? Rect(start.x, own.y - thickness, length.x, thickness)
                  : Rect(own.x - thickness, start.y, thickness, length.y);
}

void ScrollBox::draw(Canvas& canvas) const {
    for (bool across : {true, false})
        if (Rect thumb = bar(across); !thumb.empty()) look("thumb").drawBox(canvas, thumb);
}
