#include "content/effects/debris/ExplodeObject.h"
#include "content/effects/debris/FakeExplosionParticles.h"
#include "engine/core/ClassInfo.h"
#include "engine/input/Input.h"
#include "engine/physics/Shape.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"
#include "systems/logger/Logger.h"

REGISTER(ExplodeObject, c) {
    using E = ExplodeObject;
    c.field("blocks_per_side", &E::blocks_per_side).field("blocks_impulse", &E::blocks_impulse);
    c.field("blocks_gravity_scale", &E::blocks_gravity_scale).field("debris_max_time", &E::debris_max_time);
    c.field("remove_debris", &E::remove_debris).field("explosion_delay", &E::explosion_delay);
    c.field("collision_masks", &E::collision_masks).field("collision_layers", &E::collision_layers);
    c.field("fake_explosions_group", &E::fake_explosions_group).field("debug_mode", &E::debug_mode);
}

namespace {
constexpr int MOST_BLOCKS_PER_SIDE = 10;
constexpr double DARKENING_SECONDS = 0.25;
} // namespace

void ExplodeObject::onReady() {
    dice.setSeed(id());
    std::string fault;
    if (!child<Sprite>() || !child<Shape>())
        fault = "'" + name() + "' needs a sprite and a shape to burst";
    else if (blocks_per_side > MOST_BLOCKS_PER_SIDE)
        fault = "Too many blocks in '" + name() + "'! The maximum is 10 blocks per side.";
    else if (blocks_per_side < 2 || blocks_per_side % 2 != 0)
        fault = "'blocks_per_side' in '" + name() + "' must be an even number!";
    can_detonate = fault.empty();
    if (!can_detonate) Logger->error(fault, "ExplodeObject");
}

void ExplodeObject::detonate() {
    if (!std::exchange(can_detonate, false)) return;
    blocks = parent()->add(make<Node2D>());
    blocks->setName(name() + "_blocks_container");
    for (int row = 0; row < blocks_per_side; ++row)
        for (int column = 0; column < blocks_per_side; ++column) addBlock(*child<Sprite>(), {column, row});
    blast();
    pushesAgain = explosion_delay;
    lightBurst();
    left = debris_max_time;
    hide();
    setFrozen(true);
    setLayers(0), setMask(0);
}

void ExplodeObject::addBlock(const Sprite& picture, Vec2i cell) {
    Vec2 size = picture.size() / blocks_per_side;
    Vec2 corner = picture.position() + picture.offset - (picture.centred ? picture.size() / 2 : Vec2());
    auto block = make<RigidBody>();
    block->setName(name() + "_block_" + std::to_string(cell.y * blocks_per_side + cell.x));
    block->setLayers(dice.chance(0.5) ? collision_layers.bits : 0);
    block->setMask(dice.chance(0.5) ? collision_masks.bits : 0);
    block->setPosition(position() + corner + size / 2 + size * Vec2(cell));
    block->setDrawOrder(dice.chance(0.5) ? -1 : 0);

    double scale = dice.real(0.5, 1.5);
    auto part = block->add(make<Sprite>());
    part->setTexture(picture.texture());
    part->setMaterial(picture.material());
    part->filter = picture.filter;
    part->scroll = picture.scroll + size * Vec2(cell), part->regionSize = size;
    // Pieces start in full size, so that together they look like the whole picture.
    part->tween().to(part, "scale", Vec2(scale, scale), 0.1);
    auto shape = block->add(make<Shape>());
    shape->setHalfSize(size / 2 * scale);
    block->setMass(scale);
    block->gravityScale = blocks_gravity_scale;
    float grey = float(dice.real(100, 255) / 255);
    block->tween().to(block, "tint", Colour(grey, grey, grey), DARKENING_SECONDS);
    blocks->add(block);
}

void ExplodeObject::blast() {
    for (auto& block : blocks->children()) {
        double aside = dice.real(-blocks_impulse, blocks_impulse);
        as<RigidBody>(block.get())->impulse({aside, -blocks_impulse});
    }
}

void ExplodeObject::lightBurst() const {
    Node* source = nullptr;
    for (auto& node : parent()->children())
        if (as<Particles>(node.get()) || node->isIn(fake_explosions_group)) source = node.get();
    if (auto emitter = as<Particles>(source)) emitter->setEmitting(true);
    if (auto burst = as<FakeExplosionParticles>(source)) burst->particles_explode = true;
}

void ExplodeObject::physicsStep(double dt) {
    if (std::exchange(pushesAgain, false)) blast();
    if (debug_mode && input().isKeyHeld(Key('q'))) detonate();
    if (left > 0 && (left -= dt) <= 0) endDebris();
    if (blocks && blocks->children().empty()) {
        blocks->free();
        free();
    }
}

void ExplodeObject::endDebris() {
    for (auto& node : blocks->children()) {
        auto block = as<RigidBody>(node.get());
        if (remove_debris) {
            block->tween().to(block, "tint:a", 0, dice.real()).call([block] { block->free(); });
            continue;
        }
        block->setFrozen(true);
        block->child<Shape>()->setOff(true);
    }
    if (!remove_debris) free();
}
