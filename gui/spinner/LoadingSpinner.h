// Something is under way: a walker that has run into a wall sees stars.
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
