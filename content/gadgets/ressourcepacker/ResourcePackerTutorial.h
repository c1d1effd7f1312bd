// Teaches a player with a packer its key, once there is ore to pack.
#pragma once
#include "content/tutorials/Tutorial.h"

class ResourcePackerTutorial : public Tutorial {
    NODE(ResourcePackerTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};
