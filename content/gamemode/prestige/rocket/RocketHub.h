// A pad beside the Kolv. Whenever the team sends ore away, its hatch opens, and a small rocket takes a lump
// along. It is only scenery, and each view has its own.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"
#include <deque>

class AnimatedSprite;
class PrestigeRocket;
class Sound;

class RocketHub : public Node2D, public PropertyListener {
    NODE(RocketHub, Node2D)
public:
    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    void queueRocket(std::string cargo) { waiting.push_back(std::move(cargo)); }
    void raiseRocket();
    void launchRocket(PrestigeRocket* rocket);

    std::deque<std::string> waiting; // ore that still has to be carried away
    double rocketDelay = 0;          // seconds until the next rocket may rise
    AnimatedSprite *pad = nullptr, *front = nullptr;
    Sound* rumble = nullptr;
};
