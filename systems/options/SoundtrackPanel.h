// Which music is heard in the mine: that of whoever plays, or always the same.
#pragma once
#include "engine/ui/PanelBox.h"

class SoundtrackPanel : public PanelBox {
    NODE(SoundtrackPanel, PanelBox)
public:
    Signal<> close; // it is applied
    void onReady() override;

private:
    void choose(bool adaptive);
    void apply();
};
