// In a corner of a player's view: the keys for what can be done just there. A line goes once its key is
// known, and all make way for whatever else there is to read.
#pragma once
#include "content/view/actionhint/KeyHabit.h"
#include "engine/ui/PanelBox.h"
#include <vector>

class ActionHintEntry;
class Tarrow;

class ActionHintPopup : public PanelBox {
    NODE(ActionHintPopup, PanelBox)
public:
    void init(Tarrow* tarrow);
    void update(double dt, bool mayShow);

    void onBuilt() override { hide(); }

private:
    struct Moment { // what its player is about
        bool isHome = true, isSeated = false, isNearOre = false;
        size_t load = 0;
        bool isWave = false;
    };
    struct Line;
    struct Hint {
        const Line* line;
        ActionHintEntry* entry;
        KeyHabit habit;
        double lingers = 0; // what comes into reach and leaves it doesn't flicker
    };
    static const std::vector<Line>& lines();
    Moment now() const;
    void appear(bool wanted);

    Weak<Tarrow> tarrow;
    std::vector<Hint> hints;
    Moment before;
    Weak<Tween> fading;
};
