// Counts what a program holds, to see whether something is left behind: its nodes, and everything that refers
// to one of them, such as listeners, tasks and waiting calls.
//   Held before = held();
//   ... a run and back ...
//   CHECK(held() == before);
#pragma once
#include "engine/scene/Program.h"
#include <doctest/doctest.h>

struct Held {
    int nodes = 0, references = 0;
    bool operator==(const Held&) const = default;
};
inline doctest::String toString(const Held& held) {
    return doctest::toString(held.nodes) + " nodes, " + doctest::toString(held.references) + " references";
}

inline Held held(const Node* from = Program::current->root()) {
    Held all{1, from->sharedAnchor()->users - 1};
    for (auto& child : from->children()) {
        Held below = held(child.get());
        all.nodes += below.nodes, all.references += below.references;
    }
    return all;
}
