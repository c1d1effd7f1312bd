// Hints for the teleporter: carry its pod into the mine, teleport home and back, and carry the pod elsewhere.
#pragma once
#include "content/tutorials/Tutorial.h"

class Teleporter;

class TeleporterTakeTutorial : public Tutorial {
    NODE(TeleporterTakeTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

class TeleporterTutorial : public Tutorial {
    NODE(TeleporterTutorial, Tutorial)
protected:
    Teleporter* pod() const;
    bool isNear(double reach) const; // the pod is near the player and isn't being carried
};
class TeleporterTeleportTutorial : public TeleporterTutorial {
    NODE(TeleporterTeleportTutorial, TeleporterTutorial)
public:
    void onReady() override;
    bool processTrigger(double) override { return isNear(48); }
    void processConfirm(double dt) override;
};
class TeleporterCarryTutorial : public TeleporterTutorial {
    NODE(TeleporterCarryTutorial, TeleporterTutorial)
public:
    void onReady() override;
    bool processTrigger(double) override { return isNear(72); }
    void processConfirm(double dt) override;
};
