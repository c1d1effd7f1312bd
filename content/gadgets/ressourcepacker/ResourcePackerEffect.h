// A short-lived field: it pulls ore to its middle, and what lies there in the end becomes one pack. The host
// pulls and packs; all see the ring tighten.
#pragma once
#include "engine/scene/Node2D.h"
#include <vector>

class Area;
class Body;
class Drop;
class ResourcePacker;

class ResourcePackerEffect : public Node2D {
    NODE(ResourcePackerEffect, Node2D)
public:
    static constexpr double maxCarryDistance = 100; // how near the wearer has to be to go on carrying
    int UID = 0;
    Weak<ResourcePacker> packer;
    double lifetime = 1.7; // seconds until it packs
    void succeed();

    void onReady() override;
    void onLeave() override;
    void physicsStep(double dt) override;

private:
    std::vector<Drop*> oreIn(const Area& area) const;
    void brake(bool inside, Body* body);
    void pull(const std::vector<Drop*>& core);
    void pack(const std::vector<Drop*>& core);
    double setting(std::string_view name, double otherwise) const;
};
