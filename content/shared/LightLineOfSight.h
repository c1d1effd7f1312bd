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
    double lightExpansion = 3; // how many pixels its light reaches into the rock
    double lightSize = 64;     // pixels to its edge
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
    void goOut(); // switches it off at once
    bool lightActive = true;
    Colour sourceColour, sourceInnerColour;
    OnScreen* notifier = nullptr;
};
