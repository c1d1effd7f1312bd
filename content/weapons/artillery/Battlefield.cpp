/*
 * Puts shots and effects into the current map, or under the tree's root when there is no map. The
 * smoke pool is looked up by name in the chosen layer and made there on first use.
 */
#include "content/weapons/artillery/Battlefield.h"
#include "content/map/Map.h"
#include "content/weapons/artillery/BulletSmoke.h"
#include "game/Level.h"

namespace {
Map* mine() { return Level->map; }
} // namespace

void Battlefield::add(Node* shot) { mine() ? mine()->addDrop(shot) : void(tree().root()->add(shot)); }
void Battlefield::addEffect(Node* effect) {
    mine() ? mine()->addPixelEffect(effect) : void(tree().root()->add(effect));
}
void Battlefield::addNextFrame(Node* shot) {
    Node* field = mine() ? mine() : tree().root();
    // The weak pointer lets the callback skip a shot that is freed before it runs.
    field->later([shot = Weak<Node>(shot)] {
        if (shot) add(shot);
    });
}

BulletSmokePool& Battlefield::bulletSmoke() {
    constexpr std::string_view NAME = "BulletSmokePool";
    Node* layer = mine() ? mine()->inScene("ViewportTopEffectsAnchor") : tree().root();
    if (auto pool = layer->child<BulletSmokePool>(NAME)) return *pool;
    auto pool = make<BulletSmokePool>();
    pool->setName(NAME);
    return *layer->add(pool);
}
