// Sparks that run over a Kolv's hull during a wave.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Kolv;
class Particles;

class ElectrifiedSurfaceSupplement : public Node2D {
    NODE(ElectrifiedSurfaceSupplement, Node2D)
public:
    std::string teamId;
    bool active = false;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    Kolv* kolv = nullptr;
    void showIf(bool isBought);
    void setActive(bool isWavePresent);
    Particles* sparks = nullptr;
};
