// Shows a medal for a new achievement, only on the machine of its player. The medal drops in from above,
// swings and leaves. Several medals come one after the other, and none while a player reads the upgrades.
#pragma once
#include "engine/render/Layer.h"
#include "engine/scene/Task.h"
#include <deque>

class Control;
class Tween;

class AchievementNotice : public Layer {
    NODE(AchievementNotice, Layer)
public:
    Dict pictures; // for each achievement, the path of its picture
    void onReady() override;

private:
    void add(const std::string& achievement);
    Task showAll();
    void show(const std::string& achievement);

    Control* medal = nullptr;
    Weak<Tween> moving;
    std::deque<std::string> waiting;
    bool isShowing = false;
};
