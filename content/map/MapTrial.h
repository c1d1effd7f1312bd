// A mine to dig in with the pointer, without a run around it: for whoever works on its looks.
#pragma once
#include "engine/scene/Node2D.h"

class Map;
struct InputEvent;

class MapTrial : public Node2D {
    NODE(MapTrial, Node2D)
public:
    std::string archetype = "regular-medium";
    int seed = 7;
    bool digsShafts = true; // three of them, at the start

    void onReady() override;

private:
    void onInput(InputEvent& event);
    void dig(Vec2i from, Vec2i way, int length);

    Map* map = nullptr;
};
