// A short-lived field that pulls ore to its middle and turns it into one pack. The host pulls and packs; all
// peers show the ring that tightens.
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
    // A wearer who was carrying the ore goes on carrying the pack, if it is at most this many pixels away.
    static constexpr double maxCarryDistance = 100;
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
