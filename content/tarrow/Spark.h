// A spark that a tool strikes from the rock. It flies off, bounces, and burns out. Its creator has to give it
// an impulse.
#pragma once
#include "engine/physics/RigidBody.h"

class Spark : public RigidBody {
    NODE(Spark, RigidBody)
public:
    void onReady() override;
};
