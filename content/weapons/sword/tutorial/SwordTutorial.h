// The introduction to the second Kolv's weapon: fast swings cut, and stabs can be steered.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class SwordTutorial : public VideoTutorial {
    NODE(SwordTutorial, VideoTutorial)
public:
    void onReady() override;
};
