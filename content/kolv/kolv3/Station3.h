// The third Kolv's seat: a tank that fills with water when a player sits down, and drains when the player
// leaves.
#pragma once
#include "content/kolv/station/KolvStation.h"

class Particles;
class Timeline;

class Station3 : public KolvStation {
    NODE(Station3, KolvStation)
public:
    void onBuilt() override;

protected:
    void tarrowEnteredStation() override;
    void tarrowExitedStation() override;

private:
    void filled(const std::string& clip);
    void play(std::string_view animation); // plays it for the water in front of and behind the player

    AnimatedSprite *front = nullptr, *back = nullptr, *cables = nullptr, *guest = nullptr;
    Particles* bubbles = nullptr;
    Timeline* water = nullptr;
};
