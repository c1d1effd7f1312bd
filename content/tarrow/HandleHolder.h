// A Tarrow that can hold on to a moving handle.
#pragma once

class Node2D;

struct HandleHolder {
    virtual ~HandleHolder() = default;
    virtual void holdHandle(Node2D* handle) = 0; // called on every peer; null: the Tarrow lets go
};
