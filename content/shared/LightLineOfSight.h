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
    // `MapLights` finds the light by this name. `onReady` adds a number to it, as each light needs its own
    // name.
    std::string lightName = "default";
    Colour lightColor, lightInnerColor;
    bool lightInnerEnabled = false;
    // Pixels added to each ray, so that the light also falls on the rock that it hits.
    double lightExpansion = 3;
    double lightSize = 64; // length of its rays in pixels
    double lightFlickerSpeed = 1, lightFlickerStrength = 0;

    bool isLightActive() const { return lightActive; }
    void setLightActive(bool on);
    bool isOnScreen() const { return notifier && notifier->isOnScreen(); }
    double reach() const { return lightSize + lightExpansion; }

    // ---- used by `MapLights` ----
    Vec2 previousPosition;
    double previousSize = 0; // its scale when it was last drawn
    bool isDue = true; // true: has to be drawn again even if it stands still, as after it was switched on
    bool collisionPreviousFrame = true; // whether rock was in its reach when rays were last cast
    Ray rayQuery;                       // reused for all rays

    void updateStyleColor() override;
    void onEnter() override;
    void onReady() override;
    void onLeave() override { goOut(); }

private:
    void goOut(); // removes its light at once
    bool lightActive = true;
    Colour sourceColour, sourceInnerColour;
    OnScreen* notifier = nullptr;
};
