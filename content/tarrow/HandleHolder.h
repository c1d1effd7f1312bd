// Who has a hand to spare for a handle that moves: it closes round it and goes along.
#pragma once

class Node2D;

struct HandleHolder {
    virtual ~HandleHolder() = default;
    virtual void holdHandle(Node2D* handle) = 0; // on every peer; none: it lets go
};
