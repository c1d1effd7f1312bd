// A spray that points at where a diver will strike. It stays behind and ends by itself.
//   auto spray = makeScene<DiveWarner>("content/monster/diver/DiveWarner");
//   spray->settings.own().direction = goal - position();
//   parent()->add(spray);
#pragma once
#include "engine/render/Particles.h"
#include "game/Listeners.h"

class DiveWarner : public Particles, public PauseListener {
    NODE(DiveWarner, Particles)
public:
    void onReady() override;
    void pauseChanged() override;
};
