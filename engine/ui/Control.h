// Base of all parts of the interface: a rectangle with a size, a place and looks, which gets input events.
//
// Its place is described in the same way inside and outside of a container:
//   Health: { class: Label, align: [end, begin], margins: 20 }   # upper right, 20 pixels from both edges
//   Fade:   { class: ColourRect, align: fill }                   # the whole area
//   Name:   { class: Label, align: [centre, end] }               # in a sprite: centred above its position
#pragma once
#include "engine/input/InputEvent.h"
#include "engine/render/Drawn.h"
#include "engine/ui/Looks.h"

class Control : public Drawn {
    NODE(Control, Drawn)
public:
    Transform transform() const override; // rotation and scale are around `pivot`
    std::optional<Rect> extent() const override { return Rect({}, size()); }

    // ---- size: always up to date, also right after a change ----
    Vec2 size() const;
    void setSize(Vec2 size); // never below leastSize(); ignored inside a container
    Vec2 minSize() const { return ownLeast; }
    void setMinSize(Vec2 size);
    // The least size that shows the whole content at the given width. A width of 0 means as narrow as
    // possible.
    Vec2 leastSize(double width = 0) const;
    Rect area() const { return {{}, size()}; }
    // The control's place in the view, also in a scrolled list.
    Rect shownArea() const { return globalTransform().toOuter(area()); }
    Signal<> resized;

    // ---- place ----
    // Auto: Begin without a container, Centre in a CentreBox, Fill in all other containers.
    enum class Align : uint8_t { Auto, Begin, Centre, End, Fill };
    void setAlign(Align across, Align down);
    void setAlign(Align both) { setAlign(both, both); }
    const Sides& margins() const { return distance; } // distances to the edges of its cell or parent
    void setMargins(const Sides& margins);
    Vec2 expand() const { return share; } // its share of the space that its container has left
    void setExpand(Vec2 share);
    Vec2 pivot() const { return centre; } // 0 to 1 across and down
    void setPivot(Vec2 pivot) { centre = pivot; }

    // ---- keys and pads: they go to the control with the focus; each view has one ----
    bool focusable = false;
    bool hasFocus() const { return inFocus; }
    void grabFocus(); // ignored if it is hidden or not focusable
    void releaseFocus();
    Signal<> gotFocus, lostFocus;
    // Where the arrow keys move the focus from here. Empty: to the nearest control on that side. This control
    // itself: the focus stays.
    Weak<Control> focusLeft, focusUp, focusRight, focusDown;

    // ---- pointer ----
    enum class Mouse : uint8_t { Ignore, Pass, Take }; // Pass: its parent gets the events too
    Mouse mouse = Mouse::Ignore;
    bool isHovered() const { return underPointer; }
    Signal<> pointerEntered, pointerLeft;

    // `received` is sent for each event, with the pointer in the control's coordinates. Set `handled` if you
    // use it.
    Signal<InputEvent&> received;

    // ---- looks: a control has those of its class in gui/theme.yaml, and may replace them ----
    const ControlLook& look(std::string_view name) const;
    bool hasOwnLook(std::string_view name) const { return ownLooks && ownLooks->find(name); }
    void setLook(std::string_view name, ControlLook look);
    void clearLook(std::string_view name);

protected:
    virtual void onInput(InputEvent&) {} // called after `received`, unless that has handled the event
    // The size that the content needs at the given width. A width of 0 means as narrow as possible.
    virtual Vec2 contentSize(double) const { return {}; }
    virtual void contentChanged(); // call it when contentSize may have changed
    static Value toValue(Align across, Align down);
    static std::pair<Align, Align> alignsOf(const Value& value); // one word for both, or [across, down]
    void onPlaced() override;
    void onVisibleSet() override;
    void onPresence() override;

private:
    static constexpr size_t NOWHERE = SIZE_MAX;
    friend class Container;
    friend class Interface;
    friend class Surface;
    void comeIn();
    void layOut();                      // places this control and those below it, after a change of size
    class Container* container() const; // nullptr if no container places it
    Vec2 surrounding() const;           // size of the area in which it is aligned if it has no container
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

    struct Measured {
        double width = 0;
        Vec2 size;
    };
    mutable Vec2 least; // kept result of leastSize
    // Kept results of leastSize for the last two widths larger than that of `least`: a layout asks for two
    // widths alternately.
    mutable Measured wider, wider2;
    mutable uint32_t knownText = 0; // Fonts::changes when `least` was worked out; 0: not yet
    // `standing`: its last known position; `moved`: how far code has moved it from where the layout puts it.
    Vec2 standing, moved;
    Vec2 toldSize; // its size when `resized` was last sent
    bool unsettled = true, asked = false, inFocus = false, underPointer = false;
    size_t number = NOWHERE; // index in Interface::all
};
