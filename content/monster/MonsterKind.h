// The kinds that can come. Waves and data name a kind, and so do its folder and scene: "walker" is
// content/monster/walker/Walker. Its class tells the rest:
//   REGISTER(Walker, c) { MonsterKind::add<Walker>("walker"); }
#pragma once
#include "content/monster/Monster.h"

struct MonsterKind {
    // On the host: what its copies are made from, for a side and the size of the group that comes. Empty: it finds no
    // way, or comes with others alone.
    using Start = Bytes (*)(const std::string& variant, const std::string& teamId, int groupSize);

    std::string_view breed;
    Start get_spawn_data;
    int type() const; // the number that travels, see Utils.cpp
    std::string scene() const;

    static const MonsterKind* of(int type); // none for those that can't come
    static const MonsterKind* named(std::string_view breed);

    template <class Kind> static void add(std::string_view breed) {
        add(breed, [](auto& variant, auto& teamId, int) { return Kind::get_spawn_data(variant, teamId); });
    }
    template <class Kind> static void addSwarm(std::string_view breed) { // each is told how many they are
        add(breed, [](auto& variant, auto& teamId, int size) {
            return Kind::get_spawn_data(variant, teamId, size);
        });
    }
    static void addPart(std::string_view breed) { // never comes by itself
        add(breed, [](auto&, auto&, int) { return Bytes(); });
    }

private:
    static void add(std::string_view breed, Start start);
};
