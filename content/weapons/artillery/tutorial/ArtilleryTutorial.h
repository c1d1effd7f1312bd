// The introduction to the third Kolv's weapon: a grenade flies farther the longer the key is held, and guns
// are for flying monsters.
#pragma once
#include "content/tutorials/VideoTutorial.h"

class ArtilleryTutorial : public VideoTutorial {
    NODE(ArtilleryTutorial, VideoTutorial)
public:
    void onReady() override;
};
