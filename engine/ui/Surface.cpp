#include "engine/ui/Surface.h"
#include "engine/input/Input.h"
#include "engine/render/Layer.h"
#include "engine/render/View.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Popup.h"
#include "engine/ui/ScrollBox.h"
#include "engine/ui/TextField.h"

using Kind = InputEvent::Kind;
using Role = Node::PictureRole;
using Mouse = Control::Mouse;

Surface& Surface::of(const Node* node) { return ui().surfaceOf(node); }

View& Surface::view() const {
    Node* top = root;
    return top->pictureRole() == Role::View ? static_cast<View&>(*top) : View::of(top);
}
bool Surface::has(const Control* control) const { return &of(control) == this; }

bool Surface::push(const InputEvent& given) {
    InputEvent event = given;
    event.handled = false;
    bool isView = root->pictureRole() == Role::View;
    if (!isView || !ui().pushIntoPopups(*this, event)) event.isMouse() ? pointer(event) : keys(event);
    return event.handled;
}

void Surface::send(Control* to, InputEvent& event) {
    InputEvent own = event;
    if (event.isMouse()) {
        Transform inward = placeOf(to).value_or(Transform()).inverse();
        own.position = inward.toOuter(event.position);
        own.motion = inward.direction(event.motion);
        own.speed = inward.direction(event.speed);
    }
    to->received(own);
    if (!own.handled) to->onInput(own);
    event.handled |= own.handled;
}

// ---- focus ----

void Surface::setFocus(Control* next) {
    if (next && (!next->focusable || !next->isVisibleInTree() || !has(next))) return;
    if (next == focus) return;
    if (next) ui().closePopupsOver(*this);
    Control* old = focus;
    focus = next;
    if (old) {
        old->inFocus = false;
        old->lostFocus();
    }
    if (next && focus == next) { // a handler may have moved the focus again
        next->inFocus = true;
        for (Node* above = next->parent(); above; above = above->parent())
            if (auto list = as<ScrollBox>(above); list && list->followsFocus) list->reveal(next);
        next->gotFocus();
    }
    if (focus == next) focusChanged(next);
}

void Surface::checkFocus() {
    if (focus && (!focus->focusable || !focus->isVisibleInTree())) setFocus(nullptr);
}

void Surface::keys(InputEvent& event) {
    checkFocus();
    if (!focus || focus->isResting()) return;
    if (event.isPad() && !event.repeat) watchPad(event);
    send(focus, event);
    if (focus && !event.handled) moveFocus(event);
}

void Surface::watchPad(const InputEvent& event) {
    constexpr int FIRST_REPEAT_MILLISECONDS = 400;
    for (std::string_view action : {"ui_left", "ui_up", "ui_right", "ui_down"}) {
        if (!input().begins(event, action)) continue;
        padWay = event, padAction = action;
        padWay.repeat = true;
        repeatsAt = Program::current->milliseconds() + FIRST_REPEAT_MILLISECONDS;
    }
}
void Surface::repeatPad() {
    constexpr int REPEAT_MILLISECONDS = 110;
    if (padAction.empty() || Program::current->milliseconds() < repeatsAt) return;
    if (!focus || !input().isHeld(padAction, padWay.device())) return void(padAction = {});
    repeatsAt += REPEAT_MILLISECONDS;
    push(padWay);
}

void Surface::moveFocus(InputEvent& event) {
    auto goes = [&](std::string_view action) { // repeats while a key is held
        return input().begins(event, action) || (event.repeat && input().belongs(event, action));
    };
    bool byLetter = event.kind == Kind::Key && event.key < Key(UNPRINTED);
    Control* next = goes("ui_left")         ? neighbour(focus->focusLeft, Vec2::LEFT, byLetter)
                    : goes("ui_up")         ? neighbour(focus->focusUp, Vec2::UP, byLetter)
                    : goes("ui_right")      ? neighbour(focus->focusRight, Vec2::RIGHT, byLetter)
                    : goes("ui_down")       ? neighbour(focus->focusDown, Vec2::DOWN, byLetter)
                    : goes("ui_focus_next") ? following(1)
                    : goes("ui_focus_prev") ? following(-1)
                                            : nullptr;
    if (!next) return;
    event.handled = true;
    setFocus(next);
}

// The distance between two edges; sideways distances count double. Infinite if `to` isn't in this direction.
// At an edge the focus stays rather than jump to a control that lies more aside than ahead, or more than one
// line or column aside. Only up and down always lead to the next line of a menu, however far aside its buttons
// stand.
static double wayTo(const Rect& from, const Rect& to, Vec2 direction, bool isOneMenu) {
    Vec2 ahead = direction.abs(), aside = direction.orthogonal().abs();
    Vec2 way = to.centre() - from.centre();
    Vec2 gap = (from.position.max(to.position) - from.end().min(to.end())).max({}); // 0 where they overlap
    bool beyond = gap.dot(ahead) > 0 || way.abs().dot(ahead) > way.abs().dot(aside);
    bool jumps = gap.dot(aside) > 0 && gap.dot(aside) >= std::min(gap.dot(ahead), from.size.dot(aside));
    if (way.dot(direction) <= 0 || !beyond || (jumps && !(isOneMenu && direction.x == 0))) return INFINITY;
    return gap.dot(ahead) + 2 * gap.dot(aside) + 0.1 * way.abs().dot(aside);
}

// The outermost control around this one: a menu that stands alone in its layer.
static const Control* menuOf(const Control* control) {
    const Control* menu = control;
    for (const Node* above = control->parent(); above; above = above->parent())
        if (auto outer = as<const Control>(above)) menu = outer;
    return menu;
}

static const ScrollBox* listOf(const Control* control) {
    for (Node* above = control->parent(); above; above = above->parent())
        if (auto list = as<ScrollBox>(above)) return list;
    return nullptr;
}

// The next control in a direction. The focus stays inside a scrolled list until its end, and enters it only
// at visible controls. A letter passes text fields: there its next press would write instead of leading on.
Control* Surface::neighbour(Control* chosen, Vec2 direction, bool byLetter) const {
    auto isPassed = [byLetter](Control* control) { return byLetter && as<TextField>(control); };
    if (chosen && (chosen == focus || (chosen->focusable && chosen->isVisibleInTree() && !isPassed(chosen))))
        return chosen;
    auto boundsOf = [this](const Control* control) {
        auto place = placeOf(control);
        return place ? place->toOuter(control->area()) : Rect();
    };
    Rect own = boundsOf(focus);
    auto nearest = [&](auto counts) {
        Control* found = nullptr;
        double least = INFINITY;
        for (Control* control : focusables()) {
            if (control == focus || isPassed(control) || !counts(control)) continue;
            double way = wayTo(own, boundsOf(control), direction, menuOf(control) == menuOf(focus));
            if (way < least) least = way, found = control;
        }
        return found;
    };
    const ScrollBox* list = listOf(focus);
    if (list && (direction.x == 0 ? list->upright : list->sideways))
        if (auto next = nearest([&](Control* control) { return listOf(control) == list; })) return next;
    return nearest([&](Control* control) {
        auto other = listOf(control);
        return !other || other == list ||
               placeOf(other)->toOuter(*other->clipsBelow()).intersects(boundsOf(control));
    });
}

Control* Surface::following(int steps) const {
    auto all = focusables();
    std::ranges::sort(all, [](Control* a, Control* b) { return a->isBefore(b); });
    auto count = std::ssize(all), at = std::ranges::find(all, focus.get()) - all.begin();
    return all[size_t((at + steps + count) % count)];
}

std::vector<Control*> Surface::focusables() const {
    std::vector<Control*> found;
    for (Control* control : ui().all())
        if (control->focusable && control->isVisibleInTree() && has(control)) found.push_back(control);
    return found;
}

// ---- pointer ----

static const Layer* layerOf(const Node* node) {
    for (; node && node->pictureRole() != Role::View; node = node->parent())
        if (node->pictureRole() == Role::Layer) return static_cast<const Layer*>(node);
    return nullptr; // controls in the world have no layer
}

// True if a is drawn later than b.
static bool liesOver(Control* a, Control* b) {
    const Layer *over = layerOf(a), *under = layerOf(b);
    if (over != under) {
        int difference = (over ? over->number : 0) - (under ? under->number : 0);
        return difference != 0 ? difference > 0 : !under || (over && under->isBefore(over));
    }
    auto orderOf = [](Node2D* item) {
        int order = 0;
        for (; item; item = item->isDrawOrderRelative() && item->parent() ? item->parent()->as2D() : nullptr)
            order += item->drawOrder();
        return order;
    };
    int difference = orderOf(a) - orderOf(b);
    return difference != 0 ? difference > 0 : b->isBefore(a);
}

std::optional<Transform> Surface::placeOf(const Control* control) const {
    View &here = view(), &home = View::of(control);
    for (Node* node = const_cast<Control*>(control); node && node->pictureRole() != Role::View;
         node = node->parent())
        if (auto item = node->as2D(); item && (!item->isVisible() || !(item->viewBits() & here.viewBits)))
            return {};
    if (layerOf(control)) return &home == &here ? std::optional(control->globalTransform()) : std::nullopt;
    if (&home.world() != &here.world()) return {}; // a control in a world is shown only by that world's views
    return here.worldToView() * control->globalTransform();
}

bool Surface::reaches(const Control* control, Vec2 point) const {
    auto place = placeOf(control);
    return place && control->area().contains(place->toInner(point));
}

Control* Surface::topmostAt(Vec2 point) const {
    auto isCut = [&](const Control* control) { // hidden by a parent that clips, such as a scrolled list
        for (Node* above = control->parent(); above; above = above->parent())
            if (auto outer = as<Control>(above); outer && outer->clipsBelow() && !reaches(outer, point))
                return true;
        return false;
    };
    Control* top = nullptr;
    for (Control* control : ui().all()) {
        if (control->mouse == Mouse::Ignore || control->isResting()) continue;
        if (!reaches(control, point) || isCut(control)) continue;
        bool apart = as<Popup>(root) || as<Popup>(of(control).root); // popups only reach their own controls
        if (apart && !has(control)) continue;
        if (!top || liesOver(control, top)) top = control;
    }
    return top;
}

void Surface::setUnder(Control* control) {
    if (control == under) return;
    Control* old = under;
    under = control;
    if (old) {
        old->underPointer = false;
        old->pointerLeft();
    }
    if (!control) return;
    control->underPointer = true;
    control->pointerEntered();
}

void Surface::pointer(InputEvent& event) {
    Control* target = topmostAt(event.position);
    setUnder(target);
    bool isButton = event.kind == Kind::MouseButton;
    if (isButton && event.button == MOUSE_LEFT && event.pressed) {
        held = target;
        if (target && target->focusable) setFocus(target);
    } else if (held)
        target = held; // a pressed control gets all mouse events until the button is released
    if (isButton && event.button == MOUSE_LEFT && !event.pressed) held = nullptr;

    // Passes the event up to the first parent that takes it. The wheel goes on until a control uses it.
    bool wheel = isButton && event.button >= WHEEL_UP && event.button <= WHEEL_RIGHT, taken = false;
    for (; target && !event.handled && (wheel || !taken); target = as<Control>(target->parent())) {
        if (target->mouse != Mouse::Ignore) send(target, event);
        taken |= target->mouse == Mouse::Take;
    }
    // The right button means "back" in every menu, also over its controls.
    bool isBack = isButton && event.button == MOUSE_RIGHT;
    event.handled |= taken && !isBack;
}

bool pushInto(View& view, const InputEvent& event) {
    Surface& surface = Surface::of(&view);
    auto picture = as<Control>(view.parent());
    if (!event.isMouse() || !picture) return surface.push(event);
    Rect shown = picture->shownArea();
    if (!shown.contains(event.position)) {
        surface.pointerLeaves();
        return false;
    }
    Vec2 scale = view.logicalSize() / shown.size.max({1, 1});
    InputEvent own = event;
    own.position = (event.position - shown.position) * scale;
    own.motion = event.motion * scale;
    own.speed = event.speed * scale;
    return surface.push(own);
}
