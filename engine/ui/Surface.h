// The controls of the window, of a player's view, or of an open popup. Each Surface has a focus and a hovered
// control of its own, so players at one screen can use menus at the same time.
//
// The window's controls get each event first. Events that they don't use arrive at input().unhandled; the
// game then passes them to the view of the right player: `if (pushInto(view, event)) ...`.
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
    static Surface& of(const Node* node); // the Surface of a node; a view has its own

    Control* focused() const { return focus; } // nullptr if no control has the focus
    void setFocus(Control* control);           // ignored if the control is hidden or not focusable
    Signal<Control*> focusChanged;

    // Sends events of keys and pads to the focused control, and those of the mouse to the topmost control
    // under the pointer, whose position is in units of the view. Returns true if the event was used.
    bool push(const InputEvent& event);
    void pointerLeaves() { setUnder(nullptr); }
    Control* hovered() const { return under; }

    // The transform from the control's coordinates to those of the surface; none if the control isn't visible
    // here.
    std::optional<Transform> placeOf(const Control* control) const;
    bool reaches(const Control* control, Vec2 point) const;

private:
    friend class Interface;
    View& view() const;
    bool has(const Control* control) const;
    void send(Control* to, InputEvent& event);

    void checkFocus(); // releases the focus if its control was hidden
    void keys(InputEvent& event);
    void watchPad(const InputEvent& event); // notes a held direction, which `repeatPad` repeats
    void repeatPad();
    void moveFocus(InputEvent& event);
    // `chosen` if possible, else the nearest. `byLetter`: the key that moves the focus types a letter.
    Control* neighbour(Control* chosen, Vec2 direction, bool byLetter) const;
    Control* following(int steps) const; // the focusable one `steps` further in tree order
    std::vector<Control*> focusables() const;

    void pointer(InputEvent& event);
    void setUnder(Control* control);
    Control* topmostAt(Vec2 point) const;

    Weak<Node> root;
    Weak<Control> focus, under, held; // held: the control on which the mouse button went down
    InputEvent padWay;                // the held direction; repeated at `repeatsAt`
    std::string_view padAction;
    int64_t repeatsAt = 0; // milliseconds
};

// Passes an event on to a view, with the pointer in the view's units. Skips mouse events outside the view.
bool pushInto(View& view, const InputEvent& event);
