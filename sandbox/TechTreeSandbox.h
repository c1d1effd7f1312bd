// The upgrade tree. Each purchase fills up the stock.
#pragma once
#include "engine/ui/Control.h"

class TechTreeSandbox : public Control {
    NODE(TechTreeSandbox, Control)
public:
    void onReady() override;
    void frame(double dt) override;

private:
    static void stock(int amount);
};
