// The kinds that can come. Waves and data name a kind, and so do its folder and scene: "walker" is
// content/monster/walker/Walker. Its class tells the rest:
//   REGISTER(Walker, c) { MonsterKind::add<Walker>("walker"); }
#pragma once
#include "content/monster/Monster.h"

struct MonsterKind {
    // On the host: what its copies are made from, for a side. Empty: it finds no way.
    using Start = Bytes (*)(const std::string& variant, const std::string& teamId);

    std::string_view breed;
    Start get_spawn_data;
    int type; // the number that travels
    std::string scene() const;

    static const MonsterKind* of(int type); // none for those that can't come
    static const MonsterKind* named(std::string_view breed);

    template <class Kind> static void add(std::string_view breed) {
        add(breed, [](auto& variant, auto& teamId) { return Kind::get_spawn_data(variant, teamId); });
    }

private:
    static void add(std::string_view breed, Start start);
};
