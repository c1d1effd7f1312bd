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

// The stage that lets a player choose among finds: a gadget or power core is on its way to the Kolv.
struct ChoiceQueue {
    virtual ~ChoiceQueue() = default;
    virtual void queueChoice(const std::string& type, const std::string& teamId,
                             const std::string& playerId) = 0;
};
