// An item that shows something: sprites, lines, particles, and all controls.
#pragma once
#include "engine/render/Material.h"
#include "engine/scene/Node2D.h"

class Canvas;

enum class Filter : uint8_t { Inherit, Nearest, Linear };

// The inputs of its own material are fields too: tweens move "strength" or "glow:a".
class Drawn : public Node2D, public DynamicFields {
    NODE(Drawn, Node2D)
public:
    PictureRole pictureRole() const override { return PictureRole::Item; }

    // Called for each view that shows it; keep it quick and change nothing.
    virtual void draw(Canvas&) const {}
    // What it covers in its own frame, if it can say so: items outside the view are passed over.
    virtual std::optional<Rect> extent() const { return {}; }
    // What is below it shows only inside this area of its frame, as in a list that scrolls.
    virtual std::optional<Rect> clipsBelow() const { return {}; }

    const Shared<Material>& material() const { return look; }
    void setMaterial(Shared<Material> material) { look = std::move(material); }
    Material& ownMaterial() { return look.own(); } // for this item alone
    bool usesParentMaterial() const { return parentLook; }
    void setUsesParentMaterial(bool uses) { parentLook = uses; }

    Filter filter = Filter::Inherit; // nearest at the top, linear for text

    bool hasDynamicField(std::string_view name) const override;
    Value getDynamicField(std::string_view name) const override;
    void setDynamicField(std::string_view name, const Value& value) override; // takes an own material

private:
    Shared<Material> look;
    bool parentLook = false;
};
