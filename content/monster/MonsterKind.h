// The kinds that can come, by number and by the name that waves give them. A new one takes a line in the .cpp.
#pragma once
#include "content/monster/Monster.h"

struct MonsterKind {
    Monster::Type type;
    std::string_view breed, scene;
    // On the host: what its copies are made from, for a side. Empty: it finds no way.
    Bytes (*get_spawn_data)(const std::string& variant, const std::string& teamId);

    static const MonsterKind* of(int type); // none for those that can't come
    static const MonsterKind* named(std::string_view breed);
};
