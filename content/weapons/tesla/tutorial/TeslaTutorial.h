// What a newcomer at the fourth Kolv has to know: lead the mark, hold until the rings close, let go.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class TeslaTutorial : public VideoTutorial {
    NODE(TeslaTutorial, VideoTutorial)
public:
    void onReady() override;
};
