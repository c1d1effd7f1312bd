// The cracks that hits leave on a Kolv. One picture has cracks all over the hull; a mask shows only those
// around the places that were hit.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Copies;
class Kolv;
class Sprite;
class View;

class CracksOverlay : public Node2D {
    NODE(CracksOverlay, Node2D)
public:
    static constexpr size_t MOST_CRACKS = 40;
    struct Crack {
        Vec2 position;      // in pixels of the hull's picture
        double size = 0.35; // shrinks when the Kolv heals
        double power = 0;   // the higher, the narrower the visible crack; high for weak hits; 0: invisible
    };
    std::vector<Crack> cracks;

    void hit(Vec2 position, double damage);
    void heal(double oldHealth, double newHealth);

    void setHealth(double health, double before); // health of the Kolv, now and before
    void onBuilt() override;
    void onReady() override;

private:
    void paintMask();
    double maxHealth() const;

    Kolv* kolv = nullptr;
    View* mask = nullptr;
    Copies* marks = nullptr;
    Sprite* hull = nullptr;
};
