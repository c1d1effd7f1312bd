// Shows that a seed which is let go on rock grows into a tree.
#pragma once
#include "content/tutorials/Tutorial.h"

class MineralTreeTutorial : public Tutorial {
    NODE(MineralTreeTutorial, Tutorial)
public:
    bool processTrigger(double) override { return true; }
    void processConfirm(double dt) override;
};
