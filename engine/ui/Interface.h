// What all controls of a program share: they are laid out once a frame, and get the window's events first.
#pragma once
#include "engine/scene/Program.h"
#include "engine/ui/Surface.h"

class Layer;
class Popup;

class Interface : public Room {
public:
    Interface();
    void layout() override;
    const std::vector<Control*>& all() const { return controls; } // that stand in the tree
    Surface& surfaceOf(const Node* node);
    void forgetSizes(); // texts may be wider now
    // Where several views share the screen, interfaces are drawn smaller, but their letters only down to this
    // size, in units of the control. 0: no limit, as in the window's own view and in the world.
    double leastLetters(const Control* control);
    static double leastLetters(bool isCrowded); // in pixels of the screen; crowded: more than two views

private:
    friend class Control;
    friend class Popup;
    friend class Surface;
    void add(Control* control);
    void remove(Control* control);
    void layOutLater(Control* control) { waiting.emplace_back(control); }
    bool pushIntoPopups(Surface& below, InputEvent& event); // is it settled whose it is?
    void closePopupsOver(Surface& surface);
    void followScales();

    struct Sheet {
        Weak<Layer> layer;
        double leastLetters;
    };
    std::vector<Control*> controls;
    std::vector<Weak<Control>> waiting;
    std::vector<std::unique_ptr<Surface>> surfaces;
    std::vector<Popup*> popups; // that are open, the last one above
    std::vector<Sheet> sheets;  // in views of players, that have shown texts
    uint32_t knownText = 0;
    std::vector<Vec2> viewSizes; // when they were last laid out
};

inline Interface& ui() { return Program::current->room<Interface>(); }
