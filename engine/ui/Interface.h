// All controls of a program. Lays them out once a frame, and gives them the window's events before the game.
#pragma once
#include "engine/scene/Program.h"
#include "engine/ui/Surface.h"

class Layer;
class Popup;
class TextField;

class Interface : public Room {
public:
    Interface();
    void layout() override;
    const std::vector<Control*>& all() const { return controls; } // all controls in the tree
    Surface& surfaceOf(const Node* node);
    void forgetSizes();                       // call it when texts may have changed their size
    std::function<void(TextField&)> showKeys; // shows keys to type with on the screen; set by the game
    // The smallest letters allowed, in units of the control. On a split screen interfaces are drawn smaller,
    // but texts must stay readable. 0: no limit, as in the window's own view and in the world.
    double leastLetters(const Control* control);
    static double leastLetters(bool isCrowded); // screen pixels; crowded: more than two views

private:
    friend class Control;
    friend class Popup;
    friend class Surface;
    void add(Control* control);
    void remove(Control* control);
    void layOutLater(Control* control) { waiting.emplace_back(control); }
    // Returns true if the controls below mustn't get the event.
    bool pushIntoPopups(Surface& below, InputEvent& event);
    void closePopupsOver(Surface& surface);
    void followScales();

    struct Sheet {
        Weak<Layer> layer;
        double leastLetters;
    };
    std::vector<Control*> controls;
    std::vector<Weak<Control>> waiting;
    std::vector<std::unique_ptr<Surface>> surfaces;
    std::vector<Popup*> popups; // the open popups; the last one is on top
    std::vector<Sheet> sheets;  // layers with texts in players' views
    uint32_t knownText = 0;
    std::vector<Vec2> viewSizes; // sizes of the views at the last layout
};

inline Interface& ui() { return Program::current->room<Interface>(); }
