// What interfaces are made of: a box with a size, a place, looks, and an ear for keys, pads and the pointer.
//
// Where it stands is said in the same way for the cell of a container and for any other place:
//   Health: { class: Label, align: [end, begin], margins: 20 }   # upper right, 20 pixels from both edges
//   Fade:   { class: ColourRect, align: fill }                   # all of it
//   Name:   { class: Label, align: [centre, end] }               # below a sprite: right above its middle
#pragma once
#include "engine/input/InputEvent.h"
#include "engine/render/Drawn.h"
#include "engine/ui/Looks.h"

class Control : public Drawn {
    NODE(Control, Drawn)
public:
    Transform transform() const override; // turns and grows around its pivot
    std::optional<Rect> extent() const override { return Rect({}, size()); }

    // ---- size: right whenever it is asked for ----
    Vec2 size() const;
    void setSize(Vec2 size); // never below the least; a container decides itself
    Vec2 minSize() const { return ownLeast; }
    void setMinSize(Vec2 size);
    // With all that it shows, when it is so wide; 0: as narrow as it can be.
    Vec2 leastSize(double width = 0) const;
    Rect area() const { return {{}, size()}; }
    Rect shownArea() const { return globalTransform().toOuter(area()); } // also inside one that scrolls
    Signal<> resized;

    // ---- place ----
    enum class Align : uint8_t { Auto, Begin, Centre, End, Fill }; // Auto: fills a cell, else begins
    void setAlign(Align across, Align down);
    void setAlign(Align both) { setAlign(both, both); }
    const Sides& margins() const { return distance; } // to the edges of the place that it is given
    void setMargins(const Sides& margins);
    Vec2 expand() const { return share; } // how much it takes of what its container has left, beside others
    void setExpand(Vec2 share);
    Vec2 pivot() const { return centre; } // in shares of its size
    void setPivot(Vec2 pivot) { centre = pivot; }

    // ---- keys and pads: they reach the one that has the focus, one for each view ----
    bool focusable = false;
    bool hasFocus() const { return inFocus; }
    void grabFocus(); // nothing happens if it is hidden or takes none
    void releaseFocus();
    Signal<> gotFocus, lostFocus;
    // Where the four directions lead; else to the nearest on that side. Its own neighbour stops the move.
    Weak<Control> focusLeft, focusUp, focusRight, focusDown;

    // ---- pointer ----
    enum class Mouse : uint8_t { Ignore, Pass, Take }; // Pass: its parent gets the events as well
    Mouse mouse = Mouse::Ignore;
    bool isHovered() const { return underPointer; }
    Signal<> pointerEntered, pointerLeft;

    // Every event that reaches it, the pointer's places in its own frame. Mark what you use as handled.
    Signal<InputEvent&> received;

    // ---- looks: its own, or else those of its class in gui/theme.yaml ----
    const ControlLook& look(std::string_view name) const;
    bool hasOwnLook(std::string_view name) const { return ownLooks && ownLooks->find(name); }
    void setLook(std::string_view name, ControlLook look);
    void clearLook(std::string_view name);

protected:
    virtual void onInput(InputEvent&) {} // after `received`, unless that is handled
    // What it shows needs at least so much, when it is so wide; 0: as narrow as it can be.
    virtual Vec2 contentSize(double) const { return {}; }
    virtual void contentChanged(); // that may be another size now
    static Value toValue(Align across, Align down);
    static std::pair<Align, Align> alignsOf(const Value& value); // one word for both ways, or one for each
    void onPlaced() override;
    void onVisibleSet() override;
    void onPresence() override;

private:
    static constexpr size_t NOWHERE = SIZE_MAX;
    friend class Container;
    friend class Interface;
    friend class Surface;
    void comeIn();
    void layOut();                      // after its size or something below it changed
    class Container* container() const; // that places it
    Vec2 surrounding() const;           // the free place that it stands in otherwise
    Rect fit(const Rect& cell, Align usual) const;
    void stand(Vec2 position);
    void ask();

    Value alignValue() const { return toValue(across, down); }
    void setAlignValue(const Value& value);
    Value marginsValue() const { return distance.toValue(); }
    void setMarginsValue(const Value& value) { setMargins(Sides::fromValue(value)); }
    Value expandValue() const { return share; }
    void setExpandValue(const Value& value);
    const Shared<Looks>& looks() const { return ownLooks; }
    void setLooks(const Shared<Looks>& looks);

    Vec2 ownLeast, given, share, centre;
    Sides distance;
    Align across = Align::Auto, down = Align::Auto;
    Shared<Looks> ownLooks;

    mutable Vec2 least, leastWhenWide; // as worked out last, the second for this width:
    mutable double wide = 0;
    mutable uint32_t knownText = 0; // fonts and language at that time; 0: not worked out
    Vec2 standing, moved;           // where it was put, and how far code took it from there
    Vec2 toldSize;                  // when it was last arranged
    bool unsettled = true, asked = false, inFocus = false, underPointer = false;
    size_t number = NOWHERE; // among all controls of the program
};
