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
    explicit Surface(Node* root) : root(root) {}
    static Surface& of(const Node* node); // that it belongs to; a view is its own

    Control* focused() const { return focus; } // none if nobody has it
    void setFocus(Control* control);           // nothing happens if that is hidden or takes none
    Signal<Control*> focusChanged;

    // At once: keys and pads to the focused control, the mouse, in units of the view, to the topmost one
    // there. True if it was used.
    bool push(const InputEvent& event);
    void pointerLeaves() { setUnder(nullptr); }
    Control* hovered() const { return under; }

    // From the control's own frame to the surface; none if it isn't to be seen here.
    std::optional<Transform> placeOf(const Control* control) const;
    bool reaches(const Control* control, Vec2 point) const;

private:
    friend class Interface;
    View& view() const;
    bool has(const Control* control) const;
    void send(Control* to, InputEvent& event);

    void checkFocus(); // it may have been hidden
    void keys(InputEvent& event);
    void watchPad(const InputEvent& event); // a direction that is held goes on, as a key does
    void repeatPad();
    void moveFocus(InputEvent& event);
    Control* neighbour(Control* chosen, Vec2 direction) const; // of the focused one, else the nearest
    Control* following(int steps) const;                       // in tree order
    std::vector<Control*> focusables() const;

    void pointer(InputEvent& event);
    void setUnder(Control* control);
    Control* topmostAt(Vec2 point) const;

    Weak<Node> root;
    Weak<Control> focus, under, held; // held: the pointer went down on it
    InputEvent padWay;                // that goes on while it is held, with the next at this time:
    std::string_view padAction;
    int64_t repeatsAt = 0; // milliseconds
};

// An event of the picture around a view, into that view: mouse events in its units, and only those inside it.
bool pushInto(View& view, const InputEvent& event);
