// The panel to choose whose music is played: that of the Tarrows in play, or that of Tarrows chosen here.
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/input/PopupInput.h"

class SoundtrackPanel : public PanelBox, public PanelWithChanges {
    NODE(SoundtrackPanel, PanelBox)
public:
    Signal<> close; // sent when the choice was applied
    void onReady() override;

private:
    void choose(bool adaptive);
    void apply();
};
