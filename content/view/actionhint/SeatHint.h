// Shows the key for sitting down, above a seat in reach. During a wave in which nobody sits at the weapons,
// it calls the player to them.
#pragma once
#include "content/view/actionhint/KeyHabit.h"
#include "engine/ui/PanelBox.h"

class Tarrow;

class SeatHint : public PanelBox {
    NODE(SeatHint, PanelBox)
public:
    void init(Tarrow* player);
    void update(double dt, bool mayShow);
    void onBuilt() override { hide(); }

private:
    Weak<Tarrow> tarrow;
    KeyHabit habit;
    bool sat = false;
};
