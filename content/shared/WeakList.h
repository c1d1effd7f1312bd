// Lists of things that may end while they are listed.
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
template <class T> void forget(std::vector<Weak<T>>& list, const T* member) { // and whatever has ended
    std::erase_if(list, [=](auto& each) { return !each || each.get() == member; });
}
