// Hints in a corner of a player's view: the keys for what can be done at this place. A line goes once its key
// is known. All hints hide while another text is shown.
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
    struct Moment { // the player's situation, from which the lines are chosen
        bool isHome = true, isSeated = false, isNearOre = false;
        size_t load = 0;
        bool isWave = false;
    };
    struct Line;
    struct Hint {
        const Line* line;
        ActionHintEntry* entry;
        KeyHabit habit;
        double lingers = 0; // seconds that the line stays once it no longer fits, so that it doesn't flicker
    };
    static const std::vector<Line>& lines();
    Moment now() const;
    void appear(bool wanted);

    Weak<Tarrow> tarrow;
    std::vector<Hint> hints;
    Moment before;
    Weak<Tween> fading;
};
