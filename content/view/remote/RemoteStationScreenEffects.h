// Makes a distant place look as if it were shown on an old screen: with coarse lines, which roll once when
// they appear. The picture opens and closes like an eye.
#pragma once
#include "engine/ui/ColourRect.h"

class RemoteStationScreenEffects : public ColourRect {
    NODE(RemoteStationScreenEffects, ColourRect)
public:
    std::string teamId;
    double onAmount = 1; // 0: all dark; 1: the whole picture is visible
    void fadeIn() { fadeTo(1); }
    void fadeOut() { fadeTo(0); }
    void setOnVal(double value);
    void setEffectsActive(bool active); // shows or hides the old screen's coarse lines
    void onReady() override;

private:
    void fadeTo(double value);
    void setResolution(double resolution);
    Weak<Tween> fade;
};
