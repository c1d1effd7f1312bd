/*
 * Picks points to shoot at and spreads them a little. The world positions of the child marks are
 * recorded when the node enters the tree, and each pick sorts a copy of that list by distance from
 * the shooter and draws from the nearer part. The only state that a pick changes is the random
 * generator it is given.
 */
#include "content/worlds/ProjectileTargets.h"
#include "content/kolv/Kolv.h"
#include "engine/scene/Program.h"
#include "game/Level.h"

REGISTER(ProjectileTargets, c) {}

ProjectileTargets* ProjectileTargets::of(std::string_view teamId) {
    Kolv* kolv = Level->getKolv(teamId);
    return kolv ? as<ProjectileTargets>(kolv->getProjectileTargetProvider()) : nullptr;
}

void ProjectileTargets::onEnter() {
    // The list is rebuilt on each entry, so entering again adds no mark twice. Marks that move
    // afterwards keep their recorded position here.
    positions.clear();
    for (auto& mark : children())
        if (Node2D* place = mark->as2D()) positions.push_back(place->globalPosition());
}

Vec2 ProjectileTargets::getRandom(Vec2 from) { return getStableRandom(from, Program::current->random); }
Vec2 ProjectileTargets::getStableRandom(Vec2 from, Random& generator) {
    // The number is drawn before the check for an empty list, so the generator advances by the
    // same amount with or without marks.
    uint32_t drawn = generator.whole();
    if (positions.empty()) return globalPosition();
    auto sorted = positions; // a copy, so that marks at equal distances keep their order
    std::ranges::stable_sort(sorted, {}, [&](Vec2 target) { return target.distanceSquaredTo(from); });
    // The remainder is taken first and then halved: 5 marks give indexes 0, 0, 1, 1, 2, and a
    // single mark gives 0.
    return sorted[drawn % sorted.size() / 2];
}
Vec2 ProjectileTargets::scattered(Vec2 aim, Random& generator, int most) {
    // Two separate draws, x before y. Written as arguments of Vec2(...), their order would be
    // unspecified and could differ between compilers.
    int x = most - generator.whole(0, 2 * most - 1), y = most - generator.whole(0, 2 * most - 1);
    return aim + Vec2(x, y);
}
