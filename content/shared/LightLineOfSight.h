// A lamp whose light stops at the rock. `MapLights` draws the light of each member of the group
// "LightLineOfSight" that is switched on and on screen.
#pragma once
#include "engine/physics/Ray.h"
#include "engine/render/OnScreen.h"
#include "systems/style/Style.h"

class LightLineOfSight : public Node2D, public PaletteListener {
    NODE(LightLineOfSight, Node2D)
public:
    // ---- settings of the scene ----
    // `MapLights` finds the light by this name, which is made unique in the tree.
    std::string light_name = "default";
    Colour light_color, light_inner_color;
    bool light_inner_enabled = false;
    double light_expansion = 3; // how many pixels its light reaches into the rock
    double light_size = 64;     // pixels to its edge
    double light_flicker_speed = 1, light_flicker_strength = 0;

    bool isLightActive() const { return light_active; }
    void setLightActive(bool on);
    bool isOnScreen() const { return notifier && notifier->isOnScreen(); }
    double reach() const { return light_size + light_expansion; }

    // ---- used by `MapLights` ----
    Vec2 previous_position;
    double previous_size = 0; // its scale in the last step
    bool isDue = true; // true: has to be drawn again even if it stands still, as after it was switched on
    bool collision_previous_frame = true; // whether a ray met rock in the last step
    Ray rayQuery;                         // reused for all rays

    void updateStyleColor() override;
    void onEnter() override;
    void onReady() override;
    void onLeave() override { goOut(); }

private:
    void goOut(); // switches it off at once
    bool light_active = true;
    Colour sourceColour, sourceInnerColour;
    OnScreen* notifier = nullptr;
};
