// One spark that a tool strikes from the rock: flies off, bounces, burns out. Whoever makes it pushes it.
#pragma once
#include "engine/physics/RigidBody.h"

class Spark : public RigidBody {
    NODE(Spark, RigidBody)
public:
    void onReady() override;
};
