// Something in which a Tarrow can sit, such as a station of a Kolv or a remote control.
#pragma once
#include "engine/math/Vec2.h"
#include <optional>

struct Seat {
    virtual ~Seat() = default;
    virtual Vec2 getTarrowPosition() const = 0; // where the Tarrow is put, in the world
    // Where players see the sitting Tarrow, if that isn't its own position. Its name is shown there.
    virtual std::optional<Vec2> getVisualGlobalPosition() const { return {}; }
    // Where the lines end on which the Tarrow tows its loads, if that isn't its own position.
    virtual std::optional<Vec2> carryLineEnd() const { return {}; }
    // Makes the Tarrow get up, as if its player had done so.
    virtual void forceTarrowExit() = 0;
};
