// The introduction to the fourth Kolv's weapon: steer the mark, hold the key until the rings close, and
// release it.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class TeslaTutorial : public VideoTutorial {
    NODE(TeslaTutorial, VideoTutorial)
public:
    void onReady() override;
};
