// Something that one of a Tarrow's two gadget keys sets off. Members of the group "special1" or "special2"
// that belong to the player's team are called in turn, until one returns true.
#pragma once
#include "game/Owned.h"

class Tarrow;

struct SpecialAction : Owned {
    virtual bool executeSpecial1(Tarrow*) { return false; }
    virtual bool executeSpecial2(Tarrow*) { return false; }
};
