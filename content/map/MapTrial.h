// A mine without a run, in which developers can dig with the mouse to try its graphics.
#pragma once
#include "engine/scene/Node2D.h"

class Map;
struct InputEvent;

class MapTrial : public Node2D {
    NODE(MapTrial, Node2D)
public:
    std::string archetype = "regular-medium";
    int seed = 7;
    bool digsShafts = true; // true: digs three tunnels at the start

    void onReady() override;

private:
    void onInput(InputEvent& event);
    void dig(Vec2i from, Vec2i way, int length);

    Map* map = nullptr;
};
