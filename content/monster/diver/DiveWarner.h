// A spray that points to where a diver will strike. It stays there and ends by itself.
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
