// Hints about robots: how to get one out of its station, how to turn it and carry it, and how to wake it.
#pragma once
#include "content/tutorials/Tutorial.h"

class Drillbot;

class DrillbotCarryTutorial : public Tutorial {
    NODE(DrillbotCarryTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

class DrillbotTutorial : public Tutorial { // a hint beside a robot
    NODE(DrillbotTutorial, Tutorial)
protected:
    Drillbot* drillbot() const;
    bool isNear() const;
};

class DrillbotHandlingTutorial : public DrillbotTutorial {
    NODE(DrillbotHandlingTutorial, DrillbotTutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;

private:
    bool wasFree = false;
};

class DrillbotSleepingTutorial : public DrillbotTutorial {
    NODE(DrillbotSleepingTutorial, DrillbotTutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};
