// Hints in a corner of a player's view: the keys for actions that are possible now. A line disappears once
// the player knows its key. All hints are hidden while another text is shown.
#pragma once
#include "content/view/actionhint/KeyHabit.h"
#include "engine/ui/PanelBox.h"
#include <vector>

class ActionHintEntry;
class Tarrow;
class Usable;

class ActionHintPopup : public PanelBox {
    NODE(ActionHintPopup, PanelBox)
public:
    void init(Tarrow* tarrow);
    void update(double dt, bool mayShow);

    void onBuilt() override { hide(); }

private:
    struct Moment { // the player's situation, which decides what hints appear
        bool isHome = true, isSeated = false, isNearOre = false;
        size_t load = 0;
        bool isWave = false;
        size_t treasures = 0;           // loads that the Kolv takes
        const Usable* usable = nullptr; // what the "use" key would use now; seats don't count
        std::vector<const Usable*> inReach{};
    };
    struct Line;
    struct Hint {
        const Line* line;
        ActionHintEntry* entry;
        KeyHabit habit;
        // Seconds that the line stays after its action is no longer possible, so that it doesn't flicker.
        double lingers = 0;
    };
    static const std::vector<Line>& lines();
    Moment now() const;
    void appear(bool wanted);

    Weak<Tarrow> tarrow;
    std::vector<Hint> hints;
    Moment before;
    Weak<Tween> fading;
};
