// Hints for new players with the fourth Tarrow, about its arms and its goblins.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class Tarrow4;

class Tarrow4Tutorial : public VideoTutorial {
    NODE(Tarrow4Tutorial, VideoTutorial)
public:
    void onReady() override;
};

class Tarrow4MoveTutorial : public Tutorial {
    NODE(Tarrow4MoveTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

// The hint that the fists dig faster with every blow. Only mods can show it.
class Tarrow4MarkTutorial : public Tutorial {
    NODE(Tarrow4MarkTutorial, Tutorial)
public:
    bool processTrigger(double dt) override;
};

class Tarrow4HoleTutorial : public Tutorial {
    NODE(Tarrow4HoleTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

class Tarrow4SquadTutorial : public Tutorial {
    NODE(Tarrow4SquadTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;

private:
    double timeNearHole = 0; // seconds near holes, summed over all visits
};
