// Sparks that run over a Kolv's shell while monsters are about.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Kolv;
class Particles;

class ElectrifiedSurfaceSupplement : public Node2D, public PropertyListener {
    NODE(ElectrifiedSurfaceSupplement, Node2D)
public:
    std::string teamId;
    bool active = false;
    void init(const std::string& teamId); // by its Kolv
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    Particles* sparks = nullptr;
};
