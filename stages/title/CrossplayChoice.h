// The option to play with users of other systems. On systems that decide this themselves it only shows
// their decision.
#pragma once
#include "engine/ui/LineBox.h"

class CrossplayChoice : public ColumnBox {
    NODE(CrossplayChoice, ColumnBox)
public:
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;
};
