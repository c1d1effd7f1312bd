// A place that takes in drops, such as a shredder. A caught drop floats there by itself.
#pragma once
#include "engine/math/Vec2.h"
#include <string>

class Drop;

struct DropTarget {
    virtual ~DropTarget() = default;
    virtual Vec2 dropTarget() const = 0;  // a position in the world
    virtual void arrived(Drop* drop) = 0; // on every peer, in each step until the drop is absorbed
};
