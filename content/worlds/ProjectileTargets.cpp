#include "content/worlds/ProjectileTargets.h"
#include "engine/scene/Program.h"

REGISTER(ProjectileTargets, c) {}

void ProjectileTargets::onEnter() {
    positions.clear();
    for (auto& mark : children())
        if (Node2D* place = mark->as2D()) positions.push_back(place->globalPosition());
}

Vec2 ProjectileTargets::getRandom(Vec2 from) { return getStableRandom(from, Program::current->random); }
Vec2 ProjectileTargets::getStableRandom(Vec2 from, Random& generator) {
    uint32_t drawn = generator.whole();
    if (positions.empty()) return globalPosition();
    auto sorted = positions; // equal distances go by the order of the marks
    std::ranges::stable_sort(sorted, {}, [&](Vec2 target) { return target.distanceSquaredTo(from); });
    return sorted[drawn % sorted.size() / 2];
}
