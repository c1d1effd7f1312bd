// What one sees when a tile breaks: dust, chunks of dirt, and the stir that wakes what lay on it.
#pragma once
#include "engine/physics/Area.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Particles.h"
#include "engine/scene/Task.h"

class Map;

// The world's stone in the hue of its layer. What flies through the lamp's light is brighter than the wall.
Colour litRock(const Colour& layer);

class TileBreakParticles : public Particles {
    NODE(TileBreakParticles, Particles)
public:
    Vec2 impactDirection;
    std::string type;
    Colour dust_color, biome_color;
    bool spawn_dirt = true;

    // Without effect where no player would see it.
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
    void setLayerColour(const Colour& layer); // looks like rock from there
    void fallInto(Node& mine);                // behind the ore that lies about: that one looks for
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

// A flash in the cracks around a hit.
class CrackImpact : public Node2D {
    NODE(CrackImpact, Node2D)
public:
    void onReady() override;
};
