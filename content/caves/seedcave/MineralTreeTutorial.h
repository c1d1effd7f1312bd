// Shows that a seed which is let go on rock grows into a tree.
#pragma once
#include "content/tutorials/Tutorial.h"

class MineralTreeTutorial : public Tutorial {
    NODE(MineralTreeTutorial, Tutorial)
public:
    bool process_trigger(double) override { return true; }
    void process_confirm(double dt) override;
};
