// Tells a gadget about its place on a Kolv.
#pragma once

class CupolaPath;
class Kolv;

struct Mounted {
    virtual ~Mounted() = default;
    virtual void mountedOn(Kolv&) {}  // called for every slot, before the gadget enters the tree
    virtual void init(CupolaPath*) {} // called for gadgets on the surface, which ride that path
    virtual void flip() {}            // called for gadgets on the left of the cellar, which are mirrored
    virtual void remove() {}
};
