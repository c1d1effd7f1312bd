#include "engine/ui/Surface.h"
#include "engine/input/Input.h"
#include "engine/render/Layer.h"
#include "engine/render/View.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Popup.h"
#include "engine/ui/ScrollBox.h"
#include <tuple>

using Kind = InputEvent::Kind;
using Role = Node::PictureRole;

namespace {
// Where an item lies among all of a picture: later is above.
struct Height {
    const Layer* layer;
    int order;
    const Node* node;

    explicit Height(const Control& control) : layer(nullptr), order(0), node(&control) {
        bool relative = true;
        for (const Node* above = &control; above && above->pictureRole() != Role::View;
             above = above->parent()) {
            if (above->pictureRole() == Role::Layer) {
                layer = static_cast<const Layer*>(above);
                break;
            }
            auto item = const_cast<Node*>(above)->as2D();
            if (item && relative) order += item->drawOrder(), relative = item->isDrawOrderRelative();
        }
    }
    bool operator<(const Height& other) const {
        if (layer != other.layer) {
            int own = layer ? layer->number : 0, its = other.layer ? other.layer->number : 0;
            if (own != its || !layer || !other.layer)
                return std::tuple(own, bool(layer)) < std::tuple(its, bool(other.layer));
            return layer->isBefore(other.layer);
        }
        return order != other.order ? order < other.order : node->isBefore(other.node);
    }
};
} // namespace

Surface& Surface::of(const Node* node) { return ui().surfaceOf(node); }
Surface::Surface(Node* root) : root(root) {}

View& Surface::view() const {
    Node* top = root;
    return top->pictureRole() == Role::View ? static_cast<View&>(*top) : View::of(top);
}
bool Surface::has(const Control& control) const { return &of(&control) == this; }
bool Surface::isPopup() const { return as<Popup>(root); }

// ---- focus ----

void Surface::setFocus(Control* next) {
    if (next && (!next->focusable || !next->isVisibleInTree() || !has(*next))) return;
    if (next == focus) return;
    if (next) ui().closePopupsOver(*this);
    Weak<Control> old = focus, wanted = next;
    focus = next;
    if (old) old->lostFocus();
    if (focus != wanted) return; // a handler gave it to somebody else
    if (next && wanted) {
        for (Node* above = next->parent(); above; above = above->parent())
            if (auto scroll = as<ScrollBox>(above); scroll && scroll->followsFocus) scroll->reveal(next);
        next->gotFocus();
    }
    if (focus == wanted) focusChanged(focus);
}

void Surface::checkFocus() {
    if (focus && (!focus->focusable || !focus->isVisibleInTree())) setFocus(nullptr);
}

void Surface::keys(InputEvent& event) {
    checkFocus();
    if (!focus) return;
    send({focus, {}}, event);
    if (!event.handled) moveFocus(event);
}

void Surface::moveFocus(InputEvent& event) {
    constexpr std::pair<std::string_view, Vec2> DIRECTIONS[] = {
        {"ui_left", Vec2::LEFT}, {"ui_up", Vec2::UP}, {"ui_right", Vec2::RIGHT}, {"ui_down", Vec2::DOWN}};
    auto goes = [&](std::string_view action) { // a key that is held goes on and on
        return input().begins(event, action) || (event.repeat && input().belongs(event, action));
    };
    Control *from = focus, *next = nullptr;
    for (auto& [action, direction] : DIRECTIONS)
        if (!next && goes(action)) next = neighbour(from, direction);
    if (!next && goes("ui_focus_next")) next = following(from, 1);
    if (!next && goes("ui_focus_prev")) next = following(from, -1);
    if (!next) return;
    event.handled = true; // its own neighbour stops the move
    setFocus(next);
}

Control* Surface::neighbour(Control* from, Vec2 direction) const {
    auto& chosen = direction.x < 0   ? from->focusLeft
                   : direction.x > 0 ? from->focusRight
                   : direction.y < 0 ? from->focusUp
                                     : from->focusDown;
    if (chosen && (chosen == from || (chosen->focusable && chosen->isVisibleInTree()))) return chosen;

    // The nearest that lies wholly or mostly on that side; a way aside counts double.
    auto boundsOf = [this](const Control& control) {
        auto place = placeOf(control);
        return place ? std::optional(place->toOuter(control.area())) : std::nullopt;
    };
    auto own = boundsOf(*from);
    if (!own) return nullptr;
    Control* nearest = nullptr;
    double least = std::numeric_limits<double>::max();
    Vec2 aside = direction.orthogonal().abs();
    for (Control* control : ui().all()) {
        if (control == from || !control->focusable || !has(*control)) continue;
        auto its = boundsOf(*control);
        if (!its) continue;
        Vec2 way = its->centre() - own->centre();
        Vec2 gap = (own->position.max(its->position) - own->end().min(its->end())).max({});
        double ahead = way.dot(direction);
        if (ahead <= 0.5 || (gap.dot(direction.abs()) <= 0 && ahead <= way.abs().dot(aside))) continue;
        double far =
            gap.dot(direction.abs()) + 2 * gap.dot(aside) + 0.1 * way.abs().dot(aside) + 0.01 * ahead;
        if (far < least) least = far, nearest = control;
    }
    return nearest;
}

Control* Surface::following(Control* from, int steps) const {
    std::vector<Control*> all;
    for (Control* control : ui().all())
        if (control->focusable && control->isVisibleInTree() && has(*control)) all.push_back(control);
    std::ranges::sort(all, [](Control* a, Control* b) { return a->isBefore(b); });
    auto at = std::ranges::find(all, from) - all.begin();
    return all.empty() ? nullptr : all[size_t(at + steps + long(all.size())) % all.size()];
}

// ---- pointer ----

std::optional<Transform> Surface::placeOf(const Control& control) const {
    View& here = view();
    const Layer* layer = nullptr;
    View* home = &View::main();
    for (Node* node = const_cast<Control*>(&control); node; node = node->parent()) {
        if (node->pictureRole() == Role::View) {
            home = static_cast<View*>(node);
            break;
        }
        if (auto item = node->as2D(); item && (!item->isVisible() || !(item->viewBits() & here.viewBits)))
            return {};
        if (node->pictureRole() == Role::Layer && !layer) layer = static_cast<Layer*>(node);
    }
    if (layer) return home == &here ? std::optional(control.globalTransform()) : std::nullopt;
    if (&home->world() != &here.world()) return {}; // views that show one world share its controls
    return here.worldToView() * control.globalTransform();
}

Surface::Hit Surface::hitBy(Vec2 point) const {
    Hit top;
    for (Control* control : ui().all()) {
        if (control->mouse == Control::Mouse::Ignore) continue;
        auto place = placeOf(*control);
        if (!place || !control->area().contains(place->toInner(point))) continue;
        bool cut = false; // by a list that scrolls, say
        for (Node* above = control->parent(); above && !cut; above = above->parent())
            if (auto item = as<Control>(above))
                if (auto shown = item->clipsBelow())
                    if (auto its = placeOf(*item)) cut = !shown->contains(its->toInner(point));
        if (cut || ((isPopup() || of(control).isPopup()) && !has(*control))) continue;
        if (!top.control || Height(*top.control) < Height(*control)) top = {control, *place};
    }
    return top;
}

void Surface::pointer(InputEvent& event) {
    Hit hit = hitBy(event.position);
    if (under != hit.control) {
        Weak<Control> old = std::exchange(under, hit.control);
        if (old) old->pointerLeft();
        if (under) under->pointerEntered();
    }
    if (held && event.kind == Kind::MouseMotion) hit = {held, placeOf(*held).value_or(Transform())};
    if (event.kind == Kind::MouseButton && event.button == MOUSE_LEFT) {
        if (event.pressed) {
            held = hit.control;
            if (hit.control && hit.control->focusable) setFocus(hit.control);
        } else if (held)
            hit = {std::exchange(held, nullptr).get(), {}},
            hit.place = placeOf(*hit.control).value_or(Transform());
    }
    // Up through those that pass it on; a turn of the wheel goes on until somebody uses it.
    bool wheel = event.kind == Kind::MouseButton && event.button >= WHEEL_UP && event.button <= WHEEL_RIGHT;
    for (Weak<Control> next = hit.control; next && !event.handled;) {
        auto mode = next->mouse;
        Weak<Control> above = as<Control>(next->parent());
        if (mode != Control::Mouse::Ignore || wheel)
            send({next, placeOf(*next).value_or(Transform())}, event);
        if (mode == Control::Mouse::Take && !wheel) event.handled = true;
        next = above;
    }
}

void Surface::pointerLeaves() {
    Weak<Control> old = std::exchange(under, nullptr);
    if (old) old->pointerLeft();
}

void Surface::send(Hit to, InputEvent& event) {
    Weak<Control> control = to.control;
    InputEvent own = event;
    if (event.isMouse()) {
        Transform inner = to.place.inverse();
        own.position = inner.toOuter(event.position);
        own.motion = inner.direction(event.motion);
        own.speed = inner.direction(event.speed);
    }
    control->received(own);
    if (control && !own.handled) control->onInput(own);
    event.handled |= own.handled;
}

bool Surface::push(const InputEvent& given) {
    InputEvent event = given;
    event.handled = false;
    Weak<Node> alive = root;
    if (root->pictureRole() == Role::View && ui().pushIntoPopups(*this, event)) return event.handled;
    if (!alive) return event.handled;
    event.isMouse() ? pointer(event) : keys(event);
    return event.handled;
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
