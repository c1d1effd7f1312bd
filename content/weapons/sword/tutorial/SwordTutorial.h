// What a newcomer at the second Kolv has to know: speed cuts, and a stab is steered.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class SwordTutorial : public VideoTutorial {
    NODE(SwordTutorial, VideoTutorial)
public:
    void onReady() override;
};
