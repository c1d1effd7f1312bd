// A dummy monster that stays where it is put, and takes hits like a real one.
#pragma once
#include "content/monster/Monster.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/Const.h"

// Builds a target for weapons out of the walker's sprite sheet, the body material and one round
// hitbox, with no behaviour beyond Monster's own.
class Straw : public Monster {
    NODE(Straw, Monster)
};

inline Monster* putStraw(Vec2 place, double health, double radius = 10) {
    auto monster = make<Straw>();
    monster->techId = "walker", monster->teamId = "team1";
    monster->UID = int64_t(tree().group("monster").size()) + 1;
    monster->sprite = monster->add(make<AnimatedSprite>());
    monster->sprite->setFrames(Sheet::load("content/monster/walker/walker"));
    monster->sprite->setMaterial(Material::load("content/monster/body"));
    auto shape = make<Shape>();
    shape->setName("HitboxDefault");
    shape->setCircle(radius);
    monster->add(shape);
    monster->setLayers(layerBit(Const::LAYER_WEAPONS));
    monster->join("monster");
    monster->setPosition(place);
    tree().root()->add(monster);
    // Health is written last, when the monster is already in the tree, so that nothing done on
    // entering it can replace the requested value.
    monster->currentHealth = float(health);
    return monster;
}
