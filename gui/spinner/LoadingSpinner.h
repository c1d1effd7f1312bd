// An animation to show that the game is loading.
#pragma once
#include "engine/ui/LineBox.h"

class Picture;
class Timer;

class LoadingSpinner : public RowBox {
    NODE(LoadingSpinner, RowBox)
public:
    void spin();
    void stop();
    void onBuilt() override;
    void onEnter() override { spin(); }

private:
    void next();
    Picture* picture = nullptr;
    Timer* timer = nullptr;
    int index = 0;
};
