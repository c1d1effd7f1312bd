// A picture of the light in the mine. Shaders of rock and cave walls read their brightness from it, and
// players' views read where it is dark. The light of every visible lamp (LightLineOfSight) ends at the rock,
// which takes many rays. Lamps that stand still therefore keep their shape until rock near them breaks, and
// many moving lamps get fewer rays each.
#pragma once
#include "engine/render/View.h"
#include "systems/data/Data.h"

class LightEffect;
class LightLineOfSight;

class MapLights : public View {
    NODE(MapLights, View)
public:
    // Most and fewest rays for one lamp.
    static constexpr int BASE_RAY_LIGHT_PRECISSION = 96, MIN_RAY_PRECISSION = 24;
    static constexpr int MAX_RAY_PRECISSION_POOL = 240; // approximate number of rays for all lamps together
    // Pixels that the light reaches into the rock.
    static constexpr double LIGHT_EXPAND_4_BRIGHT_TILE_EDGE = 6;
    // How near broken rock has to be to update a lamp, as a multiple of the lamp's reach.
    static constexpr double INFLUENCE_FACTOR = 1.5;

    static MapLights* ofLevel(); // nullptr if there is no mine
    void removeLight(const std::string& lightName);
    // Adds a light that ignores rock. `light` follows `tracked` and ends with it. Takes ownership of `light`.
    void addSimpleLight(Node2D* tracked, Node2D* light);
    Vec2 placeOf(Vec2 world) const; // converts a place in the world to a pixel of this picture

    int previousFrameActiveLights = 0; // lamps that needed rays in the last step
    int raysCast = 0;                  // rays cast in the last step

    void onReady() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    struct SimpleLight {
        Weak<Node2D> tracked, light;
    };
    void readSettings();
    void hearBreak(Vec2 place) { broken.push_back(place); }
    bool process(LightLineOfSight& source, int rays);
    bool isRockNear(const LightLineOfSight& source) const;
    std::vector<Vec2> lit(LightLineOfSight& source, int rays);
    LightEffect& update(LightLineOfSight& source, std::vector<Vec2> polygon);
    void place(LightLineOfSight& source, LightEffect& effect);

    std::map<std::string, LightEffect*> lights; // by the name of the lamp
    std::vector<SimpleLight> simpleLights;
    std::vector<Vec2> broken; // positions of tiles broken since the last update
    int framesToSkip = 0, skipped = 0;
    int forcedUpdates = 0; // how many of the next lamps are updated even if they stand still
};
