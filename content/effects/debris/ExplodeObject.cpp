/*
 * Replaces a body with a grid of small bodies that each show a part of its sprite. onReady()
 * checks the setup and arms detonate(), which builds the pieces in a container beside the body,
 * launches them and sets off a neighbouring particle effect. The hidden body stays on as the
 * timekeeper: physicsStep() counts `left` down, then endDebris() fades the pieces or freezes them.
 * Faded pieces free themselves, and the empty container and the body follow; frozen pieces outlive
 * the body in their container.
 */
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
    c.field("blocks_per_side", &E::blocksPerSide).field("blocks_impulse", &E::blocksImpulse);
    c.field("blocks_gravity_scale", &E::blocksGravityScale).field("debris_max_time", &E::debrisMaxTime);
    c.field("remove_debris", &E::removeDebris).field("explosion_delay", &E::explosionDelay);
    c.field("collision_masks", &E::collisionMasks).field("collision_layers", &E::collisionLayers);
    c.field("fake_explosions_group", &E::fakeExplosionsGroup).field("debug_mode", &E::debugMode);
}

namespace {
constexpr int MOST_BLOCKS_PER_SIDE = 10;
constexpr double DARKENING_SECONDS = 0.25;
} // namespace

void ExplodeObject::onReady() {
    dice.setSeed(id());
    std::string fault;
    // The first fault found is the one reported: 12 blocks are too many, 7 are odd. A size of 0
    // also leaves the object unarmed, which spares addBlock() a division by zero.
    if (!child<Sprite>() || !child<Shape>())
        fault = "'" + name() + "' needs a sprite and a shape to burst";
    else if (blocksPerSide > MOST_BLOCKS_PER_SIDE)
        fault = "Too many blocks in '" + name() + "'! The maximum is 10 blocks per side.";
    else if (blocksPerSide < 2 || blocksPerSide % 2 != 0)
        fault = "'blocks_per_side' in '" + name() + "' must be an even number!";
    canDetonate = fault.empty();
    if (!canDetonate) Logger->error(fault, "ExplodeObject");
}

void ExplodeObject::detonate() {
    // Clears the flag while testing it, so that a second call or a held key cannot build a second
    // grid.
    if (!std::exchange(canDetonate, false)) return;
    blocks = parent()->add(make<Node2D>());
    blocks->setName(name() + "_blocks_container");
    for (int row = 0; row < blocksPerSide; ++row)
        for (int column = 0; column < blocksPerSide; ++column) addBlock(*child<Sprite>(), {column, row});
    blast();
    pushesAgain = explosionDelay;
    lightBurst();
    left = debrisMaxTime;
    // The body has to outlast its pieces because its physicsStep() ends them. Until then it is
    // hidden, and without layers and mask it is out of the way of the flying pieces.
    hide();
    setFrozen(true);
    setLayers(0), setMask(0);
}

void ExplodeObject::addBlock(const Sprite& picture, Vec2i cell) {
    Vec2 size = picture.size() / blocksPerSide;
    // The upper left corner of the picture, relative to the body. A centred picture of 48 x 48
    // without offset has it at -24; with 6 blocks per side a piece measures 8, so the first centre
    // lies at -24 + 4 = -20 and the last at 20.
    Vec2 corner = picture.position() + picture.offset - (picture.centred ? picture.size() / 2 : Vec2());
    auto block = make<RigidBody>();
    block->setName(name() + "_block_" + std::to_string(cell.y * blocksPerSide + cell.x));
    // Layers and mask are drawn separately, so about a quarter of the pieces get neither.
    block->setLayers(dice.chance(0.5) ? collisionLayers.bits : 0);
    block->setMask(dice.chance(0.5) ? collisionMasks.bits : 0);
    block->setPosition(position() + corner + size / 2 + size * Vec2(cell));
    block->setDrawOrder(dice.chance(0.5) ? -1 : 0);

    // One scale sets the final picture size, the shape and the mass, so a piece that looks large
    // also collides as a large one and weighs more.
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
    block->gravityScale = blocksGravityScale;
    float grey = float(dice.real(100, 255) / 255);
    block->tween().to(block, "tint", Colour(grey, grey, grey), DARKENING_SECONDS);
    blocks->add(block);
}

void ExplodeObject::blast() {
    for (auto& block : blocks->children()) {
        double aside = dice.real(-blocksImpulse, blocksImpulse);
        as<RigidBody>(block.get())->impulse({aside, -blocksImpulse});
    }
}

void ExplodeObject::lightBurst() const {
    Node* source = nullptr;
    // The last match among the siblings wins; earlier ones are not set off.
    for (auto& node : parent()->children())
        if (as<Particles>(node.get()) || node->isIn(fakeExplosionsGroup)) source = node.get();
    if (auto emitter = as<Particles>(source)) emitter->setEmitting(true);
    if (auto burst = as<FakeExplosionParticles>(source)) burst->particlesExplode = true;
}

void ExplodeObject::physicsStep(double dt) {
    if (std::exchange(pushesAgain, false)) blast();
    if (debugMode && input().isKeyHeld(Key('q'))) detonate();
    // `left` is 0 until detonate() sets it, and the test for more than 0 lets endDebris() run just
    // once.
    if (left > 0 && (left -= dt) <= 0) endDebris();
    if (blocks && blocks->children().empty()) {
        blocks->free();
        free();
    }
}

void ExplodeObject::endDebris() {
    for (auto& node : blocks->children()) {
        auto block = as<RigidBody>(node.get());
        if (removeDebris) {
            // Each piece draws its own fading time of up to a second, so they don't all vanish
            // together.
            block->tween().to(block, "tint:a", 0, dice.real()).call([block] { block->free(); });
            continue;
        }
        block->setFrozen(true);
        block->child<Shape>()->setOff(true);
    }
    if (!removeDebris) free();
}
