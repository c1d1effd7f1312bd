// The gunner's seat: a tank that floods around whoever sits in it, and drains when they leave.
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
    void play(std::string_view animation); // of the water before and behind the guest

    AnimatedSprite *front = nullptr, *back = nullptr, *cables = nullptr, *guest = nullptr;
    Particles* bubbles = nullptr;
    Timeline* water = nullptr;
};
