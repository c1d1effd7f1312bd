/*
 * Mirrors a gadget by walking down its node tree, and starts new drops at its output or, without
 * one, at the gadget itself.
 */
#include "content/gadgets/CellarGadget.h"
#include "content/map/drops/Drops.h"
#include "engine/render/AnySprite.h"
#include "game/Level.h"

REGISTER(CellarGadget, c) {}

static void mirror(Node* node) {
    // This comes before the check for "noflip", so a sprite in that group still turns its picture.
    if (auto sprite = as<AnySprite>(node)) sprite->flipX = !sprite->flipX;
    if (node->isIn("noflip")) return;
    if (Node2D* placed = node->as2D()) placed->setPosition(placed->position() * Vec2(-1, 1));
    for (auto& child : node->children()) mirror(child.get());
}
void CellarGadget::flip() { mirror(this); }

void CellarGadget::handOut(const std::string& type, Tarrow* tarrow) const {
    auto output = descendant<Node2D>("Output");
    Level->drops->handOut(type, (output ? output : this)->globalPosition(), tarrow);
}
