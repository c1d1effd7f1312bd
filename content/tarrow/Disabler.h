// What has hold of a Tarrow and moves it, as a teleporter does.
#pragma once

class Tarrow;

// Stands in `disable_source` of a Tarrow while it can do nothing.
struct Disabler {
    virtual ~Disabler() = default;
    virtual void tarrowWantsToAbort(Tarrow*) {} // its player wants out
};
