// Where drops go by themselves once it has caught them: shredders, drop points, caves that want something.
#pragma once
#include "engine/math/Vec2.h"
#include <string>

class Drop;

struct DropTarget {
    virtual ~DropTarget() = default;
    virtual Vec2 dropTarget() const = 0;  // in the world
    virtual void arrived(Drop* drop) = 0; // on every peer, in each step until somebody absorbs it
};
