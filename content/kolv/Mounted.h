// What a gadget may want to know of the place that a Kolv has given it.
#pragma once

class CupolaPath;
class Kolv;

struct Mounted {
    virtual ~Mounted() = default;
    virtual void mountedOn(Kolv&) {}  // whatever the slot, before it enters the tree
    virtual void init(CupolaPath*) {} // on the surface: it rides that path
    virtual void flip() {}            // it lies on the left of the cellar and is to be mirrored
    virtual void remove() {}
};
