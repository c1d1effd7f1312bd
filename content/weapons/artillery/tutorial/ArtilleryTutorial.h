// What a newcomer at the third Kolv has to know: the mortar throws farther the longer it is held, and there
// are guns for what flies.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class ArtilleryTutorial : public VideoTutorial {
    NODE(ArtilleryTutorial, VideoTutorial)
public:
    void onReady() override;
};
