/*
 * Asks for the level's map at each call, so a node goes to the mine that exists at that moment.
 */
#include "content/weapons/Battlefield.h"
#include "content/map/Map.h"
#include "game/Level.h"

namespace {
Map* mine() { return Level->map; }
} // namespace

void Battlefield::add(Node* shot) { mine() ? mine()->addDrop(shot) : void(tree().root()->add(shot)); }
Node& Battlefield::effects() {
    return mine() ? *mine()->inScene("ViewportTopEffectsAnchor") : *tree().root();
}
void Battlefield::addEffect(Node* effect) { effects().add(effect); }
void Battlefield::addNextFrame(Node* shot) {
    Node* field = mine() ? mine() : tree().root();
    // The shot may be freed before then; the weak pointer is then empty and nothing is added.
    field->later([shot = Weak<Node>(shot)] {
        if (shot) add(shot);
    });
}
