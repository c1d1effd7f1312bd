// Shows the key for sitting down, above a seat in reach. During a wave in which nobody sits at the weapons,
// it calls the player to them. Above a taken seat it tells who sits there.
#pragma once
#include "content/view/actionhint/KeyHabit.h"
#include "engine/ui/PanelBox.h"

class KolvStation;
class Tarrow;

class SeatHint : public PanelBox {
    NODE(SeatHint, PanelBox)
public:
    void init(Tarrow* player);
    void update(double dt, bool mayShow);
    void onBuilt() override { hide(); }

private:
    KolvStation* takenSeat() const;
    Weak<Tarrow> tarrow;
    KeyHabit habit;
    bool sat = false;
    bool wasAttacked = false;
    double takenSeconds = 0; // since the player came to a taken seat, or since a wave began or ended
};
