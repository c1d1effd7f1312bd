// What the two gadget keys of a Tarrow set off. Members of the groups "special1" and "special2" are asked in
// turn, those of the player's team, until one answers true.
#pragma once
#include "game/Owned.h"

class Tarrow;

struct SpecialAction : Owned {
    virtual bool executeSpecial1(Tarrow*) { return false; }
    virtual bool executeSpecial2(Tarrow*) { return false; }
};
