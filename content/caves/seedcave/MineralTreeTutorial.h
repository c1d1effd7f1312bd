// What becomes of a seed that is let go on rock.
#pragma once
#include "content/tutorials/Tutorial.h"

class MineralTreeTutorial : public Tutorial {
    NODE(MineralTreeTutorial, Tutorial)
public:
    bool process_trigger(double) override { return true; }
    void process_confirm(double dt) override;
};
