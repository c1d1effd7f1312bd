// A player's HUD: small elements in the lower left corner, packed into a grid of cells with a common frame.
// It can slide out of the picture and back in.
#pragma once
#include "engine/math/Easing.h"
#include "engine/ui/Control.h"
#include "game/Places.h"

class HudElement;
class HudGrid;
class Tarrow;
struct Upgrade;

class Hud : public Control, public HudPlace {
    NODE(Hud, Control)
public:
    void init(Tarrow* tarrow);
    Node* addHudElement(Node* element) override; // returns the element with that name if there is one already
    void removeHudElement(const Upgrade& upgrade);
    const std::vector<HudElement*>& elements() const { return hudElements; }

    void moveIn() override;
    void moveOut() override;
    void immediateMoveOut() override;
    void updatePosition(); // call this after its parent has changed its size
    double width() const;  // the width that it covers in its parent; 0 if hidden
    bool isIn = true;

    void onBuilt() override;
    void onLeave() override;
    void frame(double dt) override;

private:
    void rebuildHud();
    void place(HudElement* element);
    void slideTo(double y, Way way);
    double bottom() const; // lower edge of its parent
    double depth(int rows) const;

    std::vector<HudElement*> hudElements; // in the order in which they were added
    HudGrid* grid = nullptr;
    Weak<Tween> sliding;
    bool shouldRebuild = false;
};
