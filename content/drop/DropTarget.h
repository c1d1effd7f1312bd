// A place to which caught drops float by themselves: a shredder, a drop point, a cave that wants ore.
#pragma once
#include "engine/math/Vec2.h"
#include <string>

class Drop;

struct DropTarget {
    virtual ~DropTarget() = default;
    virtual Vec2 dropTarget() const = 0;  // in the world
    virtual void arrived(Drop* drop) = 0; // called on every peer in each step until the drop is absorbed
};
