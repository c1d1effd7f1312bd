// Base of all nodes that draw something: sprites, lines, particles and all controls.
#pragma once
#include "engine/render/Material.h"
#include "engine/scene/Node2D.h"

class Canvas;

enum class Filter : uint8_t { Inherit, Nearest, Linear };

// The inputs of a node's material count as its fields, so tweens can change "strength" or "glow:a".
class Drawn : public Node2D, public DynamicFields {
    NODE(Drawn, Node2D)
public:
    PictureRole pictureRole() const override { return PictureRole::Item; }

    // Called once a frame if any view shows the node. It must be quick and may not change the game.
    virtual void draw(Canvas&) const {}
    // The area that the node covers, in its own coordinates. Views that don't show this area skip the node.
    // None: always drawn.
    virtual std::optional<Rect> extent() const { return {}; }
    // Children are only shown inside this area, as in a list that scrolls. None: everywhere.
    virtual std::optional<Rect> clipsBelow() const { return {}; }

    const Shared<Material>& material() const { return look; }
    void setMaterial(Shared<Material> material) { look = std::move(material); }
    Material& ownMaterial() { return look.own(); } // to change it for this node alone
    bool usesParentMaterial() const { return parentLook; }
    void setUsesParentMaterial(bool uses) { parentLook = uses; }

    Filter filter = Filter::Inherit; // Inherit without any parent means Nearest; text is always Linear

    bool hasDynamicField(std::string_view name) const override;
    Value getDynamicField(std::string_view name) const override;
    void setDynamicField(std::string_view name, const Value& value) override; // copies a shared material

private:
    Shared<Material> look;
    bool parentLook = false;
};
