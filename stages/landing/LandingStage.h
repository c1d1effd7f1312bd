// The Kolv falls while its mine is made.
#pragma once
#include "stages/manager/Stage.h"

class LandingStage : public Stage {
    NODE(LandingStage, Stage)
};
