// The fourth Kolv's seat. It rides up to a window when its player fights, and down again afterwards.
#pragma once
#include "content/kolv/Battle.h"
#include "content/kolv/station/KolvStation.h"
#include "engine/scene/Tween.h"

class Particles;
class PathFollower;

class Station4 : public KolvStation, public BattleListener {
    NODE(Station4, KolvStation)
public:
    Signal<> stationHitTop;
    bool entered = false;
    void start() override;
    void stop() override;
    std::optional<Vec2> getVisualGlobalPosition() const override;
    std::optional<Vec2> carryLineEnd() const override;

    void onBuilt() override;
    void onReady() override;

protected:
    void tarrowEnteredStation() override;
    void tarrowExitedStation() override;

private:
    Tween& ride(double goal, double seconds, double sparksFrom);
    AnimatedSprite* sprite = nullptr;
    PathFollower* seat = nullptr;
    Particles* sparks = nullptr;
    Weak<Tween> riding;
};
