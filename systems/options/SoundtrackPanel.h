// The panel to choose the music in the mine: that of the Tarrows in play, or that of Tarrows chosen here.
#pragma once
#include "engine/ui/PanelBox.h"

class SoundtrackPanel : public PanelBox {
    NODE(SoundtrackPanel, PanelBox)
public:
    Signal<> close; // sent when the choice was applied
    void onReady() override;

private:
    void choose(bool adaptive);
    void apply();
};
