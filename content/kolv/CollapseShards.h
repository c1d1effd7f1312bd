// Pieces that fly off a Kolv when it collapses, from everywhere along its outline.
#pragma once
#include "engine/physics/RigidBody.h"
#include "engine/scene/Path.h"
#include "engine/scene/Task.h"

class CollapseShards : public Path {
    NODE(CollapseShards, Path)
public:
    static constexpr int TOTAL_SHARDS = 40;
    Task collapse(); // creates a few in each frame
};

class Shard : public RigidBody {
    NODE(Shard, RigidBody)
public:
    void onReady() override;
};
