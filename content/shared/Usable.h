// The area that makes its parent usable by a Tarrow. It lights the parent up while a Tarrow in the area may
// use it, and passes use presses on to it.
//   class FruitGrowth : public Node2D, public UsedByTarrows { ... };
//   Usable: { class: Usable, visibleOnFocus: Glow, children: { Reach: { class: Shape, circle: 20 } } }
#pragma once
#include "engine/physics/Area.h"

class Tarrow;

// Implemented by the parent of a `Usable`.
struct UsedByTarrows {
    virtual ~UsedByTarrows() = default;
    virtual bool canFocusUse(Tarrow* tarrow) = 0;
    virtual bool useHit(Tarrow* tarrow) = 0; // true if it did something
    virtual bool useHold(Tarrow* tarrow) = 0;
    virtual bool isHeldAtOnce() const { return false; } // true: a press of the use key counts as holding it
};

class Usable : public Area {
    NODE(Usable, Area)
public:
    Node2D *visibleOnFocus = nullptr, *modulateOnFocus = nullptr; // if both are missing, the parent is tinted

    std::vector<Weak<Tarrow>> inFocusArea;
    bool focussed = false;
    void focusUse(Tarrow* tarrow);
    void unfocusUse(Tarrow* tarrow);
    void updateFocus();

    bool canFocusUse(Tarrow* tarrow) const;
    bool canPickup(Tarrow* tarrow) const { return canFocusUse(tarrow); }
    bool useHit(Tarrow* tarrow);
    bool useHold(Tarrow* tarrow);
    bool isHeldAtOnce() const;
    static void update(const Node& used); // call this after a change of what can be used

    void onReady() override;
    void onLeave() override;

private:
    UsedByTarrows* used() const;
};
