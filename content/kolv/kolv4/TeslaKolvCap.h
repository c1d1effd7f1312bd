// The roof of the fourth Kolv: two halves that open like a beak while one of the team's weapons runs.
#pragma once
#include "content/kolv/Battle.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Tween.h"
#include "systems/data/Data.h"

class Sprite;

class TeslaKolvCap : public Node2D, public BattleListener {
    NODE(TeslaKolvCap, Node2D)
public:
    std::string teamId;
    void init(const std::string& teamId);
    void start() override;
    void stop() override;

private:
    void setLevel(int64_t level);
    Sprite* part(std::string_view name) const;
    void turn(double angle, double time, double wait, double switchAfter, double follow, double followWait);
    void showOpen(bool open);
    bool isOpen = false; // also true while it opens
    Weak<Tween> capTween;
};
