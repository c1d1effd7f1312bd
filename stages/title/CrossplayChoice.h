// Whether players of other systems take part. Some systems decide about that themselves: there it only says
// so.
#pragma once
#include "engine/ui/LineBox.h"

class CrossplayChoice : public ColumnBox {
    NODE(CrossplayChoice, ColumnBox)
public:
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;
};
