/*
 * Works out the size and place of controls and looks after their focus, looks and scene fields. A
 * change of content travels up through the containers to the first control without one, which asks
 * the interface for a later layout. The layout travels down: layOut places a control, lets a
 * container arrange its children, and visits the children that are marked or depend on a changed
 * size. The least size is measured on demand and kept, so asking for it doesn't wait for a layout.
 */
#include "engine/ui/Control.h"
#include "engine/render/View.h"
#include "engine/ui/Container.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/Interface.h"

REGISTER(Control, c) {
    c.field("size", &Control::size, &Control::setSize)
        .field("minSize", &Control::minSize, &Control::setMinSize)
        .field("align", &Control::alignValue, &Control::setAlignValue)
        .field("margins", &Control::marginsValue, &Control::setMarginsValue)
        .field("expand", &Control::expandValue, &Control::setExpandValue)
        .field("pivot", &Control::pivot, &Control::setPivot)
        .field("looks", &Control::looks, &Control::setLooks)
        .field("focusable", &Control::focusable)
        .field("focusLeft", &Control::focusLeft)
        .field("focusUp", &Control::focusUp)
        .field("focusRight", &Control::focusRight)
        .field("focusDown", &Control::focusDown)
        .choice("mouse", &Control::mouse, {"ignore", "pass", "take"});
}

void Control::onPresence() {
    // `number` tells whether the interface already lists this control, so a call that changes
    // nothing ends here.
    bool known = number != NOWHERE;
    if (isInTree() == known) return;
    auto& all = ui();
    if (known) return all.remove(this);
    all.add(this);
    comeIn();
}

void Control::comeIn() {
    if (container()) return;
    Vec2 place = fit({{}, surrounding()}, Align::Begin).position;
    // Only the distance from the aligned place is kept. If that place is (100, 20) and the scene
    // says (110, 20), `moved` becomes (10, 0), and later layouts add it again.
    if (position() != standing) moved = position() - place; // code or the scene has moved it
    stand(place + moved);
    ask();
}

// ---- size ----

Vec2 Control::leastSize(double width) const {
    // The size is kept until fonts or language change. Controls in the tree are told of a change, which sets
    // `knownText` to 0. Those outside aren't, so they compare the number of changes so far.
    if (number == NOWHERE ? knownText != fonts().changes() : knownText == 0) {
        knownText = fonts().changes();
        // These came from the old content. They are only looked up for widths above least.x, so a
        // width of 0 marks them as empty.
        wider = wider2 = {};
        least = contentSize(0);
        // Measure the height at the real width: at the narrowest width a text would need more lines.
        if (double narrowest = std::max(least.x, ownLeast.x); narrowest > 0)
            least = {narrowest, contentSize(narrowest).y};
        least.y = std::max(least.y, ownLeast.y);
    }
    if (width <= least.x) return least;
    if (width != wider.width) {
        // The swap brings up the older result. If it doesn't fit either, it is overwritten, and
        // the newer one stays in wider2. For the widths 200, 300, 200, 300 only the first two are
        // measured.
        std::swap(wider, wider2);
        if (width != wider.width) wider = {width, {least.x, std::max(contentSize(width).y, ownLeast.y)}};
    }
    return wider.size;
}

Vec2 Control::size() const {
    Vec2 wanted = given;
    if (!container()) {
        Vec2 place = surrounding() - distance.sum();
        if (across == Align::Fill) wanted.x = place.x;
        if (down == Align::Fill) wanted.y = place.y;
    }
    // The width is settled first, because the least height depends on it. A wanted size of (50,
    // 10) with a least width of 80 becomes 80 wide and as high as the content needs at 80, but at
    // least 10.
    double width = std::max(wanted.x, leastSize().x);
    return {width, std::max(wanted.y, leastSize(width).y)};
}

void Control::setSize(Vec2 size) {
    if (std::exchange(given, size) != size) ask();
}
void Control::setMinSize(Vec2 size) {
    if (std::exchange(ownLeast, size) != size) contentChanged();
}

// A container's size depends on its children, so the kept sizes are dropped all the way up. The
// marks left on that way also lead layOut back down to this control. Only the topmost one asks for
// a layout, as its layOut reaches the others.
void Control::contentChanged() {
    knownText = 0;
    unsettled = true;
    if (auto above = container())
        above->contentChanged();
    else
        ask();
}

void Control::ask() {
    unsettled = true;
    // `asked` keeps further changes from queueing the control twice. Outside the tree it stays
    // unset, and comeIn asks later.
    if (isInTree() && !std::exchange(asked, true)) ui().layOutLater(this);
}

// ---- place ----

Container* Control::container() const { return standsAlone() ? nullptr : as<Container>(parent()); }

Vec2 Control::surrounding() const {
    if (standsAlone()) return View::of(this).logicalSize();
    auto role = parent() ? parent()->pictureRole() : PictureRole::None;
    if (role == PictureRole::Item)
        if (auto above = as<Control>(parent())) return above->size();
    // A parent in the world has no size, so a control can't be aligned within it.
    if (role == PictureRole::Item || role == PictureRole::Place) return {};
    return View::of(this).logicalSize();
}

Rect Control::fit(const Rect& cell, Align usual) const {
    auto alignOf = [usual](Align own) { return own == Align::Auto ? usual : own; };
    Rect inner(cell.position + distance.start(), cell.size - distance.sum());
    // size() has already dealt with Fill for a control without a container. Inside one, the cell
    // widens the control first, and its height is then measured at that width. Content larger than
    // the cell sticks out of it.
    bool free = !container();
    Vec2 own = free ? size() : leastSize();
    if (!free && alignOf(across) == Align::Fill) own.x = std::max(own.x, inner.size.x);
    if (!free) own.y = leastSize(own.x).y;
    if (!free && alignOf(down) == Align::Fill) own.y = std::max(own.y, inner.size.y);
    auto start = [&](Align align, double from, double length, double ownLength) {
        // Rounding down lets a control start on a whole pixel: 35 within 100 from 0 begins at 32,
        // not 32.5.
        if (align == Align::Centre) return std::floor(from + (length - ownLength) / 2);
        // In an area without size, End puts the control before the origin: one 40 wide without
        // margins begins at -40.
        return align == Align::End ? from + length - ownLength : from;
    };
    return {{start(alignOf(across), inner.position.x, inner.size.x, own.x),
             start(alignOf(down), inner.position.y, inner.size.y, own.y)},
            own};
}

void Control::stand(Vec2 position) {
    // This is set before settling, so that onPlaced finds no difference and doesn't count the
    // layout's own move as one made by code.
    standing = position;
    settle(position, rotation());
}

void Control::onPlaced() {
    if (number == NOWHERE || position() == standing) return;
    // The move is added up, so it survives later layouts of a control without a container. Inside
    // a container put ignores `moved`, and the next arranging undoes the move.
    moved += position() - standing;
    standing = position();
}

void Control::layOut() {
    // Cleared first, so that a change made by a receiver of the signals below marks the control
    // again.
    unsettled = false;
    if (!container()) stand(fit({{}, surrounding()}, Align::Begin).position + moved);
    Vec2 now = size();
    bool grown = std::exchange(toldSize, now) != now;
    // Children are arranged before `resized` is sent, so its receivers find them in their new
    // places.
    if (auto self = as<Container>(this)) self->arrangeAll();
    if (grown) resized();
    // Signals sent further down may change the list of children, which an index survives and an
    // iterator might not.
    for (size_t i = 0; i < children().size(); ++i) {
        auto child = as<Control>(children()[i].get());
        // Children without a container may be aligned within this size, so they follow each change
        // of it. Those that a container places were marked by put if their own size changed.
        if (child && (child->unsettled || (grown && !child->container()))) child->layOut();
    }
}

void Control::onVisibleSet() {
    // A hidden child takes no space, so the container has to measure and arrange again.
    if (auto above = container()) above->contentChanged();
}

Transform Control::transform() const {
    Transform own = Super::transform();
    if (centre == Vec2()) return own;
    // Shifts the position so that the pivot stays in place. For a size of 100 x 40 and a pivot of
    // (0.5, 0.5) the middle is (50, 20). Half a turn makes it (-50, -20), so the position moves by
    // (100, 40).
    Vec2 middle = centre * size();
    own.position += middle - own.direction(middle);
    return own;
}

void Control::setAlign(Align x, Align y) {
    across = x, down = y;
    contentChanged();
}
void Control::setMargins(const Sides& margins) {
    distance = margins;
    contentChanged();
}
void Control::setExpand(Vec2 value) {
    share = value;
    contentChanged();
}

// ---- focus and pointer ----

void Control::grabFocus() {
    if (isInTree()) Surface::of(this).setFocus(this);
}
void Control::releaseFocus() {
    if (hasFocus()) Surface::of(this).setFocus(nullptr);
}

// ---- looks ----

const ControlLook& Control::look(std::string_view name) const {
    // The result is a reference, so the empty look for unknown names has to outlive the call.
    static const ControlLook none;
    if (ownLooks)
        if (auto own = ownLooks->find(name)) return *own;
    auto usual = Looks::ofClass(classInfo()).find(name);
    return usual ? *usual : none;
}
void Control::setLook(std::string_view name, ControlLook look) {
    ownLooks.own().all.insert_or_assign(std::string(name), std::move(look));
    contentChanged();
}
void Control::clearLook(std::string_view name) {
    // erase needs an existing entry; with the end iterator its behaviour would be undefined.
    if (!hasOwnLook(name)) return;
    auto& all = ownLooks.own().all;
    all.erase(all.find(name));
    contentChanged();
}
void Control::setLooks(const Shared<Looks>& looks) {
    ownLooks = looks;
    contentChanged();
}

// ---- fields in scene files ----

namespace {
// The index of a word is the value of its Align, so both lists need the same order: "centre" is at
// 2, as is Align::Centre.
constexpr std::string_view ALIGNS[] = {"auto", "begin", "centre", "end", "fill"};

Control::Align alignOf(const Value& value) {
    auto found = std::ranges::find(ALIGNS, value.text());
    if (found != std::end(ALIGNS)) return Control::Align(found - ALIGNS);
    Program::current->log.error("nothing can be aligned \"" + value.text() + "\"");
    return Control::Align::Auto;
}
} // namespace

Value Control::toValue(Align across, Align down) {
    return List{ALIGNS[size_t(across)], ALIGNS[size_t(down)]};
}
std::pair<Control::Align, Control::Align> Control::alignsOf(const Value& value) {
    List two = value.list();
    if (two.size() == 2) return {alignOf(two[0]), alignOf(two[1])};
    return {alignOf(value), alignOf(value)};
}
void Control::setAlignValue(const Value& value) {
    auto [x, y] = alignsOf(value);
    setAlign(x, y);
}
void Control::setExpandValue(const Value& value) {
    // One number counts for both directions: 2 becomes (2, 2).
    setExpand(value.isNumber() ? Vec2::ONE * value.real() : value.vec2());
}
