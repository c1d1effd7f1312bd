// Honours what a player has just achieved, on that player's machine alone: a medal drops in from above,
// swings and goes. Several at once follow one another.
#pragma once
#include "engine/render/Layer.h"
#include "engine/scene/Task.h"
#include <deque>

class Control;

class AchievementNotice : public Layer {
    NODE(AchievementNotice, Layer)
public:
    Dict pictures; // by achievement
    void onReady() override;

private:
    void add(const std::string& achievement);
    Task showAll();
    void show(const std::string& achievement);

    Control* medal = nullptr;
    std::deque<std::string> waiting;
    bool isShowing = false;
};
