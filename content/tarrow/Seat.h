// Something in which a Tarrow can sit: a station of a Kolv, a remote control.
#pragma once
#include "engine/math/Vec2.h"
#include <optional>

struct Seat {
    virtual ~Seat() = default;
    virtual Vec2 getTarrowPosition() const = 0; // in the world
    // The visible position of the player, if the seat moves or is elsewhere.
    virtual std::optional<Vec2> getVisualGlobalPosition() const { return {}; }
    // The end of the lines on which the Tarrow tows, if that isn't the Tarrow's own position.
    virtual std::optional<Vec2> carryLineEnd() const { return {}; }
    // Ends the seat and its input as if the player had left.
    virtual void forceTarrowExit() = 0;
};
