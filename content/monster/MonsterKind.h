// The kinds of monsters. The name of a kind is used in waves and data, and for its folder and scene: "walker"
// is content/monster/walker/Walker. Its class registers its number and its picture for the statistics.
// Packets and recordings contain the number, so it must never change.
//   REGISTER(Walker, c) { MonsterKind::add<Walker>(0, "walker", {"walk", 33, 30}); }
#pragma once
#include "content/monster/Monster.h"

struct MonsterKind {
    // Writes the packet from which all copies are created; called on the host. Empty if there is no path for
    // it, or if only other monsters can create it.
    using Start = Bytes (*)(const std::string& variant, const std::string& teamId, int groupSize);
    struct Icon {
        std::string_view animation; // in its sprite sheet
        int width, height;          // pixels
    };

    int type; // number of the kind; it stands in packets
    std::string_view breed;
    Start getSpawnData;
    bool isPart = false; // only other monsters create it
    std::string scene() const;

    static const std::vector<MonsterKind>& all();
    static const MonsterKind* of(int type); // none for an unknown number
    static const MonsterKind* named(std::string_view breed);

    template <class Kind> static void add(int type, std::string_view breed, Icon icon) {
        add({type, breed,
             [](auto& variant, auto& teamId, int) { return Kind::getSpawnData(variant, teamId); }},
            icon);
    }
    // For monsters that come in groups: their packet contains the size of the group.
    template <class Kind> static void addSwarm(int type, std::string_view breed, Icon icon) {
        add({type, breed,
             [](auto& variant, auto& teamId, int size) { return Kind::getSpawnData(variant, teamId, size); }},
            icon);
    }
    static void addPart(int type, std::string_view breed, Icon icon = {}) {
        add({type, breed, [](auto&, auto&, int) { return Bytes(); }, true}, icon);
    }

private:
    static void add(const MonsterKind& kind, Icon icon);
};
