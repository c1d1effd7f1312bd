// Teaches a player the key of the packer, once there is ore to pack.
#pragma once
#include "content/tutorials/Tutorial.h"

class ResourcePackerTutorial : public Tutorial {
    NODE(ResourcePackerTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};
