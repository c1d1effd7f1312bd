// The kinds of monsters. Waves and data name a kind, and so do its folder and scene: "walker" is
// content/monster/walker/Walker. Its class tells the rest: its number, which packets and recordings contain and which
// therefore never changes, and its picture in the statistics of a run.
//   REGISTER(Walker, c) { MonsterKind::add<Walker>(0, "walker", {"walk", 33, 30}); }
#pragma once
#include "content/monster/Monster.h"

struct MonsterKind {
    // On the host: what its copies are made from, for a side and the size of the group that comes. Empty: it finds no
    // way, or comes with others alone.
    using Start = Bytes (*)(const std::string& variant, const std::string& teamId, int groupSize);
    struct Icon {
        std::string_view animation; // of its sheet
        int width, height;          // pixels
    };

    int type; // its number
    std::string_view breed;
    Start get_spawn_data;
    bool isPart = false; // comes out of others, never by itself
    std::string scene() const;

    static const std::vector<MonsterKind>& all();
    static const MonsterKind* of(int type); // none for those that can't come
    static const MonsterKind* named(std::string_view breed);

    template <class Kind> static void add(int type, std::string_view breed, Icon icon) {
        add({type, breed,
             [](auto& variant, auto& teamId, int) { return Kind::get_spawn_data(variant, teamId); }},
            icon);
    }
    template <class Kind>
    static void addSwarm(int type, std::string_view breed, Icon icon) { // each is told how many they are
        add({type, breed,
             [](auto& variant, auto& teamId, int size) {
                 return Kind::get_spawn_data(variant, teamId, size);
             }},
            icon);
    }
    static void addPart(int type, std::string_view breed, Icon icon = {}) {
        add({type, breed, [](auto&, auto&, int) { return Bytes(); }, true}, icon);
    }

private:
    static void add(const MonsterKind& kind, Icon icon);
};
