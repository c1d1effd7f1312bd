/*
 * Scatters shards over random points of the outline and lets each one pick its own look and push
 * once it is ready.
 */
#include "content/kolv/CollapseShards.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "systems/style/Style.h"

REGISTER(CollapseShards, c) {}
REGISTER(Shard, c) {}

namespace {
constexpr int SHARDS_A_FRAME = 5;
constexpr double HARDEST_PUSH = 100;
} // namespace

Task CollapseShards::collapse() {
    for (int i = 0; i < TOTAL_SHARDS; ++i) {
        auto shard = makeScene<Shard>("content/kolv/Shard");
        shard->setPosition(Program::current->random.pick(curve->bakedPoints()));
        add(shard);
        // The first frame gets one shard, the next seven get five each and the last gets four: 40
        // in all.
        if (i % SHARDS_A_FRAME == 0) co_await nextFrame();
    }
}

void Shard::onReady() {
    Random& dice = Program::current->random;
    auto sprite = child<Sprite>();
    Style->init(this);
    sprite->setFrame(dice.whole(0, sprite->grid.x - 1));
    impulse(Vec2::fromAngle(dice.real(-PI, 0)) * dice.real(0, HARDEST_PUSH)); // upward
}
