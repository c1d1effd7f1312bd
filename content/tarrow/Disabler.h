// Something that holds and moves a Tarrow, such as a teleporter.
#pragma once

class Tarrow;

// While a Disabler holds a Tarrow, the Tarrow's `disableSource` points to it.
struct Disabler {
    virtual ~Disabler() = default;
    virtual void tarrowWantsToAbort(Tarrow*) {} // called when the player wants to cancel
};
