// The flash of a shot at the shooter's hand, and sparks where the shot hits first.
#pragma once
#include "engine/scene/Node2D.h"

class Tarrow2MuzzleFlash : public Node2D {
    NODE(Tarrow2MuzzleFlash, Node2D)
public:
    static constexpr std::string_view SCENE = "content/tarrow/tarrow2/Tarrow2MuzzleFlash";
    void start(Vec2 direction);
};
