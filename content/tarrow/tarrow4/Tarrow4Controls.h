// The actions of the fourth Tarrow's keys. It digs by moving against rock.
#pragma once
#include "engine/math/Vec2.h"

class Node;

struct Tarrow4Controls {
    // Digging begins after this many seconds of steering against rock.
    static constexpr double MINING_TRIGGER_TIME = 0.14;

    virtual ~Tarrow4Controls() = default;
    bool isMiningMode = false, isSpawningHole = false;
    Vec2 currentMiningDirection, lastMiningMoveDirection;
    double miningMoveTimer = 0;

    virtual void networkStartMining(Vec2 direction) = 0;
    virtual void networkStopMining() = 0;
    virtual void networkStartHolePunch() = 0;
    virtual void networkStopHolePunch() = 0;
    virtual Node* getTileInDirectionForStart(Vec2 direction) const = 0;

    // The nearest of the four directions; zero if the input is weak, or lies about halfway between two of
    // them.
    static Vec2 normalizeToCardinal(Vec2 input);
};
