// A puff where something heavy sets its foot down. It stays behind and ends by itself.
//   auto dust = makeScene<StepDust>("content/effects/StepDust");
//   dust->setSize(1.5);
//   parent()->add(dust);
#pragma once
#include "engine/render/Particles.h"

class StepDust : public Particles {
    NODE(StepDust, Particles)
public:
    void setSize(double size, double spread = 1);
    void onReady() override;
};
