// What a Tarrow can sit in: the stations of a Kolv, a remote control.
#pragma once
#include "engine/math/Vec2.h"
#include <optional>

struct Seat {
    virtual ~Seat() = default;
    virtual Vec2 getTarrowPosition() const = 0; // in the world
    // Where one sees who sits there, if the seat moves on its own or stands elsewhere.
    virtual std::optional<Vec2> getVisualGlobalPosition() const { return {}; }
    // Where the lines end on which it tows, if not at the Tarrow's own place.
    virtual std::optional<Vec2> carryLineEnd() const { return {}; }
    // Ends the seat and its input as if the player had left.
    virtual void forceTarrowExit() = 0;
};
