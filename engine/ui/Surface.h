// What the controls of one picture share: the window's, a player's view, an open popup. One of them has the
// focus, whatever goes on elsewhere, and one has the pointer.
//
// The window's controls get every event first. What they leave comes out of input().unhandled; the game then
// decides whose view it is for: `if (pushInto(view, event)) ...`.
#pragma once
#include "engine/core/Signal.h"
#include "engine/input/InputEvent.h"
#include "engine/math/Transform.h"
#include <optional>

class Control;
class Node;
class View;

class Surface {
public:
    static Surface& of(const Node* node); // that it belongs to; a view is its own
    explicit Surface(Node* root);

    Control* focused() const { return focus; } // none if nobody has it
    void setFocus(Control* control);           // nothing happens if that is hidden or takes none
    Signal<Control*> focusChanged;
    Control* hovered() const { return under; }

    // At once, in units of its view: to the focused control, or to the topmost one under the pointer. Was it
    // used?
    bool push(const InputEvent& event);
    void pointerLeaves();
    // From the control's own frame to the surface; none if it isn't to be seen here.
    std::optional<Transform> placeOf(const Control& control) const;

private:
    friend class Interface;
    struct Hit {
        Control* control = nullptr;
        Transform place; // from its own frame to the surface
    };
    View& view() const;
    bool has(const Control& control) const;
    bool isPopup() const;
    Hit hitBy(Vec2 point) const;
    void pointer(InputEvent& event);
    void keys(InputEvent& event);
    void send(Hit to, InputEvent& event);
    void moveFocus(InputEvent& event);
    Control* neighbour(Control* from, Vec2 direction) const;
    Control* following(Control* from, int steps) const; // in tree order
    void checkFocus();

    Weak<Node> root;
    Weak<Control> focus, under, held; // held: the pointer went down on it
};

// An event of the picture around a view, into that view: mouse events in its units, and only those inside it.
bool pushInto(View& view, const InputEvent& event);
