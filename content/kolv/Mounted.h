// Tells a gadget about its place on a Kolv.
#pragma once

class CupolaPath;
class Kolv;

struct Mounted {
    virtual ~Mounted() = default;
    virtual void mountedOn(Kolv&) {}  // called for every slot, before the gadget enters the tree
    virtual void init(CupolaPath*) {} // called for gadgets on the hull, with the rail over it
    virtual void flip() {}            // called for gadgets on the left of the cellar, to mirror them
    virtual void remove() {}          // called for the primary gadget when players choose another one
};
