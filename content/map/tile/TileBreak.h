// The effects of a hit on a tile and of its breaking: a flash in the rock's cracks, dust, chunks of dirt, and
// an area that wakes the drops that lay on it.
#pragma once
#include "engine/physics/Area.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Particles.h"
#include "engine/scene/Task.h"

class Map;

// The colour of flying rock: the world's stone in the hue of its layer, brighter than the wall, as it flies
// through a lamp's light.
Colour litRock(const Colour& layer);

class TileBreakParticles : public Particles {
    NODE(TileBreakParticles, Particles)
public:
    Vec2 impactDirection;
    std::string type;
    Colour dustColor, biomeColor;
    bool spawnDirt = true;

    // Creates the effects, unless no player would see them.
    static void spawn(Map& map, Vec2i coord, Vec2 location, Vec2 direction, const std::string& type,
                      bool explosion, bool dirt);
    void onReady() override;

private:
    int chunkCount() const;
};

class DirtParticle : public RigidBody {
    NODE(DirtParticle, RigidBody)
public:
    std::string type = "default";
    void setLayerColour(const Colour& layer); // colours the chunk like the rock of its layer
    void fallInto(Node& mine);                // moves the chunk into the mine, drawn behind loose ore
    void onReady() override;

private:
    Task fade();
};

class RigidBodyWakeupCall : public Area {
    NODE(RigidBodyWakeupCall, Area)
public:
    void onReady() override { wake(); }

private:
    Task wake();
};

// A flash in the rock's cracks around a hit.
class CrackImpact : public Node2D {
    NODE(CrackImpact, Node2D)
public:
    void onReady() override;
};
