// Particles that fly toward the place where a diver will strike. They end by themselves.
//   auto spray = makeScene<DiveWarner>("content/monster/diver/DiveWarner");
//   spray->settings.own().direction = goal - position();
//   parent()->add(spray);
#pragma once
#include "engine/render/Particles.h"

class DiveWarner : public Particles {
    NODE(DiveWarner, Particles)
public:
    void onReady() override;
};
