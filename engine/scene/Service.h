// A global service: a node at the top of the tree that code reaches by name, a different one in each
// program. `inline Service<DataService> Data;` then `Data->apply(...)`.
#pragma once
#include "engine/scene/Program.h"

size_t nextServiceSlot(); // each service takes its number before main begins

template <class T> class Service {
public:
    Service() : slot(nextServiceSlot()) {}
    T* get() const {
        auto& all = Program::current->services;
        return slot < all.size() ? static_cast<T*>(all[slot]) : nullptr;
    }
    T* operator->() const { return get(); }
    operator T*() const { return get(); }
    // Sets the node that this service leads to in the current program.
    T* provide(T* node) const {
        auto& all = Program::current->services;
        if (all.size() <= slot) all.resize(slot + 1);
        all[slot] = node;
        return node;
    }

private:
    size_t slot;
};
