// Helpers for lists of objects that may be freed while they are in a list.
#pragma once
#include "engine/core/Object.h"
#include <algorithm>
#include <vector>

template <class T> bool holds(const std::vector<Weak<T>>& list, const T* member) {
    return std::ranges::find(list, member, &Weak<T>::get) != list.end();
}
template <class T> void addOnce(std::vector<Weak<T>>& list, T* member) {
    if (!holds(list, member)) list.emplace_back(member);
}
// Removes this member, and all objects that no longer exist.
template <class T> void forget(std::vector<Weak<T>>& list, const T* member) {
    std::erase_if(list, [=](auto& each) { return !each || each.get() == member; });
}
