// The light of one lamp in the picture of the mine's light: a patch in the lamp's colour that ends at the
// rock.
#pragma once
#include "content/map/lighteffect/LightPatch.h"

class Tween;

class LightEffect : public Node2D {
    NODE(LightEffect, Node2D)
public:
    // `polygon`: the corners of the lit area, relative to the lamp. `reach`: how far it would shine without
    // rock.
    void updatePolygon(std::vector<Vec2> polygon, double reach, bool innerEnabled);
    void setMainColor(const Colour& colour) { outer->colour = colour; }
    void setInnerColor(const Colour& colour) { inner->colour = colour; }
    // Lets the light flicker: at the distance `radius`, its edge moves outward by one to two times `strength`
    // pixels. A flicker takes `speed` times 0.08 seconds.
    void setFlickerStrength(double strength, double radius, double speed);

    void onBuilt() override;
    void onReady() override;

private:
    void flicker();

    LightPatch *outer = nullptr, *inner = nullptr;
    Weak<Tween> running;
    double strength = 0, radius = 1, speed = 1;
};
