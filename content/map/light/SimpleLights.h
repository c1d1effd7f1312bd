// The lights of a mine, as far as things that glow ask for them.
#pragma once

class Node2D;

struct SimpleLights {
    virtual ~SimpleLights() = default;
    // Takes the light over: it follows what it belongs to, and ends with it.
    virtual void add_simple_light(Node2D* tracked, Node2D* light) = 0;
};
