/*
 * Places a landmark hidden in the mine and helps subclasses to free named parts or dress a whole
 * subtree.
 */
#include "content/map/Landmark.h"
#include "engine/core/TextForm.h"
#include "engine/render/AnySprite.h"

REGISTER(Landmark, c) {}

void Landmark::place(Vec2i at) {
    coord = at;
    // Cell (1, 0) gives (0.5, -0.5) tile sizes.
    setPosition(Vec2(at * TILE_SIZE) - Vec2(TILE_SIZE, TILE_SIZE) / 2);
    hide();
}

void Landmark::freeParts(std::initializer_list<const char*> names) {
    for (auto name : names)
        if (Node* part = child(name)) part->free();
}

void Landmark::wear(Node& part, const Shared<Material>& look) {
    if (auto sprite = as<AnySprite>(&part)) sprite->setMaterial(look);
    for (auto& node : part.children()) wear(*node, look);
}
