// The light of the mine, as a picture of it: rock and cave walls read how bright they are, and each player's
// view where it is not dark. Every lamp (LightLineOfSight) that somebody sees throws its light as far as the
// rock lets it. That costs rays, so lamps that stand still keep what they have until rock near them breaks, and
// many that move share the rays of a few.
#pragma once
#include "engine/render/View.h"
#include "systems/data/Data.h"

class LightEffect;
class LightLineOfSight;

class MapLights : public View {
    NODE(MapLights, View)
public:
    static constexpr int BASE_RAY_LIGHT_PRECISSION = 96, MIN_RAY_PRECISSION = 24; // rays for one lamp
    static constexpr int MAX_RAY_PRECISSION_POOL = 240;                           // for all together, about
    static constexpr double LIGHT_EXPAND_4_BRIGHT_TILE_EDGE = 6; // pixels of rock that a ray still lights
    static constexpr double INFLUENCE_FACTOR = 1.5; // how far off broken rock counts, in reaches of the lamp

    static MapLights* ofLevel(); // none where there is no mine
    void remove_light(const std::string& light_name);
    // For what glows without a shadow. Takes the light over: it follows what it belongs to, and ends with it.
    void add_simple_light(Node2D* tracked, Node2D* light);
    Vec2 placeOf(Vec2 world) const; // in this picture

    int previous_frame_active_lights = 0; // that needed rays in the last step
    int raysCast = 0;                     // in that step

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

    std::map<std::string, LightEffect*> lights; // by the names of their lamps
    std::vector<SimpleLight> simple_lights;
    std::vector<Vec2> broken; // tiles, since the last step that counted
    int framesToSkip = 0, skipped = 0;
    int forcedUpdates = 0; // lamps that are drawn anew even if they stand still
};
